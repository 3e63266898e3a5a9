// Feeds the drawing by hand, without the program, and looks at what comes out.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { build } from "esbuild";
import { type Browser, chromium, type Page } from "playwright-core";
import { commands } from "../src/drawing/generate_commands.mjs";
import "../src/drawing/generate_eye.mjs";

const WIDTH = 240, HEIGHT = 120;

type Told = [command: string, fields: Record<string, number | number[]>];

let browser: Browser, page: Page;

before(async () => {
  const bundle = await build({
    stdin: {
      contents: 'export { Drawing } from "./drawing.ts"; export { SmallReflector } from "./three_inside.ts"; export * as THREE from "three";', resolveDir: new URL("../src/drawing", import.meta.url).pathname,
    },
    bundle: true, format: "iife", globalName: "site", target: "es2022", write: false,
  });
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
  page = await browser.newPage();
  page.setDefaultTimeout(600_000);  // a processor with much else to do draws slowly
  const answers: Record<string, { contentType: string; body: string }> = {
    "/": { contentType: "text/html", body: `<canvas style="width: ${WIDTH}px; height: ${HEIGHT}px"></canvas><script src="/drawing.js"></script>` },
    "/drawing.js": { contentType: "text/javascript; charset=utf-8", body: bundle.outputFiles[0].text },
  };
  await page.route("http://localhost/**", (route) => route.fulfill(answers[new URL(route.request().url()).pathname] ?? { status: 404 }));
  await page.goto("http://localhost/");
});
after(() => browser?.close());

// What camera 1 sees after each list of commands: a row of pixels for each line, from the lowest. So many of them, all unless
// told otherwise, wait until nothing gets any better.
async function drawAll(steps: Told[][], quality = "plain", waiting = steps.length): Promise<number[][][][]> {
  const layout = Object.fromEntries(commands.map(({ name, code, fields }) => [name, { code, fields }]));
  const pictures = await page.evaluate(async ([steps, layout, width, height, quality, waiting]) => {
    const buffer = new ArrayBuffer(1 << 20), words = new Uint32Array(buffer), floats = new Float32Array(buffer);
    const memory = { bytes: new Uint8Array(buffer), words, integers: new Int32Array(buffer), floats };
    const old = document.querySelector("canvas")!, canvas = old.cloneNode() as HTMLCanvasElement;
    old.replaceWith(canvas);  // whoever draws into the old one still improves its picture
    const drawing = (window as any).drawing = new (window as any).site.Drawing(canvas, memory, quality);
    // Of a camera that the scene has, without telling of it again.
    drawing.capture = (camera: number, ...size: [number, number]) => drawing.take(drawing.copy.views.get(camera), ...size);
    const pictures: number[][] = [];
    let end = 0, heap = 1 << 16;
    for (const told of steps) {
    const begin = end;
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
    drawing.draw(words.subarray(begin, end));
    while (pictures.length < waiting && !drawing.stats.isRefined) await new Promise(requestAnimationFrame);
    pictures.push([...drawing.capture(1, width, height)]);
    }
    return pictures;
  }, [steps, layout, WIDTH, HEIGHT, quality, waiting] as const);
  return pictures.map(inRows);
}
const inRows = (pixels: number[]): number[][][] => Array.from({ length: HEIGHT }, (_, y) =>
  Array.from({ length: WIDTH }, (_, x) => pixels.slice((y * WIDTH + x) * 4, (y * WIDTH + x) * 4 + 3)));
const draw = async (told: Told[], quality?: string) => (await drawAll([told], quality, 0))[0];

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

test("what lacks its picture is still seen", async () => {
  for (const broken of [["TextureFromFile", { number: 50, file: [1, 2, 3] }], ["TextureFromPixels", { number: 50 }]] as Told[]) {
    const [[, look], ...rest] = wedge(20, 0, 1, [1, 0, 0]);
    const fading: Told = ["Material", { ...look, blend: 2, colorMap: 50 }];
    await draw([broken, ...scene([fading, ...rest])]);
    // The browser takes its time to find out. Only the wedge has any red.
    await page.waitForFunction(([width, height]) =>
      (window as any).drawing.capture(1, width, height).some((value: number, i: number) => i % 4 === 0 && value > 0), [WIDTH, HEIGHT]);
  }
});

test("a shader that fails holds up no picture", async () => {
  const renderer = "site.THREE.WebGLRenderer.prototype";
  await page.evaluate(`Object.defineProperty(${renderer}, "compileAsync",
    { configurable: true, get: () => () => Promise.reject(new Error("The GPU is busy")), set() {} })`);
  const many = Array.from({ length: 30 }, (_, i) => wedge(20 + i, i % 2 ? 1 : -1, 1, [1, 0, 0]));
  const [picture] = await drawAll([scene(...many)]);
  await page.evaluate(`delete ${renderer}.compileAsync`);
  assert.ok(picture.flat().filter((pixel) => !isBackground(pixel)).length > 1000);
});

