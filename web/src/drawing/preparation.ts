// What the GPU needs for a thing is made when it is first drawn, and again for other lights: shaders, buffers, pictures. For
// thousands of things at once that would stop the page. So they are first drawn out of sight, some in each frame, while
// people still see the picture before.
import * as THREE from "three";
import { Batch } from "./batch.ts";
import { drawAside } from "./passes.ts";
import type { SceneCopy } from "./scene_copy.ts";
import type { Shadows } from "./shadows.ts";
import { getToKnowShaders, shaderKindOf } from "./three_inside.ts";

const FEW = 25;           // things that can as well be drawn at once
const A_FEW_MORE = 12;    // any of them may need something that takes long
const MANY = 300;         // can be asked for their shaders in one frame
const SHADERS_AT_ONCE = 3;  // that are made in one frame

// Like those that reflections are caught with.
const SIX_SIDES = new THREE.PerspectiveCamera(), ELSEWHERE = new THREE.WebGLRenderTarget(1, 1);

function oneForEachShader(things: THREE.Object3D[]): Map<string, THREE.Object3D> {
  const found = new Map<string, THREE.Object3D>();
  for (const thing of things) {
    const { material } = thing as THREE.Mesh;
    if (Array.isArray(material)) for (const one of material) found.set(shaderKindOf(one), thing);
    else found.set(shaderKindOf(material), thing);
  }
  return found;
}

type Target = THREE.WebGLRenderTarget | null;  // null: the canvas

