// What stands in the scene: a place, whether it is shown, and the object that draws it.
import * as THREE from "three";
import type { Place, Show } from "./commands.ts";

// The engine's space is left-handed, three.js's right-handed: z runs the other way.
export const toDrawing = (x: number, y: number, z: number, result = new THREE.Vector3()): THREE.Vector3 => result.set(x, y, -z);

// Those that are drawn at the moment. Each of them has its place from the engine, whatever the others'.
export class Things extends THREE.Object3D {
  override updateMatrixWorld(): void {}

  // Draws these and no others.
  only<T>(things: THREE.Object3D[], draw: () => T): T {
    const { children } = this;
    this.children = things;
    try {
      return draw();
    } finally {
      this.children = children;
    }
  }
}

export class Thing {
  // From the thing's own, left-handed space to the drawing's. It mirrors, and three.js turns the triangles round.
  readonly matrix = new THREE.Matrix4();
  object: THREE.Object3D | undefined;
  shown = false;
  layer = 0;

  constructor(readonly number: number) {}

  // Whether it is elsewhere now.
  place(told: Place): boolean {
    const before = this.matrix.clone();
    this.matrix.fromArray(told.pose);
    for (const i of [2, 6, 10, 14]) this.matrix.elements[i] *= -1;
    return !this.matrix.equals(before);
  }

  show(told: Show): void {
    this.shown = !!told.shown;
    this.layer = told.layer;
    this.refresh();
  }

  draw(object: THREE.Object3D): void {
    this.object = object;
    object.matrixAutoUpdate = object.matrixWorldAutoUpdate = false;
    object.matrixWorld = this.matrix;
    this.refresh();
  }

  position(target = new THREE.Vector3()): THREE.Vector3 { return target.setFromMatrixPosition(this.matrix); }
  // The direction of one of its axes, 0 to 2, of length one.
  axis(index: number, target = new THREE.Vector3()): THREE.Vector3 {
    return target.setFromMatrixColumn(this.matrix, index).normalize();
  }

  private refresh(): void {
    if (!this.object) return;
    this.object.visible = this.shown;
    this.object.layers.set(this.layer);
  }
}