test("a step that fails keeps nobody waiting, and the next change brings a picture", async () => {
  await drawAll([scene(wedge(20, 0, 1, [1, 0, 0]))]);
  const seen = await page.evaluate(async () => {
    const { drawing } = window as any, { canvas } = drawing, picture = () => drawing.stats.pictures, seen: unknown[] = [];
    const failure = new Promise((resolve) => addEventListener("error", (event) => (event.preventDefault(), resolve(event.message)), { once: true }));
    const steps = [() => false, () => { throw new Error("A lost context"); }];
    drawing.show = () => steps.shift()!();
    drawing.change();
    seen.push(await failure, canvas.hasAttribute("data-waiting"));
    delete drawing.show;
    const before = picture();
    drawing.change();
    while (!drawing.stats.isRefined) await new Promise(requestAnimationFrame);
    return [...seen, picture() > before];
  });
  assert.deepEqual(seen, ["Uncaught Error: A lost context", false, true]);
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

// --- A room with a window, seen from within at four hours ---

const IDENTITY = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];
const FLOOR = -1.4, CEILING = 1.2;

const block = (number: number, lowest: number[], highest: number[], material: number) => blocks(number, [[lowest, highest]], material);

// As one thing.
function blocks(number: number, parts: number[][][], material: number): Told[] {
  const corner = ([lowest, highest]: number[][], i: number) => [0, 1, 2].map((axis) => (i >> axis & 1 ? highest : lowest)[axis]);
  const sides = [[0, 4, 6, 2], [1, 3, 7, 5], [0, 1, 5, 4], [2, 6, 7, 3], [0, 2, 3, 1], [4, 5, 7, 6]];  // seen from outside
  const vertices = parts.flatMap((part) => sides.flat().flatMap((i) => corner(part, i)));
  const [lowest, highest] = [Math.min, Math.max].map((choose) => [0, 1, 2].map((axis) => choose(...parts.flat().map((place) => place[axis]))));
  return [
    ["Mesh", { number: number + 100, vertices, lowest, highest }],
    ["MeshPart", { mesh: number + 100, triangles: Array.from({ length: vertices.length / 12 }, (_, i) => [0, 1, 2, 0, 2, 3].map((at) => 4 * i + at)).flat() }],
    ["Place", { number, pose: IDENTITY }],
    ["Show", { number, shown: 1 }],
    ["Surface", { number, mesh: number + 100, materials: [material], castsShadows: 1, receivesShadows: 1 }],
  ];
}

const MATERIAL = { order: -1, emission: [0, 0, 0, 0], tiling: [1, 1], offset: [0, 0] };
const paint = (number: number, color: number[], blend = 0): Told =>
  ["Material", { ...MATERIAL, number, blend, writesDepth: blend ? 0 : 1, color, roughness: blend ? 0.05 : 0.9 }];

// The sun comes in from the left; a lamp hangs from the ceiling.
const ROOM: Told[] = [
  paint(300, [0.93, 0.92, 0.9, 1]), paint(301, [0.7, 0.55, 0.4, 1]), paint(302, [0.8, 0.9, 0.9, 0.1], 3),
  ...block(10, [-2.2, FLOOR - 0.2, -0.7], [2.2, FLOOR, 4.7], 301),
  ...block(11, [-2.2, CEILING, -0.7], [2.2, CEILING + 0.2, 4.7], 300),
  ...block(12, [2, FLOOR, -0.7], [2.2, CEILING, 4.7], 300),
  ...block(13, [-2.2, FLOOR, 4.5], [2.2, CEILING, 4.7], 300),
  ...block(14, [-2.2, FLOOR, -0.7], [2.2, CEILING, -0.5], 300),
  ...block(15, [-2.2, FLOOR, -0.5], [-2, -0.5, 4.5], 300),
  ...block(16, [-2.2, 0.8, -0.5], [-2, CEILING, 4.5], 300),
  ...block(17, [-2.2, -0.5, -0.5], [-2, 0.8, 2], 300),
  ...block(18, [-2.2, -0.5, 3.5], [-2, 0.8, 4.5], 300),
  ...block(19, [-2.11, -0.5, 2], [-2.09, 0.8, 3.5], 302),
  ["Place", { number: 2, pose: [0, 0, -1, 0, 0.64, 0.77, 0, 0, 0.77, -0.64, 0, 0, 0, 0, 0, 1] }],
  ["Show", { number: 2, shown: 1 }],
  ["Place", { number: 4, pose: [0, 0, -1, 0, 0, 1, 0, 0, 1, 0, 0, 0, -2.1, 0.15, 2.75, 1] }],
  ["Show", { number: 4, shown: 1 }],
  ["Light", { number: 4, kind: 3, color: [1, 1, 1, 1], intensity: 1, size: [1.5, 1.3], castsShadows: 1 }],
  ["Place", { number: 5, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0.8, 0.7, 2.5, 1] }],
  ["Show", { number: 5, shown: 1 }],
  ["Light", { number: 5, kind: 2, color: [1, 0.9, 0.8, 1], intensity: 0.08, range: 8, castsShadows: 1, size: [1, 1] }],
  ["Place", { number: 3, pose: IDENTITY }],
  ["Show", { number: 3, shown: 1 }],
  ["Probe", { number: 3, size: [4.2, 2.6, 5.2], middle: [0, -0.1, 2] }],
  ["Place", { number: 1, pose: IDENTITY }],
  ["Show", { number: 1, shown: 1 }],
  ["Camera", {
    number: 1, projection: [0.6, 0, 0, 0, 0, 1.2, 0, 0, 0, 0, 1.002, 1, 0, 0, -0.2002, 0], near: 0.1, far: 100, layers: 1, showsSky: 1,
    background: [0, 0, 0, 1], viewport: [0, 0, 1, 1],
  }],
];

// As bright as the application's own presets.
const HOURS = {
  morning: { sun: 5, sky: 0.3, exposure: 2.9 }, noon: { sun: 38, sky: 1, exposure: 1.12 },
  evening: { sun: 12, sky: 0.42, exposure: 1.7 }, night: { sun: 0, sky: 0.0001, exposure: 42 },
};
type Hour = keyof typeof HOURS;

const light = (hour: Hour): Told[] => [
  ["Light", { number: 2, kind: 1, color: [1, 0.95, 0.9, 1], intensity: HOURS[hour].sun, castsShadows: 1, size: [1, 1] }],
  ["Material", { ...MATERIAL, number: 303, look: 2, color: [0.95, 0.97, 1, 1], exposure: HOURS[hour].sky }],
  ["Environment", { ...TINTS, sky: 303, ambient: 1, reflections: 1, exposure: HOURS[hour].exposure }],
];

// The mean of a part of the picture.
const brightnessOf = (picture: number[][][], left: number, bottom: number, width = 10, height = 6) => {
  const part = picture.slice(bottom, bottom + height).flatMap((row) => row.slice(left, left + width)).flat();
  return part.reduce((sum, value) => sum + value, 0) / part.length;
};

const looks: [quality: string, hours: Hour[]][] = [
  ["high", ["noon", "night"]], ["low", ["noon", "night"]], ["plain", ["morning", "noon", "evening", "night"]],
];
for (const [quality, hours] of looks) {
  test(`in ${quality} quality a room is well lit at any hour, and the sun falls in through its window`, async () => {
    const pictures = await drawAll(hours.map((hour, i) => [...(i ? [] : ROOM), ...light(hour)]), quality);
    hours.forEach((hour, i) => {
      const brightness = (left: number, bottom: number) => brightnessOf(pictures[i], left, bottom);
      const wall = brightness(125, 62), sunny = brightness(112, 21), shady = brightness(160, 21);
      const [darkest, brightest] = hour === "night" ? [110, 200] : [165, 235];
      assert.ok(wall > darkest && wall < brightest, `${hour}: a white wall looks like ${wall}`);
      assert.ok(hour === "night" || sunny > shady + 60, `${hour}: ${sunny} in the sun, ${shady} beside it`);
      const holes = pictures[i].flat().filter((pixel) => Math.max(...pixel) < 8).length;
      assert.ok(holes < 20, `${hour}: ${holes} pixels are black`);
    });
  });
}

