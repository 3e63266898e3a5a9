// Draws homes from the files that eye_scenes writes, as people see them from anywhere.
import { Drawing } from "../../web/src/drawing/drawing.ts";
import { type Quality, TIERS } from "../../web/src/drawing/quality.ts";
import { Progress } from "../../web/src/drawing/schedule.ts";
import { Thing } from "../../web/src/drawing/things.ts";
import { View } from "../../web/src/drawing/view.ts";
import type { Look, View as Place } from "./views.ts";

type Vector = [number, number, number];
interface Pose { right: Vector; up: Vector; ahead: Vector }

// Which way the six sides of a cube lie: azimuth, and degrees downwards.
const SIDES = [[0, 0], [90, 0], [180, 0], [270, 0], [0, 90], [0, -90]];

// Small pictures show no more.
Object.assign(TIERS.high.shadows, { sunMap: 2048, lampMap: 512 });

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

function poseOf({ azimuth, down }: Look): Pose {
  const [turn, slope] = [azimuth, down].map((degrees) => degrees * Math.PI / 180);
  const [sin, cos, fall, level] = [Math.sin(turn), Math.cos(turn), Math.sin(slope), Math.cos(slope)];
  return { right: [cos, 0, -sin], up: [sin * fall, level, cos * fall], ahead: [sin * level, -fall, cos * level] };
}

// Four bytes a pixel, from the lower left. Without a look, what is on the screen.
function see(look: Look | undefined, width: number, height: number): Uint8Array {
  let { thing, told } = drawing.mainView, nearness = told.projection[5];
  if (look) {
    const { right, up, ahead } = poseOf(look);
    thing = new Thing(0);
    thing.place({ number: 0, pose: new Float32Array([...right, 0, ...up, 0, ...ahead, 0, ...look.from, 1]) });
    nearness = 1 / Math.tan(look.angle / 2 * Math.PI / 180);
  }
  const projection = told.projection.slice();
  Object.assign(projection, { 0: height / width * nearness, 5: nearness, 8: 0, 9: 0 });
  const view = new View(thing, { ...told, projection }), { copy, reflections } = drawing;
  copy.settle(view.eye);
  const room = copy.rooms.at(view.eye);
  if (room?.isStale) reflections.catch(room, view);  // or it is lit as under the sky before
  return drawing.take(view, width, height);
}

// In every direction, as panoramas lie flat.
function seeAround(look: Look, width: number, height: number): Uint8Array {
  const side = height / 2, pixels = new Uint8Array(width * height * 4), colors = new Uint32Array(pixels.buffer);
  const sides = SIDES.map(([azimuth, down]) => {
    const towards = { ...look, azimuth, down, angle: 90 };
    return { pose: poseOf(towards), colors: new Uint32Array(see(towards, side, side).slice().buffer) };
  });
  const along = (one: Vector, other: Vector) => one[0] * other[0] + one[1] * other[1] + one[2] * other[2];
  for (let i = 0; i < colors.length; i++) {
    const turn = ((i % width + 0.5) / width * 2 - 1) * Math.PI, rise = (Math.floor(i / width + 0.5) / height - 0.5) * Math.PI;
    const way: Vector = [Math.cos(rise) * Math.sin(turn), Math.sin(rise), Math.cos(rise) * Math.cos(turn)];
    const { pose, colors: seen } = sides.reduce((best, one) => along(way, one.pose.ahead) > along(way, best.pose.ahead) ? one : best);
    const [x, y] = [pose.right, pose.up].map((axis) => Math.min(Math.floor((along(way, axis) / along(way, pose.ahead) + 1) / 2 * side), side - 1));
    colors[i] = seen[y * side + x];
  }
  return pixels;
}

// Answers the picture's address.
function take({ look, isPanorama }: Place, width: number, height: number): string {
  const pixels = isPanorama ? seeAround(look!, width, height) : see(look, width, height);
  const canvas = new OffscreenCanvas(width, height), picture = document.createElement("canvas");
  canvas.getContext("2d")!.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  Object.assign(picture, { width, height });
  const context = picture.getContext("2d")!;
  context.scale(1, -1);
  context.drawImage(canvas, 0, -height);
  return picture.toDataURL();
}

Object.assign(window, { tell, take });
