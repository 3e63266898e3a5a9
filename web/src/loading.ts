// What people see until the program runs, and instead of it when it cannot.
import { texts } from "./services/texts.ts";

const overlay = document.getElementById("loading")!;

export function speakLanguage(): void {
  document.documentElement.lang = texts.language;
  overlay.querySelector("progress")!.ariaLabel = texts.loading;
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

export function showProblem(text: string): void {
  const message = document.createElement("p");
  message.role = "alert";
  message.textContent = text;
  const reload = document.createElement("button");
  reload.textContent = texts.reload;
  reload.onclick = () => location.reload();
  overlay.replaceChildren(overlay.querySelector("svg")!, message, reload);
  overlay.removeAttribute("style");
  document.body.append(overlay);
}