test("a room whose light can't be measured comes to rest", async () => {
  await page.evaluate(() => {
    const gl = WebGL2RenderingContext.prototype, { readPixels } = gl;
    Object.assign(window, { measureAgain: () => { gl.readPixels = readPixels; } });
    gl.readPixels = () => {};
  });
  try {
    await drawAll([[...ROOM, ...light("noon")]], "plain", 0);
    await page.waitForFunction("drawing.stats.isRefined", undefined, { timeout: 60_000 });
  } finally {
    await page.evaluate("measureAgain()");
  }
});

test("where every frame is long, a picture still gets better", async () => {
  await page.evaluate(() => {
    const { now } = Performance.prototype;
    performance.now = () => now.call(performance) + 100;
  });
  try {
    await drawAll([[...ROOM, ...light("noon")]], "plain", 0);
    await page.waitForFunction("drawing.stats.isRefined", undefined, { timeout: 120_000 });
  } finally {
    await page.evaluate("delete performance.now");
  }
});

test("a chosen sky is the usual one until its picture is there, and stays so if it is broken", async () => {
  const chosen = light("noon").map(([command, fields]): Told => [command, { ...fields, ...(fields.number === 303 && { colorMap: 50 }) }]);
  const home: Told[] = [...ROOM, ["TextureFromFile", { number: 50, file: [1, 2, 3] }], ...chosen];
  const behindWindow = (picture: number[][][]) => picture.slice(62, 68).map((row) => row.slice(60, 70));
  const [usual] = await drawAll([[...ROOM, ...light("noon")]]), [atOnce] = await drawAll([home], "plain", 0), [later] = await drawAll([home]);
  assert.notDeepEqual(behindWindow(usual).flat()[0], [255, 255, 255]);
  for (const picture of [atOnce, later]) assert.deepEqual(behindWindow(picture), behindWindow(usual));
});

test("the first picture after a change of the sky shows it as the next one does", async () => {
  const red: Told[] = [["Material", { ...MATERIAL, number: 303, look: 2, color: [1, 0.6, 0.4, 1], exposure: 1 }]];
  const [, atOnce] = await drawAll([[...ROOM, ...light("noon")], [...light("noon"), ...red]], "high", 1);
  const next = inRows(await page.evaluate(([width, height]) => [...(window as any).drawing.capture(1, width, height)], [WIDTH, HEIGHT]));
  const [first, second] = [atOnce, next].map((picture) => brightnessOf(picture, 60, 62));
  assert.ok(Math.abs(first - second) < 3, `behind the window there is ${first}, then ${second}`);
});

test("white walls look white in every quality, inside and from outside, from the first picture on", async () => {
  const white: Told[] = [paint(300, [0.94, 0.94, 0.94, 1])], closed = block(40, [-2.2, -0.5, 2], [-2, 0.8, 3.5], 300);
  const [sin, cos] = [Math.sin(0.665), Math.cos(0.665)];
  const outside: Told[] = [  // over the front wall, without the ceiling
    ["Show", { number: 11, shown: 0 }], ["Place", { number: 1, pose: [1, 0, 0, 0, 0, cos, sin, 0, 0, -sin, cos, 0, 0, 5, -2, 1] }],
    ["Environment", { ...TINTS, sky: 303, ambient: 1, reflections: 1, exposure: 0.14 }],
  ];
  const inside: Told[] = [["Show", { number: 11, shown: 1 }], ["Place", { number: 1, pose: IDENTITY }], ...light("noon")];
  const wallOf = (picture: number[][][]) => brightnessOf(picture, 125, 60);
  const yellowOf = (picture: number[][][]) => brightnessOf(picture.map((row) => row.map(([red]) => [red])), 125, 60) -
    brightnessOf(picture.map((row) => row.map(([, , blue]) => [blue])), 125, 60);
  for (const [home, pane] of [["without a window", closed], ["with a window", []]] as const) {
    const walls: Record<string, number[]> = {};
    for (const quality of ["plain", "low", "high"]) {
      const atOnce = await drawAll([[...ROOM, ...white, ...pane, ...light("noon"), ...outside], inside], quality, 0);
      await page.waitForFunction("drawing.stats.isRefined");
      const later = inRows(await page.evaluate(([width, height]) => [...(window as any).drawing.capture(1, width, height)], [WIDTH, HEIGHT]));
      walls[quality] = [...atOnce, later].map(wallOf);
      for (const picture of [atOnce[1], later]) assert.ok(Math.abs(yellowOf(picture)) < 5, `${home}, ${quality}: ${picture[62][130]}`);
    }
    const told = `${home}: ${JSON.stringify(walls)}`;
    assert.ok(Object.values(walls).flat().every((wall) => wall >= 205), told);
    for (const view of [0, 1, 2]) {
      const seen = Object.values(walls).map((wall) => wall[view]);
      assert.ok(Math.max(...seen) - Math.min(...seen) <= 12, told);
    }
    assert.ok(Object.values(walls).every(([, first, later]) => Math.abs(first - later) < 4), told);
  }
});

test("a low sun leaves a room in its own warm shade", async () => {
  const low: Told = ["Place", { number: 2, pose: [0, 0, -1, 0, 0.2, 0.98, 0, 0, 0.98, -0.2, 0, 0, 0, 0, 0, 1] }];
  const evening: Told[] = [...light("evening"), ["Light", { number: 2, kind: 1, color: [1, 0.73, 0.53, 1], intensity: 12, castsShadows: 1, size: [1, 1] }]];
  for (const quality of ["plain", "low"]) {
    const [picture] = await drawAll([[...ROOM, ...evening, low]], quality), [red, green, blue] = picture[65][130];
    assert.ok(red > 140 && red < 185 && red > 1.2 * blue, `${quality}: a white wall looks like ${[red, green, blue]}`);
  }
});

test("a mirror shows a room without windows as light as people see it", async () => {
  const dark: Told[] = [4, 5].map((number) => ["Light", { number, kind: 2, color: [1, 1, 1, 1], intensity: 0, range: 1, size: [1, 1] }]);
  const room = [...ROOM, ...light("noon"), ...dark, ...block(20, [-2.2, -0.5, 2], [-2, 0.8, 3.5], 300)];
  const mirror: Told[] = [
    ["Material", { ...MATERIAL, number: 310, writesDepth: 1, color: [0.9, 0.9, 0.9, 1], metallic: 1, roughness: 0.02 }],
    ["Surface", { number: 13, mesh: 113, materials: [310] }],
  ];
  const [wall, mirrored] = (await drawAll([room, mirror], "plain")).map((picture) => brightnessOf(picture, 115, 60));
  assert.ok(mirrored > 0.6 * wall, `the wall is ${wall}, in the mirror ${mirrored}`);
});

