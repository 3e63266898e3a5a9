// Takes the demo account's renders anew, as content/accounts/renders.json describes them: the demo home from inside, as
// well as a browser can draw it. Build the site and the cloud, then
//     cd web && node --import ./tests/typescript.mjs demo_renders.ts [id…]
// Without a GPU that takes long; QUALITY=low or QUALITY=plain before the command makes do with less.
import { readFile, writeFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { Site } from "./tests/site.ts";

interface Look { from: [x: number, y: number, z: number]; azimuth: number; down: number; angle: number; light: number }
interface Side { file: string; azimuth: number; down: number }

const RENDERS = new URL("../content/accounts/renders", import.meta.url).pathname;
const FLAT = { width: 1600, height: 900 }, PANORAMA = { width: 4096, height: 2048 };
// Of the six pictures that a panorama is made of. They overlap, so that no seam shows.
const SIDE = { size: 1400, angle: 96 };
const JPEG_QUALITY = 0.86;

const HOME = `/showroom?home&quality=${process.env.QUALITY ?? "high"}&look=`;

async function enter(site: Site, width: number, height: number): Promise<Page> {
  const page = await site.visitor({ viewport: { width, height } });
  page.setDefaultTimeout(0);
  await page.addInitScript(() => {  // so that the picture can be read at any time
    const { getContext } = HTMLCanvasElement.prototype as any;
    (HTMLCanvasElement.prototype as any).getContext = function (kind: string, options: object) {
      return getContext.call(this, kind, { ...options, preserveDrawingBuffer: true });
    };
  });
  const stands = page.waitForEvent("console", (line) => line.text() === "The home stands");
  await page.goto(HOME);
  await stands;
  await page.waitForLoadState("networkidle");
  return page;
}

// Answers a file when the picture gets no better.
async function photograph(page: Page, { from, azimuth, down, angle, light }: Look, type: string): Promise<string> {
  await page.evaluate((address) => {
    history.replaceState(null, "", address);
    delete document.querySelector("canvas")!.dataset.refined;
  }, HOME + [...from, azimuth, down, angle, light]);
  await page.locator("canvas[data-refined]").waitFor({ state: "attached" });
  return page.locator("canvas").first().evaluate(
    (canvas: HTMLCanvasElement, [type, quality]) => canvas.toDataURL(type, quality), [type, JPEG_QUALITY] as const);
}

// Lays pictures to all sides on a sphere and unrolls it, with the way ahead in the middle. Answers a JPEG file.
function unroll(page: Page, sides: Side[], ahead: number): Promise<string> {
  return page.evaluate(async ([sides, ahead, { width, height }, { size, angle }, quality]) => {
    const radians = Math.PI / 180, reach = Math.tan(angle / 2 * radians);
    const makeCanvas = (width: number, height: number) => Object.assign(document.createElement("canvas"), { width, height });
    const views = await Promise.all(sides.map(async ({ file, azimuth, down }) => {
      const context = makeCanvas(size, size).getContext("2d", { willReadFrequently: true })!;
      context.drawImage(await createImageBitmap(await (await fetch(file)).blob()), 0, 0);
      const sin = Math.sin(azimuth * radians), cos = Math.cos(azimuth * radians);
      const sink = Math.sin(down * radians), level = Math.cos(down * radians);
      return {
        pixels: context.getImageData(0, 0, size, size).data,
        forward: [sin * level, -sink, cos * level], right: [cos, 0, -sin], up: [sin * sink, level, cos * sink],
      };
    }));
    const dot = (a: number[], b: number[]) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
    const canvas = makeCanvas(width, height), picture = new ImageData(width, height);
    for (let y = 0, at = 0; y < height; y++) {
      const rise = (0.5 - (y + 0.5) / height) * Math.PI;
      for (let x = 0; x < width; x++, at += 4) {
        const turn = ahead * radians + ((x + 0.5) / width - 0.5) * 2 * Math.PI;
        const way = [Math.sin(turn) * Math.cos(rise), Math.sin(rise), Math.cos(turn) * Math.cos(rise)];
        let red = 0, green = 0, blue = 0, all = 0;
        for (const { pixels, forward, right, up } of views) {
          const depth = dot(way, forward) * reach, across = dot(way, right) / depth, above = dot(way, up) / depth;
          const inside = 1 - Math.max(Math.abs(across), Math.abs(above));
          if (depth <= 0 || inside <= 0) continue;
          const weight = Math.min(inside * 10, 1);  // each fades out towards its edges
          const column = (across + 1) / 2 * size - 0.5, row = (1 - above) / 2 * size - 0.5;
          const left = Math.floor(column), top = Math.floor(row);
          for (let corner = 0; corner < 4; corner++) {
            const i = left + corner % 2, j = top + (corner >> 1);
            if (i < 0 || j < 0 || i >= size || j >= size) continue;
            const part = weight * (1 - Math.abs(column - i)) * (1 - Math.abs(row - j)), pixel = (j * size + i) * 4;
            red += part * pixels[pixel];
            green += part * pixels[pixel + 1];
            blue += part * pixels[pixel + 2];
            all += part;
          }
        }
        picture.data[at] = red / all;
        picture.data[at + 1] = green / all;
        picture.data[at + 2] = blue / all;
        picture.data[at + 3] = 255;
      }
    }
    canvas.getContext("2d")!.putImageData(picture, 0, 0);
    return canvas.toDataURL("image/jpeg", quality);
  }, [sides, ahead, PANORAMA, SIDE, JPEG_QUALITY] as const);
}

const wanted = process.argv.slice(2), site = await Site.open();
try {
  for (const { _id, renderImageTypeName, look } of JSON.parse(await readFile(`${RENDERS}.json`, "utf8"))) {
    if (wanted.length && !wanted.includes(_id)) continue;
    const isPanorama = renderImageTypeName === "image360", sides: Side[] = [];
    const page = await enter(site, isPanorama ? SIDE.size : FLAT.width, isPanorama ? SIDE.size : FLAT.height);
    for (const [turn, down] of isPanorama ? [[0, 0], [90, 0], [180, 0], [270, 0], [0, 90], [0, -90]] : []) {
      const azimuth = look.azimuth + turn;
      sides.push({ file: await photograph(page, { ...look, azimuth, down, angle: SIDE.angle }, "image/png"), azimuth, down });
    }
    const jpeg = isPanorama ? await unroll(page, sides, look.azimuth) : await photograph(page, look, "image/jpeg");
    await writeFile(`${RENDERS}/${_id}.jpg`, Buffer.from(jpeg.split(",")[1], "base64"));
    await page.context().close();
    console.log(`${_id}.jpg`);
  }
} finally {
  await site.close();
}
