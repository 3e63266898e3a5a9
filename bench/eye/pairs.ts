// Takes pictures of homes as people see them, and quick photographs of the same, and measures how far the two lie apart.
import { execFile } from "node:child_process";
import { once } from "node:events";
import { createReadStream } from "node:fs";
import { mkdir, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { type Browser, chromium, type Page } from "../../web/node_modules/playwright-core/index.mjs";
import { build } from "../../web/node_modules/esbuild/lib/main.js";
import type { Home, Moment, Picture } from "./homes.ts";
import type { View } from "./views.ts";

const WIDTH = 480, HEIGHT = 270, PANORAMA_HEIGHT = 240;
const QUICK = 24, CLEAN = 150;  // how well photographs are taken; noise would hide a patch
export const MOST = 15;  // how much brighter or darker a photograph may be, where 100 lie between black and white
export const MOST_OF_PATCH = 0.8;  // the same of a patch against the wall around it, which eyes see long before

// Of a part of both pictures: how much brighter the photograph is, and how far its colour lies away.
export interface Difference { part: string; brighter: number; away: number }
export interface Pair { picture: Picture; files: string[]; differences: Difference[]; patch: number }
export interface Way {
  folder: string;
  programs: { eyeScenes: string; renderer: string };
  quality: string;
  again?: boolean;  // the homes were described before
}

const run = promisify(execFile), root = new URL("../../", import.meta.url).pathname;
const heightOf = ({ isPanorama }: View) => isPanorama ? PANORAMA_HEIGHT : HEIGHT;

// --- Homes ---

// What a home is described at, one after the other. Whoever looks from above stays there.
interface Step { name: string; moment: Moment; isFromAbove: boolean; pictures: Picture[] }
function stepsOf({ pictures }: Home): Step[] {
  const steps = new Map<string, Step>();
  for (const isFromAbove of [false, true]) {
    for (const picture of pictures.filter(({ view }) => !view.look === isFromAbove)) {
      const { moment } = picture, name = isFromAbove ? `${moment.name}, 3D` : moment.name;
      if (!steps.has(name)) steps.set(name, { name, moment, isFromAbove, pictures: [] });
      steps.get(name)!.pictures.push(picture);
    }
  }
  return [...steps.values()];
}

async function describe(home: Home, { folder, programs }: Way): Promise<void> {
  const place = join(folder, home.folder);
  await rm(place, { recursive: true, force: true });
  await mkdir(place, { recursive: true });
  const moments = stepsOf(home).map(({ name, moment, isFromAbove, pictures }) => ({
    ...moment, name, isFromAbove, renders: pictures.map((picture) => ({
      _id: picture.name, name: picture.name, renderImageTypeName: picture.view.isPanorama ? "image360" : "imageView",
      look: { ...picture.view.look, light: moment.light },
    })),
  }));
  await writeFile(join(place, "recipe.json"), JSON.stringify(home.recipe));
  await writeFile(join(place, "moments.json"), JSON.stringify(moments));
  await run(programs.eyeScenes, [place]);
}

// --- Photographs ---

async function photograph(home: Home, { folder, programs }: Way): Promise<void> {
  const order = { width: WIDTH, seconds: 600, threads: availableParallelism(), picture: "picture.jpg" };
  for (const { name, view } of home.pictures) {
    const one = join(folder, home.folder, name);
    await run("gzip", ["-1kf", join(one, "scene.json")]);
    await writeFile(join(one, "order.json"), JSON.stringify({ ...order, height: heightOf(view), samplingLevel: view.evenWall ? CLEAN : QUICK }));
    await run(programs.renderer, ["--data", join(folder, home.folder, "shop"), "--content", join(root, "content"), one]);
  }
}

// --- What people see ---

async function see(page: Page, home: Home, { folder, quality }: Way): Promise<void> {
  const { outputFiles: [script] } = await build({
    entryPoints: [new URL("page.ts", import.meta.url).pathname], nodePaths: [`${root}web/node_modules`],
    bundle: true, format: "iife", target: "es2022", write: false,
  });
  await page.setContent("<canvas></canvas>");
  await page.addScriptTag({ content: script.text });
  // Each file says what is different from the one before.
  for (const { name, pictures } of stepsOf(home)) {
    await page.evaluate(([file, quality]) => (window as any).tell(file, quality), [`/${home.folder}/${name}.scene`, quality]);
    for (const { name, view } of pictures) {
      const url: string = await page.evaluate(([view, ...size]) => (window as any).take(view, ...size), [view, WIDTH, heightOf(view)] as const);
      await writeFile(join(folder, home.folder, name, `${quality}.png`), Buffer.from(url.split(",")[1], "base64"));
    }
  }
}

// --- How far they lie apart ---

// As eyes judge it.
async function measure([seen, photograph, { spots, evenWall }]: [string, string, View]): Promise<Pick<Pair, "differences" | "patch">> {
  const SIDE = 0.03, PARTS = 16, PATCH = 0.04, AROUND = 3;
  type Rect = [x: number, y: number, width: number, height: number];
  const read = async (url: string) => {
    const image = await createImageBitmap(await (await fetch(url)).blob()), { width, height } = image;
    const canvas = new OffscreenCanvas(width, height).getContext("2d", { willReadFrequently: true })!;
    canvas.drawImage(image, 0, 0);
    return ([x, y, w, h]: Rect) => {
      const { data } = canvas.getImageData(x * width, y * height, w * width, h * height), sums = [0, 0, 0];
      for (let i = 0; i < data.length; i++) if (i % 4 < 3) sums[i % 4] += ((data[i] / 255 + 0.055) / 1.055) ** 2.4;
      const [r, g, b] = sums.map((sum) => sum / (data.length / 4));
      const [across, light, deep] = [
        (0.4124 * r + 0.3576 * g + 0.1805 * b) / 0.9505, 0.2126 * r + 0.7152 * g + 0.0722 * b, (0.0193 * r + 0.1192 * g + 0.9505 * b) / 1.089,
      ].map((value) => value > 0.008856 ? Math.cbrt(value) : 7.787 * value + 16 / 116);
      return [116 * light - 16, 500 * (across - light), 200 * (light - deep)];
    };
  };
  const [ours, theirs] = [await read(seen), await read(photograph)];
  const compare = (part: string, rects: Rect[]) => {
    const [one, other] = [ours, theirs].map((colorOf) => {
      const colors = rects.map(colorOf);
      return [0, 1, 2].map((axis) => colors.reduce((sum, color) => sum + color[axis], 0) / colors.length);
    });
    return { part, brighter: Math.round(other[0] - one[0]), away: Math.round(Math.hypot(other[1] - one[1], other[2] - one[2])) };
  };
  const everywhere = Array.from({ length: PARTS ** 2 }, (_, i): Rect => [i % PARTS / PARTS, Math.floor(i / PARTS) / PARTS, 1 / PARTS, 1 / PARTS]);
  const differences = [
    ...Object.entries(spots).map(([part, [x, y]]) => compare(part, [[x - SIDE / 2, y - SIDE / 2, SIDE, SIDE]])),
    compare("whole", everywhere),
  ];

  // How much one part differs from those around it, as it didn't on the screen.
  let patch = 0;
  const [left, top, width, height] = evenWall ?? [0, 0, 0, 0];
  const brighter = (column: number, row: number) => {
    const rect: Rect = [left + column * PATCH, top + row * PATCH, PATCH, PATCH];
    return theirs(rect)[0] - ours(rect)[0];
  };
  for (let column = AROUND; (column + AROUND + 1) * PATCH <= width; column++) {
    for (let row = AROUND; (row + AROUND + 1) * PATCH <= height; row++) {
      const around = [[-AROUND, 0], [AROUND, 0], [0, -AROUND], [0, AROUND]].map(([x, y]) => brighter(column + x, row + y));
      patch = Math.max(patch, Math.abs(brighter(column, row) - around.reduce((sum, one) => sum + one) / around.length));
    }
  }
  return { differences, patch };
}

export const isApart = ({ differences, patch }: Pair) => differences.some(({ brighter }) => Math.abs(brighter) > MOST) || patch > MOST_OF_PATCH;

// --- All of it ---

// What it is answered may show the pictures in a page: their addresses count there.
export async function comparePairs(homes: Home[], way: Way, show?: (page: Page, pairs: Pair[]) => Promise<void>): Promise<Pair[]> {
  const server = createServer(({ url }, answer) =>
    void createReadStream(join(way.folder, decodeURIComponent(url!))).on("error", () => answer.end()).pipe(answer));
  await once(server.listen(0, "localhost"), "listening");
  const browser: Browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
  const openPage = async () => {
    const page = await browser.newPage();
    page.setDefaultTimeout(600_000);
    await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/${homes[0].folder}/moments.json`);
    return page;
  };
  try {
    if (!way.again) await Promise.all(homes.map((home) => describe(home, way)));
    await Promise.all([
      (async () => { for (const home of homes) await photograph(home, way); })(),
      (async () => {
        for (const home of homes) {
          const page = await openPage();
          await see(page, home, way);
          await page.close();  // or it goes on drawing
        }
      })(),
    ]);
    const page = await openPage(), pairs: Pair[] = [];
    for (const home of homes) {
      for (const picture of home.pictures) {
        const files = [`${way.quality}.png`, "picture.jpg"].map((file) => `/${home.folder}/${picture.name}/${file}`);
        pairs.push({ picture, files, ...await page.evaluate(measure, [...files, picture.view] as [string, string, View]) });
      }
    }
    await show?.(page, pairs);
    return pairs;
  } finally {
    await browser.close();
    server.close();
  }
}
