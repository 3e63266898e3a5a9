// What the GPU needs for a thing is made when it is first drawn, and again for other lights: shaders, buffers, pictures. For
// thousands of things at once that would stop the page. So they are first drawn out of sight, some in each frame, while
// people still see the picture before.
import * as THREE from "three";
import { Batch } from "./batch.ts";
import { drawAside, drawOnlyShadows, NOWHERE } from "./passes.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { shadowOfParts, shadowOfThing } from "./shaders.ts";

const FEW = 25;           // things that can as well be drawn at once
const A_FEW_MORE = 12;    // any of them may need something that takes long
const MANY = 300;         // can be asked for their shaders in one frame
const SHADERS_AT_ONCE = 3;  // that are made in one frame

// Like those that reflections are caught with.
const SIX_SIDES = new THREE.PerspectiveCamera(), ELSEWHERE = new THREE.WebGLRenderTarget(1, 1);

// What decides which shader a material takes. Those of batches are theirs alone.
const kinds = new WeakMap<THREE.Material, { version: number; kind: string }>();
function kindOf(material: THREE.Material): string {
  const { version } = material, known = kinds.get(material);
  if (known?.version === version) return known.kind;
  const { type, defines, side, transparent, alphaTest, vertexColors, map, normalMap, roughnessMap, emissiveMap } = material as THREE.MeshStandardMaterial;
  const maps = [map, normalMap, roughnessMap, emissiveMap].map(Boolean);
  const kind = [type, Object.keys(defines ?? {}), material.customProgramCacheKey(), side, transparent, alphaTest > 0, vertexColors, maps].join();
  kinds.set(material, { version, kind });
  return kind;
}
function oneForEachShader(things: THREE.Object3D[]): Map<string, THREE.Object3D> {
  const found = new Map<string, THREE.Object3D>();
  for (const thing of things) {
    const { material } = thing as THREE.Mesh;
    if (Array.isArray(material)) for (const one of material) found.set(kindOf(one), thing);
    else found.set(kindOf(material), thing);
  }
  return found;
}

