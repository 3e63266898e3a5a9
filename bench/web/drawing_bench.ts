// Frame times of the showroom while the view turns: drawn through the engine, against the same scene written directly
// in three.js.
import type { Page } from "playwright-core";
import { build } from "../../web/node_modules/esbuild/lib/main.js";
import { Site } from "../../web/tests/site.ts";
import { median, printRatio } from "./ratios.ts";

const FRAMES = 60, WARM_UP = 5, BUDGET = 1.15;
const SCREEN = { width: 1280, height: 800 };

// The page's quality depends on the GPU's name; this one has the settings that showroom_direct.ts uses.
function drawPlainly(): void {
  const { getParameter } = WebGL2RenderingContext.prototype;
  WebGL2RenderingContext.prototype.getParameter = function (name: number) {
    return name === 0x9246 /* UNMASKED_RENDERER_WEBGL */ ? "software" : getParameter.call(this, name);
  };
}

// From now on the page gets a frame only when it is asked for the next picture, and says how many milliseconds it took until
// the last pixel of that was there. Frames that put it off count, too.
function takeFrames(): void {
  const browserFrame = window.requestAnimationFrame.bind(window), otherTasks = () => new Promise((resolve) => setTimeout(resolve));
  const gl = document.querySelector("canvas")!.getContext("webgl2")!, { drawElements } = gl;
  const finish = () => gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
  let now = performance.now() + 1000, asked = 0, drawn = 0;
  let due = new Map<number, FrameRequestCallback>(), waiting = new Map<number, FrameRequestCallback>();
  window.requestAnimationFrame = (callback) => {
    waiting.set(++asked, callback);
    return asked;
  };
  window.cancelAnimationFrame = (number) => void (waiting.delete(number) || due.delete(number));
  gl.drawElements = (...what) => {
    drawn++;
    drawElements.apply(gl, what);
  };
  Object.assign(window, {
    async measurePicture() {
      let time = 0;
      drawn = 0;
      for (let frames = 0; !drawn; frames++) {
        if (frames === 10) throw new Error("The view has turned, and nothing was drawn");
        // Until the browser has put its page together with the last picture.
        for (let i = 0; i < 2; i++) await new Promise(browserFrame);
        finish();
        await new Promise(browserFrame);
        const begin = performance.now();
        [due, waiting] = [waiting, new Map()];
        now += 1000 / 60;
        for (const callback of due.values()) callback(now);
        await otherTasks();  // what the callbacks have put off until their end
        finish();
        time += performance.now() - begin;
      }
      return time;
    },
  });
}

class Side {
  readonly times: number[] = [];  // milliseconds
  constructor(private readonly page: Page) {}

  async begin(): Promise<void> {
    await this.page.waitForTimeout(3000);  // until everything is lit
    await this.page.evaluate(takeFrames);
    await this.page.mouse.move(165, 750);
    await this.page.mouse.down();
  }
  async turn(): Promise<void> {
    const x = 100 + Math.abs(this.times.length % 40 - 20) * 3;  // to and fro
    await this.page.mouse.move(x, 750);
    this.times.push(await this.page.evaluate("measurePicture()"));
  }
}

const site = await Site.open("bench");
try {
  const ours = await site.visitor({ viewport: SCREEN });
  await ours.addInitScript(drawPlainly);
  await ours.goto("/showroom");
  await ours.locator("#loading").waitFor({ state: "detached" });

  const web = new URL("../../web/", import.meta.url).pathname;
  const bundle = await build({
    entryPoints: [new URL("showroom_direct.ts", import.meta.url).pathname], nodePaths: [`${web}node_modules`],
    bundle: true, format: "iife", target: "es2022", minify: true, write: false,
  });
  const direct = await site.visitor({ viewport: SCREEN });
  await direct.setContent('<!doctype html><body style="margin: 0; overflow: hidden">');
  await direct.addScriptTag({ content: bundle.outputFiles[0].text });

  const sides = [new Side(ours), new Side(direct)];
  for (const side of sides) await side.begin();
  for (let i = 0; i < WARM_UP + FRAMES; i++) for (const side of sides) await side.turn();
  // Both are measured in turns, so that whatever else the machine does slows down both.
  const ratios = sides[0].times.map((time, i) => time / sides[1].times[i]).slice(WARM_UP);
  const [engine, alone] = sides.map(({ times }) => median(times.slice(WARM_UP)));
  console.error(`A frame of the showroom takes ${engine.toFixed(1)} ms, with three.js alone ${alone.toFixed(1)} ms`);
  printRatio("Showroom, frame time against three.js alone", median(ratios), BUDGET);
} finally {
  await site.close();
}
