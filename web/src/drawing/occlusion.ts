// How open each point of the picture is to light from all sides. Surfaces multiply only that light by it.
import * as THREE from "three";
import { surroundings } from "./shaders.ts";
import { OcclusionPass } from "./three_inside.ts";

export class Occlusion {
  private readonly pass: OcclusionPass;
  private readonly noise = new THREE.DataTexture(new Uint8Array(64 * 64 * 4), 64, 64);

  constructor(private readonly scene: THREE.Scene, camera: THREE.Camera, size: THREE.Vector2) {
    this.noise.wrapS = this.noise.wrapT = THREE.RepeatWrapping;
    this.pass = new OcclusionPass(scene, camera, size, this.noise);
    this.pass.updateGtaoMaterial({ radius: 0.5, distanceExponent: 1.6, thickness: 0.9, distanceFallOff: 1, scale: 1.15, samples: 16 });
    this.pass.updatePdMaterial({ lumaPhi: 10, depthPhi: 2, normalPhi: 3, radius: 5, rings: 2, samples: 12 });
  }

  fits(camera: THREE.Camera): boolean { return this.pass.camera.type === camera.type; }

  resize(size: THREE.Vector2): void {
    if (this.pass.width !== size.x || this.pass.height !== size.y) this.pass.setSize(size.x, size.y);
  }

  // `index` chooses the directions and neighbours that are tried, so that an average has many.
  draw(renderer: THREE.WebGLRenderer, camera: THREE.Camera, index: number): void {
    const data = this.noise.image.data!;
    let seed = 9301 + index * 7919;
    for (let i = 0; i < data.length; i += 4) {
      seed = seed * 16807 % 2147483647;
      const angle = seed / 2147483647 * 2 * Math.PI;
      data[i] = 127.5 + 127 * Math.cos(angle);
      data[i + 1] = 127.5 + 127 * Math.sin(angle);
      data[i + 2] = 127;
      data[i + 3] = seed >> 8 & 255;
    }
    this.noise.needsUpdate = true;
    const background = this.scene.background;
    this.scene.background = null;
    this.pass.draw(renderer, camera);
    renderer.setRenderTarget(null);
    this.scene.background = background;
    surroundings.occlusion.value = this.pass.gtaoMap;
  }

  dispose(): void {
    this.pass.dispose();
    this.noise.dispose();
  }
}