test("a wall keeps its colour right beside a lamp", async () => {
  const green: Told[] = [paint(310, [0.5, 0.7, 0.55, 1]), ["Surface", { number: 13, mesh: 113, materials: [310], receivesShadows: 1 }]];
  const beside: Told = ["Place", { number: 5, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0.8, 0.2, 4.2, 1] }];
  for (const quality of ["plain", "low"]) {
    const [red, lively, blue] = (await draw([...ROOM, ...light("night"), ...green, beside], quality))[63][133];
    assert.ok(lively > 150 && lively > red + 15 && lively > blue + 15, `${quality}: it looks like ${[red, lively, blue]}`);
  }
});

const lamp = (number: number, x: number, y: number, z: number): Told[] => [
  ["Place", { number, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1] }], ["Show", { number, shown: 1 }],
  ["Light", { number, kind: 2, color: [1, 1, 1, 1], intensity: 0.03, range: 8, castsShadows: 1, size: [1, 1] }],
];

test("of many lamps each lights what is around it, but nothing behind the walls of its room", async () => {
  const places = [-1.5, -0.9, -0.3, 0.3, 0.9, 1.5], along = places.flatMap((x, i) => lamp(60 + i, x, -0.1, 4.2));
  const nextRoom: Told[] = [
    ["Place", { number: 6, pose: IDENTITY }], ["Show", { number: 6, shown: 1 }], ["Probe", { number: 6, size: [4.2, 2.6, 3], middle: [0, -0.1, 6.3] }],
  ];
  const behind = places.flatMap((x, i) => lamp(70 + i, x, -0.9, 4.9));
  const [dark, lit, alone] = await drawAll([
    [...ROOM, ...light("night"), ...nextRoom, ["Show", { number: 5, shown: 0 }]], along,
    [...places.map((_, i): Told => ["Show", { number: 60 + i, shown: 0 }]), ...behind],
  ]);
  const [before, beside] = [dark, lit].map((picture) =>
    places.map((x) => brightnessOf(picture, Math.round(WIDTH / 2 * (1 + 0.6 * x / 4.5)) - 2, 56, 4, 4)));
  assert.ok(Math.min(...beside) > Math.max(...before) + 60 && Math.max(...beside) - Math.min(...beside) < 10, `${beside} beside lamps, ${before} without`);
  const [floorBefore, floorAfter] = [dark, alone].map((picture) => brightnessOf(picture, 80, 20, 80, 6));
  assert.ok(Math.abs(floorAfter - floorBefore) < 1, `the floor is ${floorAfter}, and ${floorBefore} without lamps in the next room`);
});

test("a lamp doesn't stand in its own light", async () => {
  const shade = block(30, [0.7, 0.6, 2.4], [0.9, 0.8, 2.6], 300), own: Told = ["Surface", { number: 30, mesh: 130, materials: [300], castsShadows: 4 }];
  const [without, inside, through] = await drawAll([[...ROOM, ...light("night")], shade, [own]], "plain");
  const [usual, dark, lit] = [without, inside, through].map((picture) => brightnessOf(picture, 125, 62));
  assert.ok(dark < usual - 20 && Math.abs(lit - usual) < 4, `a wall is ${usual}, ${dark} around a closed box and ${lit} around a lamp`);
});

test("what stands close to the floor takes a lamp's light from it", async () => {
  const lowTable = block(30, [0.4, FLOOR + 0.25, 2], [1.2, FLOOR + 0.3, 3], 301);
  const [without, beneath] = await drawAll([[...ROOM, ...light("night")], lowTable]);
  const before = brightnessOf(without, 140, 12), now = brightnessOf(beneath, 140, 12);
  assert.ok(now < before - 20, `${now} beneath a low table, ${before} without it`);
});

// As in a shop's file that nobody has checked.
test("a shape whose normals point nowhere darkens no room, now or later", async () => {
  const vertices = [[-0.5, -0.9, 2], [0.5, -0.9, 2], [0, -0.2, 2]].flat();
  const broken: Told[] = [
    ["Mesh", { number: 130, vertices, normals: vertices.map(() => 0), lowest: [-0.5, -0.9, 2], highest: [0.5, -0.2, 2] }],
    ["MeshPart", { mesh: 130, triangles: [0, 1, 2, 0, 2, 1] }],
    ["Place", { number: 30, pose: IDENTITY }], ["Show", { number: 30, shown: 1 }], ["Surface", { number: 30, mesh: 130, materials: [300] }],
  ];
  for (const quality of ["plain", "low"]) {
    const [usual, beside] = [await drawAll([[...ROOM, ...light("noon")], light("morning")], quality, 0), await drawAll(
      [[...ROOM, ...light("noon"), ...broken], [...light("morning"), ["Show", { number: 30, shown: 0 }]]], quality, 0)]
      .map((pictures) => pictures.map((picture) => brightnessOf(picture, 125, 62)));
    assert.ok(usual.every((wall, i) => Math.abs(wall - beside[i]) < 5), `${quality}: a wall is ${beside}, without it ${usual}`);
  }
});

test("furniture takes light from its floor in every quality, by day, too", async () => {
  const sofa = block(30, [0.4, FLOOR + 0.12, 2], [1.6, FLOOR + 0.6, 3], 300);
  for (const quality of ["plain", "low"]) {
    const [without, before] = (await drawAll([[...ROOM, ...light("noon")], sofa], quality)).map((picture) => brightnessOf(picture, 150, 12, 12, 2));
    assert.ok(before < without - 8, `${quality}: the floor is ${before} before a sofa, ${without} without it`);
  }
});

// A plate of small squares, from one corner along two sides.
function plate(corner: number[], along: number[], up: number[]): { vertices: number[]; triangles: number[] } {
  const COUNT = 8, places = Array.from({ length: (COUNT + 1) ** 2 }, (_, i) => [i % (COUNT + 1) / COUNT, Math.floor(i / (COUNT + 1)) / COUNT]);
  return {
    vertices: places.flatMap(([u, v]) => corner.map((value, axis) => value + u * along[axis] + v * up[axis])),
    triangles: places.flatMap(([u, v], i) => u === 1 || v === 1 ? [] : [i, i + COUNT + 1, i + 1, i + 1, i + COUNT + 1, i + COUNT + 2]),
  };
}

