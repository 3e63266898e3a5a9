// One of the engine's cameras.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import type { Camera } from "./commands.ts";
import { type Jitter, NO_JITTER } from "./jitter.ts";
import type { Thing } from "./things.ts";

export class View {
  readonly camera: THREE.PerspectiveCamera | THREE.OrthographicCamera;
  readonly background = new THREE.Color();
  constructor(readonly thing: Thing, readonly told: Camera) {
    this.camera = told.orthographic ? new THREE.OrthographicCamera() : new THREE.PerspectiveCamera();
    this.camera.matrixAutoUpdate = false;
    this.camera.near = told.near;
    this.camera.far = told.far;
    this.camera.layers.mask = told.layers;
    toColor(told.background, this.background);
    this.told = { ...told, projection: told.projection.slice(), viewport: told.viewport.slice(), background: told.background.slice() };
    this.aim();
  }

  get eye(): THREE.Vector3 { return this.thing.position(); }

  // On a canvas of this size, the jitter moves the picture by a part of a pixel.
  aim({ u, v }: Jitter = NO_JITTER, canvas = new THREE.Vector2(1, 1)): void {
    const { matrix, projectionMatrix, projectionMatrixInverse } = this.camera, [, , width, height] = this.told.viewport;
    // The engine's cameras look along +z, three.js's along -z: both ends of the matrix are mirrored.
    matrix.copy(this.thing.matrix);
    projectionMatrix.fromArray(this.told.projection);
    for (const i of [8, 9, 10, 11]) {
      matrix.elements[i] *= -1;
      projectionMatrix.elements[i] *= -1;
    }
    projectionMatrix.premultiply(new THREE.Matrix4().makeTranslation((u * 2 - 1) / (canvas.x * width), (v * 2 - 1) / (canvas.y * height), 0));
    projectionMatrixInverse.copy(projectionMatrix).invert();
    this.camera.updateMatrixWorld(true);
  }

  // How many metres of the nearest that lies in a box, in a picture of so many lines.
  metresAPixel(box: THREE.Box3, lines: number): number {
    const distance = this.told.orthographic ? 1 : box.distanceToPoint(this.eye);
    return 2 * distance / (this.told.projection[5] * this.told.viewport[3] * lines);
  }
}