export class Preparation {
  private lights = "";
  private ready = new WeakSet<THREE.Object3D>();  // for these lights
  private casting = new WeakSet<THREE.Object3D>();  // the same for shadows
  private met = new WeakSet<THREE.Object3D>();  // those whose shaders are there
  private readonly known = new WeakSet<object>();  // of its shaders
  private readonly shaders = new Map<string, boolean>();  // whether they are there, by the lights, where they draw and what
  private areShadowsKnown = false;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy) {
    renderer.extensions.has("WEBGL_multi_draw");  // for batches; asked later, it waits for whatever the GPU is doing
  }

  // Does a step of it, until the deadline, for what a camera sees. True when the picture can be drawn.
  isDone(camera: THREE.Camera, seen: THREE.Object3D[], deadline: number): boolean {
    const { undrawn, surfaces } = this.copy, lights = this.describeLights();
    if (lights !== this.lights) this.ready = new WeakSet(), this.casting = new WeakSet(), this.met = new WeakSet();
    this.lights = lights;
    for (const { mesh } of undrawn) for (const known of [this.ready, this.casting, this.met]) known.delete(mesh);
    undrawn.clear();
    const waiting = seen.filter((thing) => !this.ready.has(thing));
    // Somebody near may go away, or want a picture of all of a large home.
    const batch = this.copy.isLarge ? this.copy.anyBatch : undefined;
    if (surfaces.size > FEW && !this.hasShaders(camera, batch ? [...waiting, batch] : waiting)) return false;
    const isDone = waiting.length <= FEW;
    while (!isDone && waiting.length && performance.now() < deadline) {
      const some = waiting.slice(-A_FEW_MORE);
      if (this.prepare(some, camera)) waiting.length -= some.length;
    }
    if (isDone) for (const thing of waiting) this.ready.add(thing);
    return isDone;
  }

  // Whether the shaders are there with which a room catches what is around.
  canBeCaught(things: THREE.Object3D[]): boolean { return this.hasShaders(SIX_SIDES, things, ELSEWHERE); }

  // Whether those are there that things take, on the canvas or elsewhere. Browsers make them beside the main thread.
  private hasShaders(camera: THREE.Camera, things: THREE.Object3D[], target: THREE.WebGLRenderTarget | null = null): boolean {
    const place = `${!!target} ${this.describeLights()} `, missing = new Map<string, THREE.Object3D>();
    let areThere = true;
    for (const [kind, thing] of oneForEachShader(things)) {
      const isThere = this.shaders.get(place + kind);
      if (isThere === undefined) missing.set(place + kind, thing);
      areThere &&= !!isThere;
    }
    if (missing.size) this.make(new Map([...missing].slice(0, SHADERS_AT_ONCE)), camera, target);
    return areThere;
  }

  // For who looks elsewhere next, goes into a room or wants a picture of all there is. A step of it; false when there is nothing to do.
  makesOtherShaders(camera: THREE.Camera): boolean {
    const some: THREE.Object3D[] = [];
    for (const { mesh } of this.copy.surfaces.values()) {
      if (some.length === MANY) break;
      if (!this.met.has(mesh) && mesh.visible && mesh.layers.test(camera.layers)) some.push(mesh);
    }
    if (some.length && this.hasShaders(camera, some) && this.canBeCaught(some)) for (const thing of some) this.met.add(thing);
    return some.length > 0;
  }

  private make(missing: Map<string, THREE.Object3D>, camera: THREE.Camera, target: THREE.WebGLRenderTarget | null): void {
    const things = [...new Set(missing.values())], batch = things.find((thing) => thing instanceof Batch);
    if (batch && !this.areShadowsKnown) return this.prepareShadows(batch);  // time enough for one frame
    this.renderer.setRenderTarget(target);
    const made = this.copy.withOnly(things, () => this.renderer.compileAsync(this.copy.scene, camera));
    this.renderer.setRenderTarget(null);
    for (const key of missing.keys()) this.shaders.set(key, false);
    void made.then(() => this.allDone()).then(() => this.getToKnowShaders()).then(() => missing.forEach((_, key) => this.shaders.set(key, true)));
  }

  // In lamps' light and on the ground: those of things, and of batches.
  private prepareShadows(batch: Batch): void {
    this.areShadowsKnown = true;
    for (const shadow of [shadowOfThing, shadowOfParts]) this.renderer.compile(new THREE.Mesh(batch.geometry, shadow), NOWHERE);
    this.copy.prepareGround(new THREE.Mesh(batch.geometry), batch);
  }

  // Not every browser can tell when shaders are ready, but each can when it has done all that was asked of it before.
  private async allDone(): Promise<void> {
    const gl = this.renderer.getContext() as WebGL2RenderingContext, end = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl.flush();
    while (end && gl.getSyncParameter(end, gl.SYNC_STATUS) === gl.UNSIGNALED) await new Promise((resolve) => setTimeout(resolve, 10));
    gl.deleteSync(end);
  }

  // Whoever first draws with a shader asks the GPU all about it, and waits for whatever it is doing.
  private async getToKnowShaders(): Promise<void> {
    const next = () => this.renderer.info.programs?.find((shader) => !this.known.has(shader));
    for (let shader = next(); shader; shader = next()) {
      this.known.add(shader);
      shader.getUniforms();
      await new Promise((resolve) => setTimeout(resolve));
    }
  }

  private describeLights(): string {
    const shown = this.copy.scene.children.filter((child): child is THREE.Light => child instanceof THREE.Light && child.visible);
    return [this.renderer.toneMapping, ...shown.map(({ type, castShadow }) => type + castShadow).sort()].join();
  }

  // Shadows need things of their own, and get them in a step before the picture: false after that one. The shadows drawn
  // now lack most of the home, so they stay due.
  private prepare(things: THREE.Object3D[], camera: THREE.Camera): boolean {
    const { shadowMap } = this.renderer, shadowsDue = shadowMap.needsUpdate;
    const isForShadows = shadowsDue && things.some((thing) => !this.casting.has(thing));
    shadowMap.needsUpdate = isForShadows;
    this.copy.withOnly(things, () => (isForShadows ? drawOnlyShadows : drawAside)(this.renderer, this.copy.scene, camera));
    shadowMap.needsUpdate = shadowsDue;
    for (const thing of things) (isForShadows ? this.casting : this.ready).add(thing);
    return !isForShadows;
  }
}
