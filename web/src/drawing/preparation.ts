// What the GPU needs for a thing is made when it is first drawn, and again for other lights: shaders, buffers, pictures. For
// thousands of things at once that would stop the page. So they are first drawn out of sight, some in each frame, while
// people still see the picture before.
import * as THREE from "three";
import type { SceneCopy, Surface } from "./scene_copy.ts";

const FEW = 300;          // things that can as well be drawn at once
const AT_A_TIME = 50;
const LONGEST_STEP = 12;  // milliseconds

export class Preparation {
  // three.js chooses shaders by what is drawn to: these are the canvas's.
  private readonly aside = Object.assign(new THREE.WebGLRenderTarget(1, 1, { colorSpace: THREE.SRGBColorSpace }), { isXRRenderTarget: true });
  private lights = "";
  private waiting: THREE.Mesh[] = [];

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy) {}

  // Does a step of it. True when the picture can be drawn.
  isDone(camera: THREE.Camera): boolean {
    const { surfaces, undrawn } = this.copy, lights = this.describeLights();
    if (lights !== this.lights) this.waiting = meshesInSight(surfaces.values(), camera);
    else if (undrawn.size > FEW) this.waiting.push(...meshesInSight(undrawn, camera));
    this.lights = lights;
    undrawn.clear();
    const begin = performance.now();
    while (this.waiting.length > FEW && performance.now() - begin < LONGEST_STEP) this.draw(this.waiting.splice(-AT_A_TIME), camera);
    return this.waiting.length <= FEW;
  }

  private describeLights(): string {
    const shown = this.copy.scene.children.filter((child): child is THREE.Light => child instanceof THREE.Light && child.visible);
    return [this.renderer.toneMapping, ...shown.map(({ type, castShadow }) => type + castShadow).sort()].join();
  }

  private draw(meshes: THREE.Mesh[], camera: THREE.Camera): void {
    const { shadowMap } = this.renderer, shadowsDue = shadowMap.needsUpdate;
    shadowMap.needsUpdate = false;
    this.renderer.setRenderTarget(this.aside);
    this.copy.withOnly(meshes, () => this.renderer.render(this.copy.scene, camera));
    this.renderer.setRenderTarget(null);
    shadowMap.needsUpdate = shadowsDue;
  }
}

function meshesInSight(surfaces: Iterable<Surface>, camera: THREE.Camera): THREE.Mesh[] {
  const sight = new THREE.Frustum().setFromProjectionMatrix(
    new THREE.Matrix4().multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse));
  return [...surfaces].filter(({ mesh, bounds }) => mesh.visible && mesh.layers.test(camera.layers) && sight.intersectsBox(bounds))
    .map(({ mesh }) => mesh);
}