test("the back of a sofa is darker where it meets the seat, from the first picture on", async () => {
  const seat = plate([-1, -0.9, 2], [2, 0, 0], [0, 0, 1.2]), back = plate([-1, -0.9, 3.2], [2, 0, 0], [0, 1, 0]), first = seat.vertices.length / 3;
  const sofa: Told[] = [
    ["Mesh", { number: 130, vertices: [...seat.vertices, ...back.vertices], lowest: [-1, -0.9, 2], highest: [1, 0.1, 3.2] }],
    ["MeshPart", { mesh: 130, triangles: [...seat.triangles, ...back.triangles.map((corner) => first + corner)] }],
    ["Place", { number: 30, pose: IDENTITY }], ["Show", { number: 30, shown: 1 }], ["Surface", { number: 30, mesh: 130, materials: [300] }],
  ];
  for (const quality of ["plain", "low"]) {
    const picture = await draw([...ROOM, ...light("night"), ...sofa], quality), [foot, above] = [40, 47].map((row) => brightnessOf(picture, 115, row, 10, 1));
    assert.ok(foot < above - 12, `${quality}: ${foot} at the seat, ${above} above it`);
  }
});

test("a home is as bright as before after the GPU was away while its picture got better", async () => {
  await drawAll([[...ROOM, ...light("noon")]], "low");
  const brightness = async () => page.evaluate(async (file) => {
    const image = await createImageBitmap(await (await fetch(file)).blob()), canvas = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    const { data } = canvas.getImageData(0, 0, image.width, image.height);
    return data.reduce((sum, value) => sum + value, 0) / data.length;
  }, `data:image/png;base64,${(await page.locator("canvas").screenshot()).toString("base64")}`);
  await page.waitForFunction("drawing.stats.isRefined");
  const before = await brightness();
  await page.evaluate(async () => {
    const { drawing } = window as any, gpu = drawing.renderer.getContext().getExtension("WEBGL_lose_context");
    drawing.change();
    while (!(drawing.accumulation?.count > 3)) await new Promise(requestAnimationFrame);
    const isBack = new Promise((resolve) => drawing.canvas.addEventListener("webglcontextrestored", resolve));
    gpu.loseContext();
    setTimeout(() => gpu.restoreContext(), 100);
    await isBack;
  });
  await page.waitForFunction("drawing.stats.isRefined");
  const after = await brightness();
  assert.ok(Math.abs(after - before) < 2, `${after} after it, ${before} before`);
});

for (const hour of ["noon", "night"] as const) test(`glass doesn't pale what is behind it at ${hour}`, async () => {
  const pane = block(31, [-1, FLOOR, 2], [1, CEILING, 2.02], 302);
  const [without, behind] = await drawAll([[...ROOM, ...light(hour)], pane]);
  const [before, now] = [without, behind].map((picture) => brightnessOf(picture, 115, 50));
  assert.ok(Math.abs(now - before) < 20, `${now} behind glass, ${before} without it`);
});

const TERRACE: Told[] = [
  ...block(50, [-6, FLOOR, -0.5], [-2.25, -0.6, 8], 300), ...block(51, [-4.2, -0.6, -0.5], [-4, 0, 8], 300),
  ["Place", { number: 6, pose: IDENTITY }], ["Show", { number: 6, shown: 1 }], ["Probe", { number: 6, size: [3.8, 2.6, 8.5], middle: [-4.1, -0.1, 3.75] }],
];

test("a terrace in the sun keeps its shade, seen from inside, and is dark as soon as it is night", async () => {
  const [picture, night] = await drawAll([[...ROOM, ...TERRACE, ...light("noon")], light("night")], "plain", 1);
  const sunny = brightnessOf(picture, 62, 46, 4, 3), shady = brightnessOf(picture, 60, 54, 4, 3);
  assert.ok(shady > 100 && shady < sunny - 22, `its wall is ${shady} in the shade, its floor ${sunny} in the sun`);
  await page.waitForFunction("drawing.stats.isRefined");
  const later = inRows(await page.evaluate(([width, height]) => [...(window as any).drawing.capture(1, width, height)], [WIDTH, HEIGHT]));
  const [atFirst, atLast] = [night, later].map((picture) => brightnessOf(picture, 60, 54, 4, 3));
  assert.ok(atFirst < atLast + 20, `as soon as it is night its wall is ${atFirst}, later ${atLast}`);  // with the lamplight that it gets
});

test("no light of the night is left on a terrace by day", async () => {
  const outside: Told[] = [...ROOM, ...TERRACE, ["Place", { number: 1, pose: [0, 0, -1, 0, 0, 1, 0, 0, 1, 0, 0, 0, -5.5, 0.3, 2.7, 1] }]];
  const [day] = await drawAll([[...outside, ...light("noon")]], "plain", 0);
  const [, dayAfterNight] = await drawAll([[...outside, ...light("night")], light("noon")], "plain", 1);
  const [wall, later] = [day, dayAfterNight].map((picture) => picture[70][120]);
  assert.ok(wall.every((channel, i) => Math.abs(channel - later[i]) < 5), `the wall is ${wall}, after a night ${later}`);
});

test("a night is as dark after a day as without one", async () => {
  const [night] = await drawAll([[...ROOM, ...light("night")]], "low");
  const [, nightAfterDay] = await drawAll([[...ROOM, ...light("noon")], light("night")], "low");
  const [wall, later] = [night, nightAfterDay].map((picture) => brightnessOf(picture, 125, 62));
  assert.ok(Math.abs(wall - later) < 3, `a wall looks like ${wall}, after a day like ${later}`);
});

test("both eyes of a stereo view see the same still", async () => {
  const eye = (number: number, left: number): Told[] => [
    ["Place", { number, pose: IDENTITY }], ["Show", { number, shown: 1 }],
    ["Camera", {
      number, projection: [1.2, 0, 0, 0, 0, 1.2, 0, 0, 0, 0, 1.002, 1, 0, 0, -0.2002, 0], near: 0.1, far: 100, layers: 1, showsSky: 1,
      background: [0, 0, 0, 1], viewport: [left, 0, 0.5, 1],
    }],
  ];
  await drawAll([[...ROOM, ...light("noon"), ...eye(1, 0), ...eye(6, 0.5)]], "low");
  await page.waitForFunction("drawing.stats.isRefined");  // after the test has looked at it
  const different = await page.evaluate(async (file) => {
    const image = await createImageBitmap(await (await fetch(file)).blob()), half = image.width / 2;
    const canvas = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    const [left, right] = [0, half].map((x) => canvas.getImageData(x, 0, half, image.height).data);
    return left.filter((value, i) => Math.abs(value - right[i]) > 6).length;
  }, `data:image/png;base64,${(await page.locator("canvas").screenshot()).toString("base64")}`);
  assert.ok(different < 50, `${different} values differ`);
});

