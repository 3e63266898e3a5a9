// Feeds the drawing by hand, without the program, and looks at what comes out.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { build } from "esbuild";
import { type Browser, chromium, type Page } from "playwright-core";
import { commands } from "../src/drawing/generate_commands.mjs";

const WIDTH = 240, HEIGHT = 120;

type Told = [command: string, fields: Record<string, number | number[]>];

let browser: Browser, page: Page;

before(async () => {
  const bundle = await build({
    stdin: {
      contents: 'export { Drawing } from "./drawing.ts";', resolveDir: new URL("../src/drawing", import.meta.url).pathname,
    },
    bundle: true, format: "iife", globalName: "site", target: "es2022", write: false,
  });
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
  page = await browser.newPage();
  await page.setContent(`<canvas style="width: ${WIDTH}px; height: ${HEIGHT}px"></canvas>`);
  await page.addScriptTag({ content: bundle.outputFiles[0].text });
});
after(() => browser?.close());

// What camera 1 sees after these commands: a row of pixels for each line, from the lowest.
async function draw(told: Told[], quality = "plain"): Promise<number[][][]> {
  const layout = Object.fromEntries(commands.map(({ name, code, fields }) => [name, { code, fields }]));
  const pixels = await page.evaluate(([told, layout, width, height, quality]) => {
    const buffer = new ArrayBuffer(1 << 20), words = new Uint32Array(buffer), floats = new Float32Array(buffer);
    let end = 0, heap = 1 << 16;
    for (const [command, values] of told) {
      words[end++] = layout[command].code;
      for (const { name, type } of layout[command].fields) {
        const view = /float|Vector|Color|Rect|Matrix/.test(type) ? floats : words, isList = type.startsWith("List");
        const value = [values[name] ?? (isList ? [] : 0)].flat();
        if (isList) {
          view.set(value, heap);
          words.set([heap * 4, 0, value.length / (type.includes("Vector3") ? 3 : 1)], end);
          heap += value.length;
          end += 3;
        } else {
          view.set(value, end);
          end += value.length;
        }
      }
    }
    const memory = { bytes: new Uint8Array(buffer), words, integers: new Int32Array(buffer), floats };
    const drawing = new (window as any).site.Drawing(document.querySelector("canvas"), memory, quality);
    drawing.draw(words.subarray(0, end));
    return [...drawing.capture(1, width, height)];
  }, [told, layout, WIDTH, HEIGHT, quality] as const);
  return Array.from({ length: HEIGHT }, (_, y) =>
    Array.from({ length: WIDTH }, (_, x) => pixels.slice((y * WIDTH + x) * 4, (y * WIDTH + x) * 4 + 3)));
}

// A wedge with an edge towards the camera that leans to the right, and a tip to the left.
const CORNERS = [[-0.6, -0.6, 0.4], [0.6, -0.6, 0.4], [0.2, -0.6, -0.6], [-0.3, 0.7, 0.2]];
const FACES = [[0, 3, 2], [2, 3, 1], [1, 3, 0], [0, 2, 1]];  // (b-a)×(c-a) points outward

const move = (x: number, scale: number) => [scale, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, 0, 3, 1];
const TINTS = { above: [1, 1, 1, 1], around: [1, 1, 1, 1], below: [1, 1, 1, 1] };

function wedge(number: number, x: number, scale: number, color: number[]): Told[] {
  return [
    ["Material", { number: number + 100, writesDepth: 1, order: -1, color: [...color, 1], emission: [0, 0, 0, 0], roughness: 1, tiling: [1, 1], offset: [0, 0] }],
    ["Place", { number, pose: move(x, scale) }],
    ["Show", { number, shown: 1 }],
    ["Surface", { number, mesh: 10, materials: [number + 100], castsShadows: 0 }],
  ];
}

function scene(...wedges: Told[][]): Told[] {
  const vertices = FACES.flat().flatMap((corner) => CORNERS[corner]);
  const downward = [1, 0, 0, 0, 0, 0.6, 0.8, 0, 0, -0.8, 0.6, 0, 0, 0, 0, 1];
  return [
    ["Mesh", { number: 10, vertices, lowest: [-0.6, -0.6, -0.6], highest: [0.6, 0.7, 0.4] }],
    ["MeshPart", { mesh: 10, triangles: FACES.flat().map((_, i) => i) }],
    ...wedges.flat(),
    ["Place", { number: 2, pose: downward }],
    ["Show", { number: 2, shown: 1 }],
    ["Light", { number: 2, kind: 1, color: [1, 1, 1, 1], intensity: 3, size: [1, 1] }],
    ["Environment", { ...TINTS, ambient: 0.1, exposure: 1 }],
    ["Place", { number: 1, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1] }],
    ["Show", { number: 1, shown: 1 }],
    ["Camera", {
      number: 1, projection: [1.2, 0, 0, 0, 0, 2.4, 0, 0, 0, 0, 1.002, 1, 0, 0, -0.2002, 0], near: 0.1, far: 100, layers: 1,
      background: [0, 0, 1, 1], viewport: [0, 0, 1, 1],
    }],
  ];
}

const isBackground = ([red, green, blue]: number[]) => red === 0 && green === 0 && blue === 255;

test("what lies to the right is seen to the right, and up is up", async () => {
  const picture = await draw(scene(wedge(20, -1, 1, [1, 0, 0]), wedge(21, 1, 1, [0, 1, 0])));
  const reds = picture.flatMap((row) => row.flatMap(([red, green], x) => red > green + 20 ? [x] : []));
  assert.ok(reds.length > 500 && Math.max(...reds) < WIDTH / 2, "the red wedge stands to the left");
  const widths = picture.map((row) => row.filter((pixel) => !isBackground(pixel)).length);
  assert.ok(widths[40] > widths[80] && widths[80] > 0, "a wedge has its tip above");
});

test("a mirrored mesh is lit and culled like the mirror image of its original", async () => {
  const picture = await draw(scene(wedge(20, -1, 1, [0.8, 0.8, 0.8]), wedge(21, 1, -1, [0.8, 0.8, 0.8])));
  const shades = new Set<number>();
  let seen = 0, different = 0;
  for (const row of picture) {
    for (let x = 0; x < WIDTH / 2; x++) {
      const left = row[x], right = row[WIDTH - 1 - x];
      if (!isBackground(left)) seen++, shades.add(left[0]);
      if (left.some((value, channel) => Math.abs(value - right[channel]) > 8)) different++;
    }
  }
  assert.ok(seen > 1000 && shades.size > 1, "the faces are seen, in different light");
  assert.ok(different < seen / 10, `${different} of ${seen} pixels differ, which are more than the edges`);
});

test("in every quality a room lights what is in it", async () => {
  const complaints: string[] = [];
  page.on("console", (line) => { if (line.type() === "error") complaints.push(line.text()); });
  const room: Told[] = [
    ["Place", { number: 3, pose: move(0, 1) }],
    ["Show", { number: 3, shown: 1 }],
    ["Probe", { number: 3, size: [8, 8, 8], middle: [0, 1, 0] }],
  ];
  for (const quality of ["high", "low", "plain"]) {
    const picture = await draw([...scene(wedge(20, 0, 1, [0.8, 0.8, 0.8])), ...room], quality);
    const greys = picture.flat().filter((pixel) => !isBackground(pixel)).map(([red]) => red);
    const mean = greys.reduce((sum, grey) => sum + grey, 0) / greys.length;
    assert.ok(greys.length > 1000 && mean > 60, `${quality}: ${greys.length} pixels of ${mean}`);
  }
  assert.deepEqual(complaints, []);
});