export class Preparation {
  private lights = "";
  private drawn = new WeakSet<THREE.Object3D>();  // as they look now, in these lights
  private casting = new WeakSet<THREE.Object3D>();  // the same for shadows
  private met = new WeakSet<THREE.Object3D>();  // those whose shaders are there
  private readonly shaders = new Map<string, boolean>();  // whether they are there yet, by the lights, where they draw and what
  private areShadowsKnown = false;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy, private readonly shadows: Shadows) {
    renderer.extensions.has("WEBGL_multi_draw");  // for batches; asked later, it waits for whatever the GPU is doing
  }

  // Whether a picture of these things takes no longer than people should wait for at once. If not, does a step of what is
  // missing, until the deadline.
  isReadyFor(seen: THREE.Object3D[], camera: THREE.Camera, deadline: number): boolean {
    this.forgetWhatChanged();
    const waiting = seen.filter((thing) => !this.drawn.has(thing)), missing = this.missingFor(waiting);
    if (missing.size) this.make(missing, camera);
    else if (waiting.length <= FEW) return true;
    else while (waiting.length && performance.now() < deadline) {
      const some = waiting.slice(-A_FEW_MORE);
      if (this.drawOutOfSight(some, camera)) waiting.length -= some.length;
    }
    return false;
  }
  noteDrawn(things: THREE.Object3D[]): void { for (const thing of things) this.drawn.add(thing); }

  // Things that look different now need everything anew, and in other lights all do.
  private forgetWhatChanged(): void {
    const { redressed } = this.copy, lights = this.describeLights();
    if (lights !== this.lights) this.drawn = new WeakSet(), this.casting = new WeakSet(), this.met = new WeakSet();
    this.lights = lights;
    for (const { mesh } of redressed) for (const known of [this.drawn, this.casting, this.met]) known.delete(mesh);
    redressed.clear();
  }

  // Whether the shaders are there with which a room catches what is around.
  canBeCaught(things: THREE.Object3D[]): boolean { return !this.missingShaders(things, ELSEWHERE).size; }
  prepareCatching(things: THREE.Object3D[]): void { this.make(this.missingShaders(things, ELSEWHERE), SIX_SIDES, ELSEWHERE); }

  // For who looks elsewhere next, goes into a room or wants a picture of all there is. Does a step of it; false when there was
  // nothing to do.
  prepareOthers(camera: THREE.Camera): boolean {
    const some: THREE.Object3D[] = [];
    for (const { mesh } of this.copy.surfaces.values()) {
      if (some.length === MANY) break;
      if (!this.met.has(mesh) && mesh.visible && mesh.layers.test(camera.layers)) some.push(mesh);
    }
    const missing = this.missingShaders(some);
    if (missing.size) this.make(missing, camera);
    else if (this.canBeCaught(some)) for (const thing of some) this.met.add(thing);
    else this.prepareCatching(some);
    return some.length > 0;
  }

  // Shaders for a picture. Somebody near may go away, or want a picture of all of a large home: that takes batches.
  private missingFor(things: THREE.Object3D[]): Map<string, THREE.Object3D> {
    if (this.copy.surfaces.size <= FEW) return new Map();  // made at once
    const batch = this.copy.farRooms.isLargeHome ? this.copy.farRooms.anyBatch : undefined;
    return this.missingShaders(batch ? [...things, batch] : things);
  }

  // Those that things take and that aren't there yet, each with one that takes it.
  private missingShaders(things: THREE.Object3D[], target: Target = null): Map<string, THREE.Object3D> {
    const place = `${!!target} ${this.describeLights()} `, missing = new Map<string, THREE.Object3D>();
    for (const [kind, thing] of oneForEachShader(things)) if (!this.shaders.get(place + kind)) missing.set(place + kind, thing);
    return missing;
  }

  // Has some of them made that aren't on their way. Browsers do so beside the main thread.
  private make(missing: Map<string, THREE.Object3D>, camera: THREE.Camera, target: Target = null): void {
    const some = [...missing].filter(([key]) => !this.shaders.has(key)).slice(0, SHADERS_AT_ONCE);
    if (!some.length) return;
    const things = [...new Set(some.map(([, thing]) => thing))], batch = things.find((thing) => thing instanceof Batch);
    if (batch && !this.areShadowsKnown) {  // that is enough for one frame
      this.areShadowsKnown = true;
      return this.shadows.prepare(batch);
    }
    for (const [key] of some) this.shaders.set(key, false);
    // Pictures don't wait for one that fails: whoever draws with it has it made again.
    void this.compile(things, camera, target).catch((error) => console.warn("A shader isn't ready:", error))
      .then(() => some.forEach(([key]) => this.shaders.set(key, true)));
  }
  private async compile(things: THREE.Object3D[], camera: THREE.Camera, target: Target): Promise<void> {
    let made: Promise<unknown>;
    this.renderer.setRenderTarget(target);
    try {
      made = this.copy.drawn.only(things, () => this.renderer.compileAsync(this.copy.scene, camera));
    } finally {
      this.renderer.setRenderTarget(null);
    }
    await made;
    await this.allDone();
    await getToKnowShaders(this.renderer);
  }

  // Not every browser can tell when shaders are ready, but each can when it has done all that was asked of it before.
  private async allDone(): Promise<void> {
    const gl = this.renderer.getContext() as WebGL2RenderingContext, end = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl.flush();
    while (end && gl.getSyncParameter(end, gl.SYNC_STATUS) === gl.UNSIGNALED) await new Promise((resolve) => setTimeout(resolve, 10));
    gl.deleteSync(end);
  }

  private describeLights(): string {
    const shown = this.copy.scene.children.filter((child): child is THREE.Light => child instanceof THREE.Light && child.visible);
    return [this.renderer.toneMapping, ...shown.map(({ type, castShadow }) => type + castShadow).sort()].join();
  }

  // Shadows need things of their own, and get them in a step before the picture: false after that one.
  private drawOutOfSight(things: THREE.Object3D[], camera: THREE.Camera): boolean {
    const { renderer, copy, shadows } = this, isForShadows = shadows.areDue && things.some((thing) => !this.casting.has(thing));
    if (isForShadows) shadows.drawOf(things, camera.layers);
    else copy.drawn.only(things, () => drawAside(renderer, copy.scene, camera));
    for (const thing of things) (isForShadows ? this.casting : this.drawn).add(thing);
    return !isForShadows;
  }
}
