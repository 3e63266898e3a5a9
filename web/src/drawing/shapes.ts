// Meshes on the GPU, by the engine's numbers.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import type { Mesh, MeshPart } from "./commands.ts";
import { findHollows } from "./hollows.ts";

export class Shapes {
  private readonly shapes = new Map<number, THREE.BufferGeometry>();
  private readonly unfinished = new Map<THREE.BufferGeometry, Uint32Array[]>();

  get(number: number): THREE.BufferGeometry | undefined { return this.shapes.get(number); }

  // A refill keeps the object, so whoever shows it needn't be told.
  mesh(told: Mesh): void {
    const shape = this.shapes.get(told.number) ?? new THREE.BufferGeometry();
    this.shapes.set(told.number, shape);
    shape.dispose();
    for (const name of Object.keys(shape.attributes)) shape.deleteAttribute(name);
    const give = (name: string, values: Float32Array, each: number) => {
      if (values.length) shape.setAttribute(name, new THREE.BufferAttribute(values.slice(), each));
    };
    give("position", told.vertices, 3);
    give("normal", told.normals, 3);
    give("uv", told.uv, 2);
    const colors = told.colors.slice(), color = new THREE.Color();
    for (let i = 0; i < colors.length; i += 4) toColor(colors.subarray(i, i + 3), color).toArray(colors, i);
    give("color", colors, 4);
    shape.boundingBox = new THREE.Box3();  // without anything in it, nothing is drawn
    if (told.vertices.length) shape.boundingBox.set(new THREE.Vector3(...told.lowest), new THREE.Vector3(...told.highest));
    shape.boundingSphere = shape.boundingBox.getBoundingSphere(new THREE.Sphere());
    this.unfinished.set(shape, []);
  }

  meshPart(told: MeshPart): void { this.unfinished.get(this.shapes.get(told.mesh)!)!.push(told.triangles.slice()); }

  // After all parts of all meshes have been told.
  finish(): void {
    for (const [shape, parts] of this.unfinished) {
      const triangles = new Uint32Array(parts.reduce((sum, part) => sum + part.length, 0));
      shape.clearGroups();
      let first = 0;
      parts.forEach((part, index) => {
        triangles.set(part, first);
        if (parts.length > 1) shape.addGroup(first, part.length, index);
        first += part.length;
      });
      shape.setIndex(new THREE.BufferAttribute(triangles, 1));
      if (!shape.hasAttribute("normal") && shape.hasAttribute("position")) shape.computeVertexNormals();
      if (shape.hasAttribute("normal")) findHollows(shape);
    }
    this.unfinished.clear();
  }

  remove(number: number): boolean {
    this.shapes.get(number)?.dispose();
    return this.shapes.delete(number);
  }
}
