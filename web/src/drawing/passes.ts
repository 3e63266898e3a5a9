// Draws beside the picture: effects that look at each pixel of one, and what only readies the GPU.
import * as THREE from "three";
import { likeCanvas } from "./three_inside.ts";

const WHOLE_PICTURE = "varying vec2 at; void main() { at = uv; gl_Position = vec4( position.xy, 0.0, 1.0 ); }";
const sheet = new THREE.Mesh(new THREE.PlaneGeometry(2, 2));
sheet.frustumCulled = false;
const sheetScene = new THREE.Scene().add(sheet);
const sheetCamera = new THREE.OrthographicCamera(-1, 1, 1, -1, 0, 1);

export function fill(renderer: THREE.WebGLRenderer, material: THREE.Material, target: THREE.WebGLRenderTarget | null = null): void {
  const clears = renderer.autoClear;
  renderer.autoClear = false;
  sheet.material = material;
  renderer.setRenderTarget(target);
  renderer.render(sheetScene, sheetCamera);
  renderer.setRenderTarget(null);
  renderer.autoClear = clears;
}

// Has the shader made that this will need, beside the main thread.
export function prepareFill(renderer: THREE.WebGLRenderer, material: THREE.Material, target: THREE.WebGLRenderTarget): void {
  sheet.material = material;
  renderer.setRenderTarget(target);
  renderer.compile(sheetScene, sheetCamera);
  renderer.setRenderTarget(null);
}

const aside = likeCanvas(1, 1);

// The same, and has drawn with it once.
export async function tryFill(renderer: THREE.WebGLRenderer, material: THREE.Material): Promise<void> {
  sheet.material = material;
  await renderer.compileAsync(sheetScene, sheetCamera);
  fill(renderer, material, aside);
}

// Where nobody looks.
export function drawAside(renderer: THREE.WebGLRenderer, scene: THREE.Scene, camera: THREE.Camera): void {
  renderer.setRenderTarget(aside);
  renderer.render(scene, camera);
  renderer.setRenderTarget(null);
}

// Without anything in the picture.
export const NOWHERE = new THREE.OrthographicCamera();
NOWHERE.position.y = 1e6;
export function drawOnlyShadows(renderer: THREE.WebGLRenderer, scene: THREE.Scene, layers: THREE.Layers): void {
  NOWHERE.layers.mask = layers.mask;
  drawAside(renderer, scene, NOWHERE);
}

// Makes it black.
export function clear(renderer: THREE.WebGLRenderer, target: THREE.WebGLRenderTarget): void {
  const color = renderer.getClearColor(new THREE.Color()), alpha = renderer.getClearAlpha();
  renderer.setClearColor(0, 1);
  renderer.setRenderTarget(target);
  renderer.clear();
  renderer.setRenderTarget(null);
  renderer.setClearColor(color, alpha);
}

// Draws things where they stand, all with the same material, and on whatever layer they are.
const alike = new THREE.Scene();
alike.matrixWorldAutoUpdate = false;
export function drawWith(
  material: THREE.Material, renderer: THREE.WebGLRenderer, things: THREE.Object3D[], camera: THREE.Camera, target: THREE.WebGLRenderTarget): void {
  const { mask } = camera.layers;
  camera.layers.enableAll();
  alike.children = things;
  alike.overrideMaterial = material;
  renderer.setRenderTarget(target);
  renderer.render(alike, camera);
  renderer.setRenderTarget(null);
  alike.children = [];
  camera.layers.mask = mask;
}

export const effect = (uniforms: Record<string, THREE.IUniform>, fragmentShader: string, transparent = false) =>
  new THREE.ShaderMaterial({
    uniforms, fragmentShader: `varying vec2 at;\n${fragmentShader}`, vertexShader: WHOLE_PICTURE, transparent,
    toneMapped: false, depthTest: false, depthWrite: false,
  });
