// The light of a plan: steep and from the upper left, so that short shadows fall to the lower right.
import * as THREE from "three";
import type { Jitter } from "./jitter.ts";
import { sunMap } from "./lights.ts";
import { toDrawing } from "./things.ts";

const CUT = 0.9;       // metres above the floor, where a plan cuts the home open: what is higher casts no shadow
const SOFTNESS = 0.1;  // of the shadows' edges, as a share of how high something stands

// Its depth runs straight down, from the cut to below the floors, however the light slants.
class CutCamera extends THREE.OrthographicCamera {
  cut = 0;
  override updateProjectionMatrix(): void {
    super.updateProjectionMatrix();
    const height = new THREE.Vector4(0, 1, 0, -this.cut).applyMatrix4(this.matrixWorld.clone().transpose());
    const { elements } = this.projectionMatrix;
    height.multiplyScalar(-2 / (CUT + 1)).toArray().forEach((value, column) => { elements[4 * column + 2] = value; });
    elements[14] -= 1;
  }
}

export class PlanLight extends THREE.DirectionalLight {
  private readonly eye = new CutCamera();

  constructor(private readonly leastMap: number) {
    super("#fffaf2", 1.5);
    this.castShadow = true;
    Object.assign(this.shadow, { camera: this.eye, bias: -0.002, normalBias: 0.012, radius: 3 });
    this.layers.enableAll();
    this.visible = false;
  }

  // `casters` encloses everything that can cast a shadow.
  place(casters: THREE.Box3, { u, v }: Jitter): void {
    const { position, target, eye } = this, reach = casters.getSize(new THREE.Vector3()).length() / 2 + 1;
    this.shadow.mapSize.setScalar(sunMap(this.leastMap, 2 * reach));
    casters.getCenter(target.position);
    position.copy(toDrawing(-0.17 + (u - 0.5) * SOFTNESS, 1, 0.17 + (v - 0.5) * SOFTNESS))
      .normalize().multiplyScalar(reach).add(target.position);
    Object.assign(eye, { left: -reach, right: reach, top: reach, bottom: -reach, cut: casters.min.y + CUT });
    eye.position.copy(position);
    eye.lookAt(target.position);
    eye.updateMatrixWorld();
    eye.updateProjectionMatrix();
  }
}
