// What looks are like from afar: a colour, how polished it is and how it glows. Each takes two points of one texture. Those
// that no light changes count as less than no metal.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import { Look as Kind, type Material as Told } from "./commands.ts";
import { effect, fill } from "./passes.ts";
import type { Textures } from "./textures.ts";

const SIDE = 256;  // points; the texture has room for 32,768 looks
const WHITE = new THREE.DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
WHITE.needsUpdate = true;

interface Look { told: Told }
interface Swatch { place: number; told?: Told; maps: THREE.Texture[]; versions: number[] }

export class Palette {
  private readonly target = new THREE.WebGLRenderTarget(SIDE, SIDE, {
    type: THREE.HalfFloatType, minFilter: THREE.NearestFilter, magFilter: THREE.NearestFilter, depthBuffer: false,
  });
  readonly texture = { value: this.target.texture };
  private readonly swatches = new Map<Look, Swatch>();
  private readonly free: number[] = [];
  private readonly brush = effect({
    color: { value: new THREE.Color() }, emission: { value: new THREE.Color() }, roughness: { value: 1 }, metalness: { value: 0 },
    colorMap: { value: null }, emissionMap: { value: null }, roughnessMap: { value: null },
  }, /* glsl */`
    uniform vec3 color, emission;
    uniform float roughness, metalness;
    uniform sampler2D colorMap, emissionMap, roughnessMap;
    // Not every picture has levels down to a single point.
    vec4 mean( sampler2D map ) {
      vec4 sum = vec4( 0.0 );
      for ( int i = 0; i < 64; i ++ ) sum += textureLod( map, ( vec2( i % 8, i / 8 ) + 0.5 ) / 8.0, 16.0 );
      return sum / 64.0;
    }
    void main() {
      gl_FragColor = at.x < 0.5 ? vec4( color * mean( colorMap ).rgb, roughness * mean( roughnessMap ).g )
        : vec4( emission * mean( emissionMap ).rgb, metalness );
    }`);

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly textures: Textures) {}

  // Where a look's colours are.
  placeOf(look: Look): number {
    let swatch = this.swatches.get(look);
    if (!swatch) {
      swatch = { place: this.free.pop() ?? this.swatches.size, maps: [], versions: [] };
      this.swatches.set(look, swatch);
      this.paint(look.told, swatch);
    }
    return swatch.place;
  }

  // Paints anew what has changed, or lost its picture for a better one.
  refresh(): void { for (const [{ told }, swatch] of this.swatches) this.paint(told, swatch); }

  forget(look: Look): void {
    const swatch = this.swatches.get(look);
    if (!swatch) return;
    this.free.push(swatch.place);
    this.swatches.delete(look);
  }
  paintAllAgain(): void { for (const swatch of this.swatches.values()) swatch.told = undefined; }

  private paint(told: Told, swatch: Swatch): void {
    const maps = [told.colorMap, told.emissionMap, told.roughnessMap].map((number) => this.textures.get(number) ?? WHITE);
    if (swatch.told === told && maps.every((map, i) => map === swatch.maps[i] && map.version === swatch.versions[i])) return;
    Object.assign(swatch, { told, maps, versions: maps.map(({ version }) => version) });
    const { uniforms } = this.brush;
    toColor(told.color, uniforms.color.value);
    toColor(told.emission, uniforms.emission.value);
    uniforms.roughness.value = told.roughness;
    uniforms.metalness.value = told.look === Kind.Unlit ? -1 : told.metallic;
    [uniforms.colorMap.value, uniforms.emissionMap.value, uniforms.roughnessMap.value] = maps;
    const at = swatch.place * 2;
    this.target.viewport.set(at % SIDE, Math.floor(at / SIDE), 2, 1);
    fill(this.renderer, this.brush, this.target);
  }
}
