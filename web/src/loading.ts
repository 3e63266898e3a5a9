// What people see until the program runs, and instead of it when it cannot.
import { texts } from "./services/texts.ts";

const PATIENCE = 10_000;  // milliseconds for fetching the page's files anew

const overlay = document.getElementById("loading")!;

export function speakLanguage(): void {
  document.documentElement.lang = texts.language;
  overlay.querySelector("progress")!.ariaLabel = texts.loading;
  document.getElementById("late")!.remove();
}

export function showProgress(share: number): void {
  const percent = Math.min(99, Math.floor(share * 100));
  overlay.querySelector("b")!.textContent = `${percent}%`;
  overlay.querySelector("progress")!.value = percent;
}

export function hideLoading(): void {
  overlay.style.opacity = "0";
  overlay.style.pointerEvents = "none";
  setTimeout(() => overlay.remove(), 200);
}

function line(text: string, role: string): HTMLElement {
  const message = document.createElement("p");
  message.role = role;
  message.textContent = text;
  return message;
}

export function showProblem(text: string): void {
  const reload = document.createElement("button");
  reload.textContent = texts.reload;
  reload.onclick = () => void loadAgain();
  overlay.replaceChildren(overlay.querySelector("svg")!, line(text, "alert"), reload);
  overlay.removeAttribute("style");
  document.body.append(overlay);
}

// A file that has arrived damaged lies in the browser's cache and would come from there for ever.
export async function loadAgain(): Promise<never> {
  overlay.querySelector("button")?.toggleAttribute("disabled", true);
  if (overlay.querySelector("progress")) overlay.append(line(texts.trying, "status"));
  const signal = AbortSignal.timeout(PATIENCE);
  const files = [...document.querySelectorAll<HTMLLinkElement>("link[rel$=preload]")];
  await Promise.allSettled(files.map(async ({ href }) => (await fetch(href, { cache: "reload", signal })).arrayBuffer()));
  location.reload();
  return new Promise(() => {});  // the page is on its way out
}
