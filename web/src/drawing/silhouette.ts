// Things in white on black, as far as others don't hide them.
import * as THREE from "three";
import { NOWHERE } from "./passes.ts";

export class Silhouette {
  private readonly scene = new THREE.Scene();
  private readonly white = new THREE.MeshBasicMaterial({ color: "#fff", toneMapped: false, side: THREE.DoubleSide });
  private readonly black = new THREE.MeshBasicMaterial({ color: "#000", toneMapped: false, side: THREE.DoubleSide });

  constructor() { this.scene.matrixWorldAutoUpdate = false; }

  // Has the shader made that such a mesh needs, beside the main thread.
  prepare(renderer: THREE.WebGLRenderer, mesh: THREE.Mesh, target: THREE.WebGLRenderTarget): void {
    const { material } = mesh;
    mesh.material = this.white;
    renderer.setRenderTarget(target);
    renderer.compile(mesh, NOWHERE);
    renderer.setRenderTarget(null);
    mesh.material = material;
  }

  draw(renderer: THREE.WebGLRenderer, meshes: THREE.Mesh[], camera: THREE.Camera, target: THREE.WebGLRenderTarget,
    before: THREE.Mesh[] = []): void {
    const clearColor = renderer.getClearColor(new THREE.Color()), clearAlpha = renderer.getClearAlpha(), { mask } = camera.layers;
    camera.layers.enableAll();
    renderer.setClearColor(0, 1);
    renderer.setRenderTarget(target);
    renderer.clear();
    for (const [things, material] of [[meshes, this.white], [before, this.black]] as const) {
      this.scene.children = things;  // which stay where they are
      this.scene.overrideMaterial = material;
      renderer.render(this.scene, camera);
    }
    renderer.setRenderTarget(null);
    renderer.setClearColor(clearColor, clearAlpha);
    camera.layers.mask = mask;
  }
}
