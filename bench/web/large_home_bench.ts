// What a page works on while a home is opened, edited, seen in 3D and in the walk, copied to the device and saved: for
// an object among 3,000 against one among 100. Then what it does while nobody touches it. With --profile it says what
// the longest tasks of the large home consist of instead.
import { execFileSync } from "node:child_process";
import { readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { button, OWNER, signIn } from "../../web/tests/person.ts";
import { Site } from "../../web/tests/site.ts";
import { profile } from "./profile.ts";
import { printRatio } from "./ratios.ts";

const QUIET = 300, REST = 20_000;  // milliseconds: work in a second of rest; time to settle, and then to be watched
const LONGEST_TASK = 50;  // milliseconds that nobody notices
const isProfiling = process.argv.includes("--profile");
const TOOL = new URL("../../build/bench/bench/home_file", import.meta.url).pathname;

interface Work { total: number; longest: number }
interface Home { name: string; objects: number; opening: number; copying: number; saving: number; longest: number }

// Counts what the page works on in its frames. The pictures themselves, which a computer without a GPU paints slowly,
// stay blank.
function countWork(): void {
  const work = { total: 0, longest: 0 };
  let latest = 0, inFrame = 0;
  const ask = window.requestAnimationFrame.bind(window);
  window.requestAnimationFrame = (frame) => ask((now) => {
    const begin = performance.now();
    frame(now);
    // The picture is drawn when the frame's own work is done.
    queueMicrotask(() => {
      const time = performance.now() - begin;
      work.total += time;
      inFrame = now === latest ? inFrame + time : time;
      latest = now;
      work.longest = Math.max(work.longest, inFrame);
    });
  });
  Object.assign(window, { takeWork: () => Object.assign({ ...work }, void Object.assign(work, { total: 0, longest: 0 })) });
  const gl = WebGL2RenderingContext.prototype;
  gl.drawElements = gl.drawArrays = gl.drawElementsInstanced = gl.drawArraysInstanced = gl.readPixels = () => {};
  const { getExtension } = gl as { getExtension(name: string): unknown };
  gl.getExtension = function (this: WebGL2RenderingContext, name: string) {
    const extension = getExtension.call(this, name);
    return extension && name === "WEBGL_multi_draw" ? { multiDrawElementsWEBGL() {} } : extension;
  };
}

const takeWork = (page: Page) => page.evaluate("takeWork()") as Promise<Work>;

// Until the page has come to rest.
async function workOf(page: Page, action: () => Promise<unknown>): Promise<Work> {
  await takeWork(page);
  await action();
  const all = { total: 0, longest: 0 };
  for (let quiet = 0; quiet < 2;) {
    await page.waitForTimeout(1000);
    const { total, longest } = await takeWork(page);
    all.total += total;
    all.longest = Math.max(all.longest, longest);
    quiet = total < QUIET && !await page.getByRole("dialog").first().isVisible() ? quiet + 1 : 0;
  }
  return all;
}

async function store(page: Page, headers: Record<string, string>, name: string, homes: number): Promise<Home> {
  const file = join(tmpdir(), `zelmora-${process.pid}`);
  const objects = Number(execFileSync(TOOL, [String(homes), file]));
  const record = await page.request.post("/api/assets", { headers, form: { name, file: "scenefile", type: "scenelow", shared: "0" } });
  await page.request.post((await record.json()).fileUrl, { headers, data: await readFile(file) });
  await rm(file);
  return { name, objects, opening: Infinity, copying: Infinity, saving: Infinity, longest: Infinity };
}

async function choose(page: Page, entry: string): Promise<void> {
  await button(page, "Menú").click();
  await button(page, entry).press("Enter");
}

// What hides a page has it copy what isn't saved, in a few tasks.
const copy = (page: Page) => page.evaluate(async () => {
  const work = { total: 0, longest: 0 }, { port1, port2 } = new MessageChannel();
  const otherTasks = () => new Promise((resolve) => { port1.onmessage = resolve; port2.postMessage(0); });
  const turn = (hidden: boolean) => {
    Object.defineProperty(document, "hidden", { configurable: true, value: hidden });
    document.dispatchEvent(new Event("visibilitychange"));
  };
  const begin = performance.now();
  let last = begin;
  turn(true);
  while (last < begin + 1000) {
    const now = performance.now(), time = now - last;
    if (time > 1) work.total += time;
    work.longest = Math.max(work.longest, time);
    last = now;
    await otherTasks();
  }
  turn(false);
  return work;
});

async function addRoom(page: Page): Promise<void> {
  if (!await button(page, /Cocina/).isVisible()) await button(page, "Construir").click();
  await button(page, /Cocina/).click();
}

async function use(page: Page, home: Home): Promise<void> {
  await button(page, `Abrir ${home.name}`).waitFor();
  const opening = await workOf(page, () => button(page, `Abrir ${home.name}`).click());
  const longest: Record<string, number> = {};
  const watch = async (what: string, action: () => Promise<unknown>) => {
    if (isProfiling) console.error(`--- ${what}, ${home.objects} objects`);
    const work = await (isProfiling ? profile(page, () => workOf(page, action)) : workOf(page, action));
    longest[what] = work.longest;
    return work;
  };
  for (const view of ["3D", "Paseo", "Salir del paseo", "2D"]) await watch(view, () => button(page, view).click());
  await watch("adding a room", () => addRoom(page));
  const copying = await copy(page);
  await page.requestGC();  // of 100,000 messages, which would hold up the next task
  longest.copying = copying.longest;
  const saving = await watch("saving", () => choose(page, "Guardar"));
  home.opening = Math.min(home.opening, opening.total);
  home.copying = Math.min(home.copying, copying.total);
  home.saving = Math.min(home.saving, saving.total);
  home.longest = Math.min(home.longest, Math.max(...Object.values(longest)));
  console.error(`${home.objects} objects: opening ${opening.total.toFixed()} ms, copying ${copying.total.toFixed(1)}, ` +
    `saving ${saving.total.toFixed()}; longest tasks: ` +
    Object.entries(longest).map(([what, time]) => `${what} ${time.toFixed()}`).join(", "));
}

// The share of a processor that all of the browser takes.
async function restOf(page: Page): Promise<number> {
  await page.waitForTimeout(REST);
  const session = await page.context().browser()!.newBrowserCDPSession();
  const seconds = async () => {
    const { processInfo } = await session.send("SystemInfo.getProcessInfo");
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
  };
  const begin = await seconds();
  await page.waitForTimeout(REST);
  return (await seconds() - begin) / (REST / 1000);
}

async function compare(page: Page, few: Home, many: Home): Promise<void> {
  await use(page, few);  // everything is fetched
  for (const home of [many, few]) {
    await choose(page, "Abrir proyecto");
    await use(page, home);
  }
  for (const work of ["opening", "copying", "saving"] as const) {
    printRatio(`In the browser, ${work} 3,000 objects against 100, time of an object`,
      many[work] / many.objects / (few[work] / few.objects), 1.1);
  }
  printRatio("Longest task meanwhile, against a twentieth of the opening", many.longest / (many.opening / 20), 1);
  printRatio("The same against 50 ms", many.longest / LONGEST_TASK, 1);

  printRatio("Idle page, share of a processor", await restOf(page), 0.01);
  await addRoom(page);
  printRatio("The same with changes that aren't saved", await restOf(page), 0.01);
}

const site = await Site.open("bench");
try {
  const page = await site.visitor({ viewport: { width: 1000, height: 700 } });
  page.setDefaultTimeout(120_000);
  await page.addInitScript(countWork);
  const signed = page.waitForRequest((request) => !!request.headers().token);
  await page.goto("/?quality=plain");
  await signIn(page, OWNER);
  const { token, userid } = (await signed).headers();
  await button(page, "Mis proyectos").waitFor();
  const few = await store(page, { token, userid }, "Piso", 1), many = await store(page, { token, userid }, "Bloque", 36);
  await button(page, "Mis proyectos").click();
  await (isProfiling ? use(page, many) : compare(page, few, many));
} finally {
  await site.close();
}
