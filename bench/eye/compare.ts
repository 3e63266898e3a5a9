// Puts what people see in the walk and quick photographs of it side by side into one sheet, and says how far the two lie apart.
import { execFile } from "node:child_process";
import { once } from "node:events";
import { createReadStream } from "node:fs";
import { mkdir, readFile, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { availableParallelism } from "node:os";
import { join, resolve } from "node:path";
import { parseArgs, promisify } from "node:util";
import { chromium, type Page } from "../../web/node_modules/playwright-core/index.mjs";
import { build } from "../../web/node_modules/esbuild/lib/main.js";
import { MOMENTS, type View, VIEWS } from "./moments.ts";

const WIDTH = 640, HEIGHT = 360, RAYS = 24;

const run = promisify(execFile), root = new URL("../../", import.meta.url).pathname;
const { values: options, positionals: words } = parseArgs({
  allowPositionals: true, options: {
    quality: { type: "string", default: "high" }, folder: { type: "string", default: `${root}build/eye` }, again: { type: "boolean" },
  },
});
const folder = resolve(options.folder);
const pictures = MOMENTS.flatMap((moment) => VIEWS.map((view) => ({ moment, view, name: `${view.name}, ${moment.name}` })))
  .filter(({ name }) => !words.length || words.some((word) => name.includes(word)));
const moments = [...new Set(pictures.map(({ moment }) => moment))];

// --- The home ---

async function describeHome(): Promise<void> {
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  const list = moments.map((moment) => ({
    ...moment, renders: pictures.filter((picture) => picture.moment === moment)
      .map(({ name, view }) => ({ _id: name, name, renderImageTypeName: "imageView", look: { ...view.look, light: moment.light } })),
  }));
  await writeFile(join(folder, "moments.json"), JSON.stringify(list));
  await run(join(root, "build/native/bench/eye_scenes"), [folder, join(folder, "moments.json")]);
}

// --- Photographs ---

async function takePhotographs(): Promise<void> {
  const order = { width: WIDTH, height: HEIGHT, samplingLevel: RAYS, seconds: 600, threads: availableParallelism(), picture: "picture.jpg" };
  for (const { name } of pictures) {
    const one = join(folder, name);
    await run("gzip", ["-kf", join(one, "scene.json")]);
    await writeFile(join(one, "order.json"), JSON.stringify(order));
    await run(join(root, "build/release/cloud/rendering/cloud-renderer"), ["--data", join(folder, "shop"), "--content", join(root, "content"), one]);
  }
}

// --- The walk ---

async function walk(page: Page): Promise<void> {
  const { outputFiles: [script] } = await build({
    entryPoints: [new URL("page.ts", import.meta.url).pathname], nodePaths: [`${root}web/node_modules`],
    bundle: true, format: "iife", target: "es2022", write: false,
  });
  await page.setContent("<canvas></canvas>");
  await page.addScriptTag({ content: script.text });
  // Each file says what is different from the one before.
  for (const moment of JSON.parse(await readFile(join(folder, "moments.json"), "utf8"))) {
    await page.evaluate(([file, quality]) => (window as any).tell(file, quality), [`/${moment.name}.walk`, options.quality]);
    for (const { name, view } of pictures.filter((picture) => picture.moment.name === moment.name)) {
      const url: string = await page.evaluate(([look, ...size]) => (window as any).take(look, ...size), [view.look, WIDTH, HEIGHT] as const);
      await writeFile(join(folder, name, `${options.quality}.png`), Buffer.from(url.split(",")[1], "base64"));
    }
  }
}

// --- Side by side ---

// How much brighter a photograph is than the walk at some spots, and how far its colour lies from there, both as eyes judge it: 100 lie
// between black and white.
async function compareSpots([walk, photograph, spots]: [string, string, View["spots"]]): Promise<string> {
  const SIDE = 0.03;
  const read = async (url: string) => {
    const image = await createImageBitmap(await (await fetch(url)).blob()), { width, height } = image;
    const canvas = new OffscreenCanvas(width, height).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    return ([x, y]: [number, number]) => {
      const { data } = canvas.getImageData((x - SIDE / 2) * width, (y - SIDE / 2) * height, SIDE * width, SIDE * height);
      const [r, g, b] = [0, 1, 2].map((channel) => {
        const values = [...data].filter((_, i) => i % 4 === channel);
        return values.reduce((sum, value) => sum + ((value / 255 + 0.055) / 1.055) ** 2.4, 0) / values.length;
      });
      const [across, light, deep] = [
        (0.4124 * r + 0.3576 * g + 0.1805 * b) / 0.9505, 0.2126 * r + 0.7152 * g + 0.0722 * b, (0.0193 * r + 0.1192 * g + 0.9505 * b) / 1.089,
      ].map((value) => value > 0.008856 ? Math.cbrt(value) : 7.787 * value + 16 / 116);
      return [116 * light - 16, 500 * (across - light), 200 * (light - deep)];
    };
  };
  const [ours, theirs] = [await read(walk), await read(photograph)];
  return Object.entries(spots).map(([spot, place]) => {
    const [one, other] = [ours(place), theirs(place)], brighter = Math.round(other[0] - one[0]);
    return `${spot} ${brighter > 0 ? "+" : ""}${brighter}/${Math.round(Math.hypot(other[1] - one[1], other[2] - one[2]))}`;
  }).join("   ");
}

async function makeSheet(page: Page): Promise<void> {
  const figures: string[] = [];
  for (const { name, view } of pictures) {
    const files = [`/${name}/${options.quality}.png`, `/${name}/picture.jpg`];
    const told = await page.evaluate(compareSpots, [...files, view.spots] as [string, string, View["spots"]]);
    console.log(`${name}\t${told}`);
    figures.push(`<figure>${files.map((file) => `<img src="${file}">`).join(" ")}<figcaption>${name}: ${told}</figcaption></figure>`);
  }
  await page.setContent(`<style>
    body { margin: 0; width: max-content; display: grid; grid-template-columns: repeat(${Math.min(2, pictures.length)}, max-content) }
    figure { margin: 4px; font: 18px sans-serif } img { width: ${WIDTH}px }</style>${figures.join("")}`);
  await page.waitForLoadState("networkidle");
  await page.locator("body").screenshot({ path: join(folder, "sheet.png") });
}

if (!options.again) await describeHome();
const server = createServer(({ url }, answer) => void createReadStream(join(folder, decodeURIComponent(url!))).on("error", () => answer.end()).pipe(answer));
await once(server.listen(0, "localhost"), "listening");
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
try {
  const openPage = async () => {
    const page = await browser.newPage({ viewport: { width: 2700, height: 800 } });
    page.setDefaultTimeout(600_000);
    await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/moments.json`);
    return page;
  };
  const home = await openPage();
  await Promise.all([takePhotographs(), walk(home)]);
  await home.close();  // or it goes on drawing
  await makeSheet(await openPage());
} finally {
  await browser.close();
  server.close();
}
