// How long people wait for the sign-in after opening the page over a home's connection; and from there to the editor with
// a catalogue of 5,000 records, against the bare downloads of the same answers, whose JSON the browser reads too.
import type { CDPSession, Page, Request } from "playwright-core";
import { Site } from "../../web/tests/site.ts";
import { median, printRatio } from "./ratios.ts";

const ROUNDS = 5, ENTRY = 1.1;
const OPENING = 1800, LONGEST_FRAME = 50;  // milliseconds
const WARM_UP = 2;  // rounds: a browser and a cloud that have only just begun are slower
const TYPING = 3000;  // milliseconds; the page draws its first scene meanwhile
const CONNECTION = { offline: false, latency: 40, downloadThroughput: 10e6 / 8, uploadThroughput: 10e6 / 8 };  // a home's

async function visit(site: Site): Promise<{ page: Page; session: CDPSession }> {
  const page = await site.visitor();
  const session = await page.context().newCDPSession(page);
  await session.send("Network.emulateNetworkConditions", CONNECTION);
  return { page, session };
}

// Milliseconds for all of them at once, by a page that does nothing else but read what is JSON. Only a sign-in comes
// first, since what follows needs its answer. It isn't measured again: checking a password takes now 170 ms, now 270.
async function download(site: Site, requests: Request[]): Promise<number> {
  const { page } = await visit(site);
  await page.goto("/texts/");  // any small answer of this server
  const wanted = requests.filter((one) => one.url().startsWith("http")).map((one) => {
    const { token, "content-type": type } = one.headers();
    return { url: one.url(), method: one.method(), body: one.postData(), headers: { ...token && { token }, ...type && { "content-type": type } } };
  });
  const time = await page.evaluate(async (all) => {
    const read = (some: typeof all) => Promise.all(some.map(async ({ url, ...options }) => {
      const answer = await fetch(url, { cache: "no-store", ...options });
      return answer.headers.get("content-type")?.includes("json") ? answer.json() : answer.arrayBuffer();
    }));
    const isSignIn = ({ url }: { url: string }) => url.endsWith("/auth/signin");
    await read(all.filter(isSignIn));
    const begin = performance.now();
    await read(all.filter((one) => !isSignIn(one)));
    return performance.now() - begin;
  }, wanted);
  await page.context().close();
  return time;
}

// Has the page note when people can sign in, when they do, and when the progress that follows has gone. A tool that
// asks the page again and again would take its time.
async function noteTimes(page: Page): Promise<void> {
  await page.addInitScript(async () => {
    const note = async (name: string, happens: () => boolean | undefined) => {
      while (!happens()) await new Promise(requestAnimationFrame);
      performance.mark(name);
    };
    const enter = new Promise<void>((resolve) => {
      addEventListener("keydown", ({ key }) => { if (key === "Enter") resolve(); }, true);
    });
    await note("sign-in", () => document.querySelector("#application input")?.checkVisibility());
    await enter;
    performance.mark("enter");
    let progress: Element | undefined;
    await note("progress", () => {
      progress = [...document.querySelectorAll("#application *")].find((one) => /^\d+%$/.test(one.textContent ?? ""));
      return progress?.checkVisibility();
    });
    await note("editor", () => !progress?.checkVisibility());
  });
}

async function timeOf(page: Page, name: string): Promise<number> {
  const time = await page.waitForFunction((name) => performance.getEntriesByName(name)[0]?.startTime, name);
  return await time.jsonValue() as number;
}

function isAnswered(request: Request, end: number): boolean {
  const { startTime, responseEnd } = request.timing();
  return responseEnd > 0 && startTime + responseEnd < end;
}

const signInTime = (page: Page): Promise<number> =>
  page.evaluate(() => performance.getEntriesByType("resource").find(({ name }) => name.endsWith("/auth/signin"))!.duration);

// What the page's main thread worked on each frame meanwhile, in milliseconds.
async function traceFrames(session: CDPSession, action: () => Promise<void>): Promise<number[]> {
  const frames: number[] = [];
  session.on("Tracing.dataCollected", ({ value }) => {
    for (const event of value as { name: string; tdur?: number }[]) {
      if (event.name === "FireAnimationFrame") frames.push((event.tdur ?? 0) / 1000);
    }
  });
  await session.send("Tracing.start", { transferMode: "ReportEvents", traceConfig: { includedCategories: ["devtools.timeline"] } });
  await action();
  const complete = new Promise((resolve) => session.once("Tracing.tracingComplete", resolve));
  await session.send("Tracing.end");
  await complete;
  return frames;
}

const site = await Site.open("bench", ["--catalogue-size", "5000"]);
try {
  const openings: number[] = [], entries: number[] = [], downloads: number[] = [], longestFrames: number[] = [];
  for (let round = -WARM_UP; round < ROUNDS; round++) {
    const { page, session } = await visit(site);
    await noteTimes(page);
    await page.goto("/");
    const opening = await timeOf(page, "sign-in");
    await page.getByLabel("E-mail").fill("demo@zelmora.local");
    await page.getByLabel("Contraseña", { exact: true }).fill("zelmora-demo");
    await page.waitForTimeout(TYPING);
    await page.locator("canvas[data-refined]").waitFor({ state: "attached" });  // a processor draws it for longer

    const requests: Request[] = [];
    page.on("request", (request) => requests.push(request));
    let entry = 0, end = 0;
    const frames = await traceFrames(session, async () => {
      await page.keyboard.press("Enter");
      const editor = await timeOf(page, "editor");
      entry = editor - await timeOf(page, "enter");
      end = editor + await page.evaluate(() => performance.timeOrigin);
    });
    const entered = requests.filter((one) => isAnswered(one, end));  // what follows, nobody waits for
    const signIn = await signInTime(page);
    await page.context().close();

    const bare = signIn + await download(site, entered);
    console.error(`Sign-in after ${opening.toFixed()} ms; editor after ${entry.toFixed()} ms, downloads ${bare.toFixed()}, ` +
      `longest frame ${Math.max(...frames).toFixed()} ms`);
    if (round < 0) continue;
    openings.push(opening);
    entries.push(entry);
    downloads.push(bare);
    longestFrames.push(Math.max(...frames));
  }
  printRatio("Page open to sign-in over 10 Mbit/s, against 1.8 s", median(openings) / OPENING, 1);
  // Of the best rounds: a busy machine only ever adds time.
  printRatio("Sign-in to editor with 5,000 records, against bare downloads", Math.min(...entries) / Math.min(...downloads), ENTRY);
  printRatio("Longest frame meanwhile, against 50 ms", Math.min(...longestFrames) / LONGEST_FRAME, 1);
} finally {
  await site.close();
}
