// Eyes get used to the light of a room: in a dim one they see more than its light is worth, in a glaring one less.
import * as THREE from "three";
import { effect, fill } from "./passes.ts";

const USUAL = 1.8;   // how bright rooms are all around, in the picture, once eyes are used to them
const LEAST = 0.2, MOST = 8;  // a terrace at noon is the most glaring
const WIDEST = 24;    // exposure, with which eyes see as much as they can. A longer one is the film's alone: nights stay nights
const SECONDS = 0.25;  // in which two thirds of it are done

// How many times as much as the film they see once they are used to it. `brightness` is that of the picture without them,
// undefined outdoors.
export function gainFor(brightness: number | undefined, exposure: number): number {
  const most = THREE.MathUtils.clamp(WIDEST / exposure, 1, MOST);
  return brightness === undefined ? 1 : THREE.MathUtils.clamp(USUAL / Math.max(brightness, 1e-6), LEAST, most);
}

export class Adaptation {
  gain = 1;
  private aim = 1;
  private last = 0;
  private exposure = 0;

  // Another exposure is another moment: the eyes have had their time.
  lookAt(brightness: number | undefined, exposure: number): void {
    this.aim = gainFor(brightness, exposure);
    const now = performance.now(), part = exposure === this.exposure ? 1 - Math.exp((this.last - now) / 1000 / SECONDS) : 1;
    this.last = now;
    this.exposure = exposure;
    this.gain *= (this.aim / this.gain) ** part;
    if (this.isDone) this.gain = this.aim;
  }
  get isDone(): boolean { return Math.abs(this.gain / this.aim - 1) < 0.01; }
}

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
      gl_FragColor = vec4( vec3( dot( sum / 6.0, vec3( 0.2126, 0.7152, 0.0722 ) ) ), 1.0 );
    }`);

  constructor(private readonly renderer: THREE.WebGLRenderer) {}

  measure(reflections: THREE.Texture): number {
    const pixel = new Float32Array(4);
    this.mean.uniforms.around.value = reflections;
    fill(this.renderer, this.mean, this.target);
    this.renderer.readRenderTargetPixels(this.target, 0, 0, 1, 1, pixel);
    return pixel[0];
  }
}