test("in a plan walls cast shadows as short as furniture's, and the home a soft one around it", async () => {
  const [plan] = await drawAll([[
    paint(300, [0.7, 0.7, 0.7, 1]), ["Material", { ...MATERIAL, number: 301, look: 1, writesDepth: 1, color: [0.9, 0.9, 0.9, 1] }],
    ...block(10, [-50, -0.2, -50], [50, -0.1, 50], 301), ...block(11, [-2, -0.05, -1], [2, 0, 1], 300),
    ...block(12, [-1.5, 0, -0.5], [-1.3, 2.6, 0.5], 300),
    ["Environment", { ...TINTS, ambient: 1, exposure: 1, film: 1 }],
    ["Place", { number: 1, pose: [1, 0, 0, 0, 0, 0, 1, 0, 0, -1, 0, 0, 0, 12, 0, 1] }],
    ["Show", { number: 1, shown: 1 }],
    ["Camera", {
      number: 1, orthographic: 1, projection: [1 / 3, 0, 0, 0, 0, 2 / 3, 0, 0, 0, 0, 0.1, 0, 0, 0, -1, 1], near: 0, far: 20, layers: 1,
      background: [0, 0, 0, 1], viewport: [0, 0, 1, 1],
    }],
  ]]);
  const at = (x: number) => brightnessOf(plan, Math.round((x + 3) * 40), 55, 2, 6);
  const [shadow, beyond, floor] = [at(-1.27), at(-1.05), at(0.5)];
  assert.ok(shadow < floor - 15 && Math.abs(beyond - floor) < 4, `${shadow} at the wall, ${beyond} further away, ${floor} on the floor`);
  const [close, far] = [at(2.1), at(2.9)];
  assert.ok(close < far - 8, `the ground is ${close} beside the home, ${far} further away`);
  const ground = Array.from({ length: 36 }, (_, i) => brightnessOf(plan, 202 + i, 50, 1, 20)), change = ground.at(-1)! - ground[0];
  const steepest = Math.max(...ground.slice(3).map((value, i) => value - ground[i]));
  assert.ok(steepest < change / 4, `it has steps: ${steepest} of ${change} within 7 cm`);
});

test("light that is the same on all sides is caught so, with many pixels and with few", async () => {
  const caught = await page.evaluate(() => {
    const { SmallReflector, THREE } = (window as any).site, renderer = new THREE.WebGLRenderer(), scene = new THREE.Scene();
    scene.background = new THREE.Color(1, 1, 1);
    return [16, 64].map((size) => {
      const target = new SmallReflector(renderer, size).fromScene(scene), pixels = new Uint16Array(size * size * 4);
      renderer.readRenderTargetPixels(target, 0, 0, size, size, pixels, 0);
      return [...new Set(Array.from(pixels, THREE.DataUtils.fromHalfFloat))];
    });
  });
  assert.deepEqual(caught, [[1], [1]]);
});

const ROUND = 96;  // faces around the ball, twice as many as from top to bottom

function ball(number: number): Told[] {
  const places = Array.from({ length: (ROUND + 1) * (ROUND / 2 + 1) }, (_, at) => {
    const around = at % (ROUND + 1) * 2 * Math.PI / ROUND, down = Math.floor(at / (ROUND + 1)) * 2 * Math.PI / ROUND;
    return [Math.cos(around) * Math.sin(down), Math.cos(down), Math.sin(around) * Math.sin(down)];
  });
  const below = ROUND + 1, faces = places.flatMap((_, at) =>
    at % below === ROUND || at + below >= places.length ? [] : [at, at + 1, at + below, at + 1, at + below + 1, at + below]);
  return [
    ["Mesh", { number, vertices: places.flat().map((value) => value * 0.6), normals: places.flat(), lowest: [-0.6, -0.6, -0.6], highest: [0.6, 0.6, 0.6] }],
    ["MeshPart", { mesh: number, triangles: faces }],
  ];
}

