// The editor's page, which can also draw what people see in the walk as three.js does without any of our own shaders.
import * as THREE from "three";
import { Drawing } from "../../web/src/drawing/drawing.ts";
import "../../web/src/main.ts";

let drawing: any;  // its parts are nobody else's business
const { draw } = Drawing.prototype;
Drawing.prototype.draw = function (words) {
  drawing = this;
  draw.call(this, words);
};

function lookAlone(material: THREE.Material): THREE.Material {
  if (!(material instanceof THREE.MeshStandardMaterial)) return material;
  const look = new THREE.MeshStandardMaterial().copy(material);
  look.envMap = null;  // belongs to the other renderer
  return look;
}

function copyAlone(camera: THREE.Camera): THREE.Scene {
  const scene = new THREE.Scene(), looks = new Map<THREE.Material, THREE.Material>();
  const lookOf = (material: THREE.Material) => {
    if (!looks.has(material)) looks.set(material, lookAlone(material));
    return looks.get(material)!;
  };
  const meshes = [...drawing.copy.surfaces.values()].map((surface: { mesh: THREE.Mesh }) => surface.mesh);
  for (const thing of [...drawing.copy.scene.children, ...meshes] as THREE.Object3D[]) {
    if (!thing.visible || !thing.layers.test(camera.layers)) continue;
    if (thing instanceof THREE.Mesh) {
      const mesh = new THREE.Mesh(thing.geometry, Array.isArray(thing.material) ? thing.material.map(lookOf) : lookOf(thing.material));
      Object.assign(mesh, { matrixAutoUpdate: false, matrixWorldAutoUpdate: false, renderOrder: thing.renderOrder });
      Object.assign(mesh, { castShadow: thing.castShadow, receiveShadow: thing.receiveShadow, frustumCulled: thing.frustumCulled });
      mesh.matrixWorld.copy(thing.matrixWorld);
      mesh.layers.mask = thing.layers.mask;
      scene.add(mesh);
    } else if (thing instanceof THREE.DirectionalLight || thing instanceof THREE.PointLight || thing instanceof THREE.SpotLight) {
      const light = thing.clone();
      scene.add(light);
      if (!(light instanceof THREE.PointLight)) scene.add(light.target);
    }
  }
  return scene;
}

// Milliseconds of frames that take turns.
async function compareWalk(frames: number): Promise<{ ours: number[]; alone: number[] }> {
  const { camera } = drawing.mainView, size = drawing.renderer.getDrawingBufferSize(new THREE.Vector2());
  const renderer = new THREE.WebGLRenderer({ antialias: true, powerPreference: "high-performance" });
  renderer.setSize(size.x, size.y, false);
  renderer.toneMapping = THREE.AgXToneMapping;
  renderer.toneMappingExposure = drawing.renderer.toneMappingExposure;
  Object.assign(renderer.shadowMap, { enabled: true, type: THREE.PCFShadowMap, autoUpdate: false, needsUpdate: true });
  const scene = copyAlone(camera), eye = new THREE.Vector3().setFromMatrixPosition(camera.matrixWorld);
  scene.environment = new THREE.PMREMGenerator(renderer).fromScene(scene, 0, 0.05, 60, { position: eye }).texture;

  const measure = async (gl: WebGL2RenderingContext, draw: () => void) => {
    const finish = () => gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    // Until the browser has put its page together with the last picture.
    for (let i = 0; i < 2; i++) await new Promise(requestAnimationFrame);
    finish();
    const begin = performance.now();
    draw();
    finish();
    return performance.now() - begin;
  };
  const times = { ours: [] as number[], alone: [] as number[] };
  for (let i = 0; i < frames; i++) {
    times.ours.push(await measure(drawing.renderer.getContext(), () => drawing.show()));
    times.alone.push(await measure(renderer.getContext() as WebGL2RenderingContext, () => renderer.render(scene, camera)));
  }
  return times;
}

Object.assign(window, { compareWalk, isLit: () => !!drawing?.stats.isRefined });
