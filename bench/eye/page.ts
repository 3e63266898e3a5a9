// Draws a home from the files that eye_scenes writes, as the walk shows it from anywhere.
import { Drawing } from "../../web/src/drawing/drawing.ts";
import type { Quality } from "../../web/src/drawing/quality.ts";
import { Progress } from "../../web/src/drawing/schedule.ts";
import { Thing } from "../../web/src/drawing/things.ts";
import { View } from "../../web/src/drawing/view.ts";
import type { Look } from "./moments.ts";

const memory: any = {};
let drawing: any;  // its parts are nobody else's business
const unpacking: Promise<unknown>[] = [];
const { createImageBitmap } = window;
window.createImageBitmap = (...picture: any[]) => {
  const unpacked = (createImageBitmap as any)(...picture);
  unpacking.push(unpacked);
  return unpacked;
};

async function tell(file: string, quality: Quality): Promise<void> {
  const buffer = await (await fetch(file)).arrayBuffer(), words = new Uint32Array(buffer);
  Object.assign(memory, { bytes: new Uint8Array(buffer), words, integers: new Int32Array(buffer), floats: new Float32Array(buffer) });
  drawing ??= Object.assign(new Drawing(document.querySelector("canvas")!, memory, quality), { refine: () => Progress.None });
  drawing.draw(words.subarray(1, 1 + words[0]));
  await Promise.allSettled(unpacking.splice(0));
}

// Answers the picture's address.
function take({ from, azimuth, down, angle }: Look, width: number, height: number): string {
  const [turn, slope, half] = [azimuth, down, angle / 2].map((degrees) => degrees * Math.PI / 180);
  const [sin, cos, fall, level] = [Math.sin(turn), Math.cos(turn), Math.sin(slope), Math.cos(slope)];
  const eye = new Thing(0), { told } = drawing.mainView, projection = told.projection.slice();
  eye.place({ number: 0, pose: new Float32Array([cos, 0, -sin, 0, sin * fall, level, cos * fall, 0, sin * level, -fall, cos * level, 0, ...from, 1]) });
  projection.set([height / width / Math.tan(half), 0, 0, 0, 0, 1 / Math.tan(half), 0, 0, 0, 0]);
  const pixels: Uint8Array = drawing.take(new View(eye, { ...told, projection }), width, height);
  const canvas = new OffscreenCanvas(width, height), picture = document.createElement("canvas");
  canvas.getContext("2d")!.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  Object.assign(picture, { width, height });
  const context = picture.getContext("2d")!;
  context.scale(1, -1);
  context.drawImage(canvas, 0, -height);
  return picture.toDataURL();
}

Object.assign(window, { tell, take });