test("what is drawn together in a large home looks as if it were alone", async () => {
  const turned = (x: number, y: number, isMirrored: boolean) => [isMirrored ? -0.8 : 0.8, 0, 0, 0, 0, 0.8, 0, 0, 0, 0, 0.8, 0, 2 * x, 2 * y, 8, 1];
  const thing = (number: number, x: number, y: number, look: object): Told[] => [
    ["Material", { ...MATERIAL, number: number + 100, writesDepth: 1, color: [1, 1, 1, 1], roughness: 0.5, ...look }],
    ["Place", { number, pose: turned(x, y, number % 2 > 0) }], ["Show", { number, shown: 1 }],
    ["Surface", { number, mesh: number === 28 ? 11 : 10, materials: [number + 100], castsShadows: 1, receivesShadows: 1 }],
  ];
  const home: Told[] = [
    ...scene(), ["Place", { number: 2, pose: [1, 0, 0, 0, 0, 0.1, 0.995, 0, 0, -0.995, 0.1, 0, 0, 0, 0, 1] }],  // those above shade those below
    ["Light", { number: 2, kind: 1, color: [1, 1, 1, 1], intensity: 3, size: [1, 1], castsShadows: 1 }],
    ...ball(11), ["TextureFromPixels", { number: 50, width: 1, height: 1, pixels: [0xff2878c8, 0, 0, 0] }],
    ["Place", { number: 3, pose: IDENTITY }], ["Show", { number: 3, shown: 1 }], ["Probe", { number: 3, size: [12, 8, 3], middle: [0, 0, 8] }],
    ...thing(20, -2, 0.6, { color: [0.8, 0.2, 0.1, 1] }), ...thing(21, -1, 0.6, { color: [0.1, 0.5, 0.2, 1] }),
    ...thing(22, 0, 0.6, { emission: [0.2, 0.2, 0.7, 1] }), ...thing(23, 1, 0.6, { look: 1, color: [0.7, 0.7, 0, 1] }),
    ...thing(24, 2, 0.6, { metallic: 1, roughness: 0.3 }), ...thing(25, -2, -0.6, { colorMap: 50 }),
    ...thing(26, -1, -0.6, { blend: 3, color: [1, 0, 0, 0.5] }), ...thing(27, 0, -0.6, { color: [0.4, 0.3, 0.9, 1] }),
    ...thing(28, 2, -0.6, { color: [0.8, 0.7, 0.5, 1] }),
    // Half of it is glass.
    ["Mesh", { number: 12, vertices: FACES.flat().flatMap((corner) => CORNERS[corner]), lowest: [-0.6, -0.6, -0.6], highest: [0.6, 0.7, 0.4] }],
    ["MeshPart", { mesh: 12, triangles: [0, 1, 2, 9, 10, 11] }], ["MeshPart", { mesh: 12, triangles: [3, 4, 5, 6, 7, 8] }],
    ...thing(29, -3, 0.6, { color: [0.2, 0.6, 0.6, 1] }),
    ["Surface", { number: 29, mesh: 12, materials: [129, 126], castsShadows: 1, receivesShadows: 1 }],
  ];
  const behind = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, -20, 1];
  const crowd = Array.from({ length: 1001 }, (_, i): Told[] => [
    ["Place", { number: 2000 + i, pose: behind }], ["Show", { number: 2000 + i, shown: 1 }], ["Surface", { number: 2000 + i, mesh: 10, materials: [120] }]]).flat();
  const change = [...thing(21, 1, -0.6, { color: [0, 0.3, 0.8, 1] }), ...thing(27, 0, -0.6, { color: [0.9, 0.3, 0.1, 1] })];
  const alone = await drawAll([home, change]), together = await drawAll([[...home, ...crowd], change]);
  assert.ok(await page.evaluate("drawing.stats.calls") as number < 8, "they are drawn together");
  const triangles = await page.evaluate("drawing.stats.triangles") as number;
  assert.ok(triangles < ROUND * ROUND * 0.7, `the ball has lost few of its ${ROUND * ROUND} triangles: ${triangles} are left`);
  alone.forEach((picture, step) => {
    const pixels = picture.flat(), others = together[step].flat(), seen = pixels.filter((pixel) => !isBackground(pixel)).length;
    const different = pixels.filter((pixel, i) => pixel.some((value, channel) => Math.abs(value - others[i][channel]) > 12)).length;
    assert.ok(seen > 500 && different < seen / 50, `step ${step}: ${different} of ${seen} pixels differ`);
  });

  const afterLoss = await page.evaluate(async ([width, height]) => {
    const { drawing } = window as any, gpu = drawing.renderer.getContext().getExtension("WEBGL_lose_context");
    const isBack = new Promise((resolve) => drawing.canvas.addEventListener("webglcontextrestored", resolve));
    gpu.loseContext();
    setTimeout(() => gpu.restoreContext(), 100);
    await isBack;
    while (!drawing.stats.isRefined) await new Promise(requestAnimationFrame);
    return [...drawing.capture(1, width, height)] as number[];
  }, [WIDTH, HEIGHT]);
  assert.deepEqual(inRows(afterLoss), together[1], "and again after the GPU has forgotten them");
});

// --- A home of six rooms ---

// A face that looks to the right of the way from one place to the other, with a hole from, to, above and below.
function wallFace(number: number, [x0, z0]: number[], [x1, z1]: number[], [from, to, bottom, top]: number[], height = 2.6, material = 300): Told[] {
  const length = Math.hypot(x1 - x0, z1 - z0), ways = [0, from / length, to / length, 1], heights = [0, bottom, top, height];
  const vertices = heights.flatMap((y) => ways.flatMap((way) =>  // its ends are exactly where its neighbours begin
    [x0 * (1 - way) + x1 * way, Math.min(y, height), z0 * (1 - way) + z1 * way]));
  const cells = [0, 1, 2, 4, 6, 8, 9, 10].flatMap((corner) => [0, 4, 1, 1, 4, 5].map((next) => corner + next));
  return [
    ["Mesh", { number: number + 1000, vertices, lowest: [Math.min(x0, x1), 0, Math.min(z0, z1)], highest: [Math.max(x0, x1), height, Math.max(z0, z1)] }],
    ["MeshPart", { mesh: number + 1000, triangles: cells }],
    ["Place", { number, pose: IDENTITY }],
    ["Show", { number, shown: 1 }],
    ["Surface", { number, mesh: number + 1000, materials: [material], castsShadows: 1, receivesShadows: 1 }],
  ];
}

