// What we know of three.js's inside. Its next version may have another one: then this says so at once, as shaders.ts does of
// the texts that it replaces.
import * as THREE from "three";
import { GTAOPass } from "three/addons/postprocessing/GTAOPass.js";

function having<T extends object>(owner: T, ...names: string[]): T {
  for (const name of names) if (!(name in owner)) throw new Error(`three.js is another one inside; it lacks: ${name}`);
  return owner;
}

// --- Shaders ---

// The one that a material was drawn with last.
export const shaderOf = (renderer: THREE.WebGLRenderer, material: THREE.Material): { id: number } | undefined =>
  (renderer.properties.get(material) as { currentProgram?: { id: number } }).currentProgram;

// What decides which one a material takes. Those of batches are theirs alone.
const kinds = new WeakMap<THREE.Material, { version: number; kind: string }>();
export function shaderKindOf(material: THREE.Material): string {
  const { version } = material, known = kinds.get(material);
  if (known?.version === version) return known.kind;
  const { type, defines, side, transparent, alphaTest, vertexColors, map, normalMap, roughnessMap, emissiveMap } = material as THREE.MeshStandardMaterial;
  const maps = [map, normalMap, roughnessMap, emissiveMap].map(Boolean);
  const kind = [type, Object.keys(defines ?? {}), material.customProgramCacheKey(), side, transparent, alphaTest > 0, vertexColors, maps].join();
  kinds.set(material, { version, kind });
  return kind;
}

// Whoever first draws with a shader asks the GPU all about it, and waits for whatever it is doing.
const known = new WeakSet<object>();
export async function getToKnowShaders({ info }: THREE.WebGLRenderer): Promise<void> {
  const next = () => info.programs!.find((shader) => !known.has(shader));
  for (let shader = next(); shader; shader = next()) {
    known.add(shader);
    shader.getUniforms();
    await new Promise((resolve) => setTimeout(resolve));
  }
}

// Pictures as on the canvas, elsewhere. three.js chooses shaders by what is drawn to: these take the canvas's.
export const likeCanvas = (width: number, height: number, samples = 0): THREE.WebGLRenderTarget => Object.assign(
  new THREE.WebGLRenderTarget(width, height, { colorSpace: THREE.SRGBColorSpace, internalFormat: "RGBA8", samples }), { isXRRenderTarget: true });

// --- Many parts in one go ---

const ACROSS = 16;  // parts in a row of the texture with their matrices

having(new THREE.BatchedMesh(1, 1), "isBatchedMesh", "_colorsTexture", "_matricesTexture", "_multiDrawStarts", "_multiDrawCounts", "_multiDrawCount");

// To the renderer it is one of three.js's own batches. Each part is a stretch of the same triangles, with a matrix.
export class MeshOfParts extends THREE.Mesh {
  readonly isBatchedMesh = true;
  readonly _colorsTexture = null;
  readonly boundingSphere = new THREE.Sphere();
  _matricesTexture = new THREE.DataTexture();
  _multiDrawStarts = new Int32Array();
  _multiDrawCounts = new Int32Array();
  _multiDrawCount = 0;

  protected setParts<T extends { first: number; count: number }>(
    renderer: THREE.WebGLRenderer, parts: T[], writeMatrix: (part: T, numbers: Float32Array, at: number) => void): void {
    this._multiDrawStarts = Int32Array.from(parts, (part) => part.first * Uint32Array.BYTES_PER_ELEMENT);
    this._multiDrawCounts = Int32Array.from(parts, ({ count }) => count);
    const numbers = new Float32Array((Math.ceil(parts.length / ACROSS) || 1) * ACROSS * 16);
    parts.forEach((part, i) => writeMatrix(part, numbers, i * 16));
    this._matricesTexture.dispose();
    this._matricesTexture = new THREE.DataTexture(numbers, ACROSS * 4, numbers.length / ACROSS / 16, THREE.RGBAFormat, THREE.FloatType);
    this._matricesTexture.needsUpdate = true;
    renderer.initTexture(this._matricesTexture);
  }
  protected showFirst(parts: number): void { this._multiDrawCount = parts; }
  forget(): void { this._matricesTexture.dispose(); }
}

// --- Light around a point ---

const ROUGHEST = 3;  // how often the smallest of its pictures could be halved
const SMOOTHEST = 0.2;  // roughness, in a picture with so few pixels

interface Reflector { _renderCube(target: THREE.WebGLCubeRenderTarget, level: number, filter: THREE.ShaderMaterial): void }
const reflector = having(THREE.PMREMGenerator.prototype, "_setSize", "_renderCube") as unknown as Reflector;

const pictures = (size: number) => Array.from({ length: Math.log2(size) - ROUGHEST + 1 }, (_, i) => ({ width: size >> i, height: size >> i }));

// three.js catches at least 256 pixels a side: seconds for a processor, and a gigabyte for hundreds of rooms.
export class SmallReflector extends THREE.PMREMGenerator {
  // Shaders are made for the size that is usual; they find the pictures that this one lacks in its smallest.
  constructor(renderer: THREE.WebGLRenderer, private readonly size: number, private readonly usual = size) {
    super(renderer);
    having(this, "_cubeSize");
  }

  _setSize(): void { Object.assign(this, { _cubeSize: this.size }); }

  // The filter for small pictures, which has a source, divides by the roughness.
  _renderCube(target: THREE.WebGLCubeRenderTarget, level: number, filter: THREE.ShaderMaterial): void {
    const { sourceLod, roughness } = filter.uniforms;
    if (sourceLod) roughness.value = Math.max(roughness.value, SMOOTHEST);
    reflector._renderCube.call(this, target, level, filter);
  }

  override fromScene(...how: Parameters<THREE.PMREMGenerator["fromScene"]>): THREE.WebGLCubeRenderTarget {
    const caught = super.fromScene(...how);
    caught.texture.mipmaps = pictures(this.usual) as typeof caught.texture.mipmaps;
    return caught;
  }
}

// --- Occlusion ---

// Any camera can look through it, with noise that is given.
export class OcclusionPass extends GTAOPass {
  constructor(scene: THREE.Scene, camera: THREE.Camera, size: THREE.Vector2, noise: THREE.Texture) {
    super(scene, camera, size.x, size.y);
    this.output = GTAOPass.OUTPUT.Off;
    having(this.gtaoMaterial.uniforms, "tNoise", "cameraNear", "cameraFar", "cameraProjectionMatrix", "cameraProjectionMatrixInverse").tNoise.value = noise;
    const smoothing = having(this.pdMaterial.uniforms, "tNoise", "index", "cameraProjectionMatrixInverse");
    smoothing.tNoise.value = noise;
    smoothing.index.value = 3;  // by its last number it chooses the neighbours that smooth a pixel
  }

  // Into `gtaoMap`.
  draw(renderer: THREE.WebGLRenderer, camera: THREE.Camera): void {
    const { uniforms } = this.gtaoMaterial, { near, far } = camera as THREE.PerspectiveCamera;
    this.camera = camera;
    uniforms.cameraNear.value = near;
    uniforms.cameraFar.value = far;
    uniforms.cameraProjectionMatrix.value.copy(camera.projectionMatrix);
    for (const material of [this.gtaoMaterial, this.pdMaterial]) {
      material.uniforms.cameraProjectionMatrixInverse.value.copy(camera.projectionMatrixInverse);
    }
    this.render(renderer, null as never, null as never, 0, false);
  }
}
