// Eyes get used to the light of a room: in a dim one they see more than its light is worth, in a glaring one less, and lamplight looks
// whiter than it is. How far, eye.h says, for photographs as well.
import * as THREE from "three";
import { balance, exposure } from "./eye.ts";
import { effect, fill } from "./passes.ts";

const SECONDS = 0.25;  // in which two thirds of it are done

// What they make of light: how many times as much as the film, and of each channel.
export interface Sight { gain: number; balance: THREE.Color }

// `light` is what a white surface in the room has, undefined outdoors.
export function sightIn(light: THREE.Color | undefined, evening: number, film: number): Sight {
  if (!light) return { gain: 1, balance: new THREE.Color(1, 1, 1) };
  const brightness = luminance(light), [r, g, b] = light.toArray().map((channel) => balance(channel / brightness, evening));
  return { gain: exposure(brightness, evening) / film, balance: new THREE.Color(r, g, b) };
}

export class Adaptation implements Sight {
  gain = 1;
  readonly balance = new THREE.Color(1, 1, 1);
  private aim: Sight = { gain: 1, balance: new THREE.Color(1, 1, 1) };
  private last = 0;
  private film = 0;

  // Another exposure of the film is another moment: the eyes have had their time.
  lookAt(light: THREE.Color | undefined, evening: number, film: number): void {
    this.aim = sightIn(light, evening, film);
    const now = performance.now(), part = film === this.film ? 1 - Math.exp((this.last - now) / 1000 / SECONDS) : 1;
    this.last = now;
    this.film = film;
    this.gain *= (this.aim.gain / this.gain) ** part;
    this.balance.lerp(this.aim.balance, part);
    if (!this.isDone) return;
    this.gain = this.aim.gain;
    this.balance.copy(this.aim.balance);
  }
  get isDone(): boolean { return Math.abs(this.gain / this.aim.gain - 1) < 0.01; }
}

export const luminance = ({ r, g, b }: THREE.Color): number => 0.2126 * r + 0.7152 * g + 0.0722 * b;

// Measures the light that falls on a point from all sides, which waits for the GPU.
export class LightMeter {
  private readonly target = new THREE.WebGLRenderTarget(1, 1, { type: THREE.FloatType, depthBuffer: false });
  private readonly mean = effect({ around: { value: null } }, /* glsl */`
    uniform samplerCube around;
    void main() {
      const float ROUGHEST = 16.0;
      vec3 sum = vec3( 0.0 );
      for ( float side = - 1.0; side < 2.0; side += 2.0 ) {
        sum += textureLod( around, vec3( side, 0.0, 0.0 ), ROUGHEST ).rgb + textureLod( around, vec3( 0.0, side, 0.0 ), ROUGHEST ).rgb
          + textureLod( around, vec3( 0.0, 0.0, side ), ROUGHEST ).rgb;
      }
      gl_FragColor = vec4( sum / 6.0, 1.0 );
    }`);

  constructor(private readonly renderer: THREE.WebGLRenderer) {}

  measure(reflections: THREE.Texture): THREE.Color {
    const pixel = new Float32Array(4);
    this.mean.uniforms.around.value = reflections;
    fill(this.renderer, this.mean, this.target);
    this.renderer.readRenderTargetPixels(this.target, 0, 0, 1, 1, pixel);
    return new THREE.Color(...pixel);
  }
}