test("nothing that can be seen is left out, wherever one stands in a home", async () => {
  let seed = 1, number = 400;
  const random = (from: number, to: number) => from + (to - from) * ((seed = seed * 16807 % 2147483647) / 2147483647);
  const home: Told[] = [paint(300, [0.9, 0.9, 0.9, 1]), paint(302, [0.8, 0.9, 0.9, 0.1], 3), ...light("noon")];
  const DOOR = [1.4, 2.2, 0, 2.1], WINDOW = [1, 2.6, 0.9, 2.2], CLOSED = [1, 1, 0, 0];
  // Two rows of rooms. Between two of them stands a low wall, between two others one of glass.
  for (let left = 0.1; left < 12; left += 4) {
    for (const low of [0.1, 3.1]) {
      const right = left + 3.8, high = low + 2.8, isFront = low < 3, [isFirst, isLast] = [left < 4, left > 8];
      const faces: [number[], number[], number[], number?, number?][] = [
        [[left, high], [right, high], isFront ? DOOR : WINDOW],
        [[right, high], [right, low], isLast ? CLOSED : [0.6, 1.4, 0, 2.1], !isFront && isFirst ? 1 : 2.6, !isFront && !isFirst ? 302 : 300],
        [[right, low], [left, low], isFront ? CLOSED : [1.6, 2.4, 0, 2.1]],
        [[left, low], [left, high], isFirst ? CLOSED : DOOR, !isFront && !isFirst && !isLast ? 1 : 2.6, !isFront && isLast ? 302 : 300],
      ];
      for (const [from, to, hole, height, material] of faces) home.push(...wallFace(number++, from, to, hole, height, material));
    }
  }
  // The leaves of two doors lie deep in their frames, just above the floor. One door is closed, one has slats beside its leaf.
  for (const [left, leaf] of [[1.5, 0.76], [9.5, 0.66]]) {
    const right = left + 0.8, [front, back] = [2.89, 3.11];
    home.push(...blocks(number, [
      [[left, 0, front], [left + 0.04, 2.1, back]], [[right - 0.04, 0, front], [right, 2.1, back]], [[left, 2.06, front], [right, 2.1, back]],
      [[left + 0.04, 0.008, 2.98], [left + leaf, 2.06, 3.02]],
      ...Array.from({ length: Math.round((0.76 - leaf) / 0.025) }, (_, i) =>
        [[left + leaf + 0.011 + 0.025 * i, 0, 2.98], [left + leaf + 0.025 * (i + 1), 2.06, 2.99]]),
    ], 300));
    number++;
  }
  // What stands out from a wardrobe hides nothing beside it.
  home.push(...blocks(number++, [[[9, 0, 4.6], [10.2, 2.2, 4.9]], [[9.5, 0.3, 4.5], [9.52, 2, 4.52]], [[9.7, 0.3, 4.5], [9.72, 2, 4.52]]], 300));
  // Some rooms have a ceiling, which things hang through or lie on.
  for (const [x, z] of [[0.1, 0.1], [4.1, 3.1], [8.1, 3.1]]) {
    const vertices = [[x, z], [x + 3.8, z], [x + 3.8, z + 2.8], [x, z + 2.8]].flatMap(([x, z]) => [x, 2.2, z]);
    home.push(
      ["Mesh", { number: number + 1000, vertices, lowest: vertices.slice(0, 3), highest: vertices.slice(6, 9) }],
      ["MeshPart", { mesh: number + 1000, triangles: [0, 1, 2, 0, 2, 3] }], ["Place", { number, pose: IDENTITY }], ["Show", { number, shown: 1 }],
      ["Surface", { number: number++, mesh: number + 999, materials: [300], castsShadows: 1, receivesShadows: 1 }]);
  }
  // Things stand in rooms, in front of windows and in doors, but not close behind walls: computers draw edges not quite
  // where they are.
  for (let i = 0; i < 160; i++) {
    const isInDoor = i < 8, size = random(0.02, 0.5), [column, row] = [i % 4, Math.floor(i / 4) % 3];
    const x = 4 * column + (isInDoor ? 1.6 : random(0.4, 3.6 - size)), z = 3 * row + (isInDoor ? -0.05 : random(0.4, 2.6 - size));
    const y = random(0, 2.8), color = [random(0, 1), random(0, 1), random(0, 1), 1];
    home.push(paint(number + 500, color), ...block(number, [x, y, z], [x + size, y + random(0.02, 0.5), z + (isInDoor ? 0.1 : size)], number + 500));
    number++;
  }
  const camera = ROOM.filter(([, told]) => told.number === 1);
  await drawAll([[...home, ...camera]], "plain", 0);
  const places = Array.from({ length: 60 }, () => {
    const turn = random(0, 2 * Math.PI), [sin, cos] = [Math.sin(turn), Math.cos(turn)];
    return [cos, 0, -sin, 0, 0, 1, 0, 0, sin, 0, cos, 0, random(0, 12), random(0.2, 3), random(0, 6), 1];
  });
  const seen = await page.evaluate(async ([places, width, height]) => {
    const { drawing } = window as any, { copy, culling } = drawing, all = [...copy.surfaces.values()].map(({ mesh }) => mesh);
    return places.map((pose) => {
      copy.place({ number: 1, pose });
      const picture = drawing.capture(1, width, height), drawn = culling.inSight(copy.views.get(1)).length;
      const choose = culling.inSight;
      culling.inSight = () => all;
      const whole = drawing.capture(1, width, height);
      culling.inSight = choose;
      const isDifferent = (_: unknown, i: number) => [0, 1, 2].some((channel) => picture[4 * i + channel] !== whole[4 * i + channel]);
      return { different: Array.from({ length: width * height }).filter(isDifferent).length, drawn: drawn / all.length };
    });
  }, [places, WIDTH, HEIGHT] as const);
  const worst = Math.max(...seen.map(({ different }) => different));
  assert.ok(worst < 4, `${worst} pixels of a picture differ`);
  const drawn = seen.reduce((sum, one) => sum + one.drawn, 0) / seen.length;
  assert.ok(drawn < 0.7, `${drawn} of all things are drawn`);
  const beyondDoor = await page.evaluate((pose) => {
    const { copy, culling } = (window as any).drawing;
    copy.place({ number: 1, pose });
    const drawn = new Set(culling.inSight(copy.views.get(1)));
    const isInRoom = ({ min, max }: any) => min.x > 0 && max.x < 4 && max.z < -3.05 && max.y < 2.65;  // the next one, and no higher than it is
    return [...copy.surfaces.values()].filter(({ mesh, bounds }) => drawn.has(mesh) && isInRoom(bounds)).length;
  }, [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1.9, 1.6, 1, 1]);
  assert.equal(beyondDoor, 0, "nothing is drawn behind a closed door");
});

test("lines are seen in their colours and widths, where they are now", async () => {
  const line = (number: number, x: number, color: number[], more = {}): Told[] => [
    ["Place", { number, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, 0, 3, 1] }],
    ["Show", { number, shown: 1 }],
    ["Line", { number, points: [-0.5, 0, 0, 0.5, 0, 0], width: 0.2, color, ...more }],
  ];
  const pictures = await drawAll([
    scene(line(30, -1, [1, 0, 0, 1]), line(31, 1, [0, 1, 0, 1]), line(32, 0, [1, 1, 1, 0.5])),
    [["Place", { number: 30, pose: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -1, 0.5, 3, 1] }], ["Show", { number: 32, shown: 0 }]],
    [["Remove", { number: 30 }], ["Line", { number: 31, points: [-0.5, 0, 0, 0.5, 0, 0], width: 0.4, color: [1, 0, 0, 1] }]],
  ]);
  const heightOf = (picture: number[][][], x: number, color: number[]) =>
    picture.filter((row) => row[x].every((value, channel) => Math.abs(value - color[channel]) < 3)).length;
  const [left, middle, right] = [-1, 0, 1].map((x) => Math.round(WIDTH / 2 * (1 + 1.2 * x / 3)));
  const [first, moved, last] = pictures, thin = heightOf(first, left, [255, 0, 0]);
  assert.ok(thin >= 8 && thin <= 10, `${thin} pixels of 20 cm`);
  assert.equal(heightOf(first, right, [0, 255, 0]), thin);
  assert.ok(first[HEIGHT / 2][middle][0] > 100 && first[HEIGHT / 2][middle][2] === 255, "one that is half clear lets the background through");
  assert.ok(isBackground(moved[HEIGHT / 2][left]) && heightOf(moved, left, [255, 0, 0]) === thin, "it has moved up");
  assert.ok(isBackground(moved[HEIGHT / 2][middle]), "it is hidden");
  assert.ok(heightOf(last, left, [255, 0, 0]) === 0 && heightOf(last, right, [255, 0, 0]) > 1.7 * thin, "one is gone, the other is another one");
});
