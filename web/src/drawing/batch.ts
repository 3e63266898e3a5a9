// Many shapes, each in its place and its colours, drawn in one go. three.js's own BatchedMesh has all its shapes to itself, and
// each room needs one, for its light: 36 homes alike would take 110 MB for their shapes in place of 3.
import * as THREE from "three";
import { shadowOfParts } from "./shaders.ts";
import { MeshOfParts } from "./three_inside.ts";

const LEAST = 1 << 15;  // corners, and numbers for triangles, that there is room for

export enum Role { Casts, Still, Glows }  // as for shadows, which things that glow don't cast
export interface Part { first: number; count: number; place: THREE.Matrix4; look: number; role: Role }
interface Buffers { positions: THREE.GLBufferAttribute; normals: THREE.GLBufferAttribute; index: THREE.GLBufferAttribute }

// All shapes that are drawn so, one after the other. Only the GPU has them: each goes there when it is first asked for.
export class SharedShapes {
  readonly all = new THREE.BufferGeometry();
  private readonly gl: WebGL2RenderingContext;
  private buffers: Buffers | undefined;
  private readonly places = [new Map<THREE.BufferGeometry, number>(), new Map<THREE.BufferGeometry, number>()];  // as they are, and mirrored
  private readonly free = new Map<string, { corner: number; triangle: number }[]>();  // by their size
  private corners = 0;
  private triangles = 0;

  constructor(private readonly renderer: THREE.WebGLRenderer) { this.gl = renderer.getContext() as WebGL2RenderingContext; }

  // Where a shape's triangles begin, or those of its mirror image.
  firstOf(shape: THREE.BufferGeometry, isMirrored: boolean): number {
    const places = this.places[Number(isMirrored)], known = places.get(shape);
    if (known !== undefined) return known;
    const { position, normal } = shape.attributes, index = shape.index!, size = `${position.count} ${index.count}`;
    const place = this.free.get(size)?.pop() ?? this.append(position.count, index.count), { corner, triangle } = place;
    const [second, third] = isMirrored ? [2, 1] : [1, 2], triangles = new Uint32Array(index.count);
    for (let i = 0; i < index.count; i += 3) {
      triangles[i] = index.array[i] + corner;
      triangles[i + second] = index.array[i + 1] + corner;
      triangles[i + third] = index.array[i + 2] + corner;
    }
    const { positions, normals, index: to } = this.buffers!;
    this.write(positions, corner, position.array as Float32Array);
    this.write(normals, corner, Int8Array.from(normal.array, (value) => value * 127));
    this.write(to, triangle, triangles);
    places.set(shape, triangle);
    const forget = () => {
      shape.removeEventListener("dispose", forget);
      places.delete(shape);
      this.free.set(size, [...this.free.get(size) ?? [], place]);
    };
    shape.addEventListener("dispose", forget);
    return triangle;
  }

  private write({ buffer, itemSize, elementSize }: THREE.GLBufferAttribute, first: number, values: Float32Array | Int8Array | Uint32Array): void {
    this.gl.bindBuffer(this.gl.COPY_WRITE_BUFFER, buffer);
    this.gl.bufferSubData(this.gl.COPY_WRITE_BUFFER, first * itemSize * elementSize, values);
  }

  private append(corners: number, triangles: number): { corner: number; triangle: number } {
    const place = { corner: this.corners, triangle: this.triangles }, { positions, index } = this.buffers ?? {};
    this.corners += corners;
    this.triangles += triangles;
    if (!positions || !index || this.corners > positions.count || this.triangles > index.count) this.grow();
    return place;
  }

  private grow(): void {
    const { gl, all, buffers } = this, roomFor = (needed: number, { count } = { count: LEAST }) => needed > count ? needed * 2 : count;
    const corners = roomFor(this.corners, buffers?.positions), triangles = roomFor(this.triangles, buffers?.index);
    const grown = (type: number, itemSize: number, elementSize: 1 | 4, count: number, before?: THREE.GLBufferAttribute) => {
      const buffer = gl.createBuffer(), use = type === gl.UNSIGNED_INT ? gl.ELEMENT_ARRAY_BUFFER : gl.ARRAY_BUFFER;
      gl.bindBuffer(use, buffer);  // decides for good what it can be used for
      gl.bufferData(use, count * itemSize * elementSize, gl.STATIC_DRAW);
      if (before) {
        gl.bindBuffer(gl.COPY_READ_BUFFER, before.buffer);
        gl.bindBuffer(gl.COPY_WRITE_BUFFER, buffer);
        gl.copyBufferSubData(gl.COPY_READ_BUFFER, gl.COPY_WRITE_BUFFER, 0, 0, before.count * itemSize * elementSize);
      }
      return new THREE.GLBufferAttribute(buffer, type, itemSize, elementSize, count, type === gl.BYTE);
    };
    this.renderer.resetState();  // what it has bound last would take our triangles for its own
    this.buffers = {
      positions: grown(gl.FLOAT, 3, 4, corners, buffers?.positions), normals: grown(gl.BYTE, 3, 1, corners, buffers?.normals),
      index: grown(gl.UNSIGNED_INT, 1, 4, triangles, buffers?.index),
    };
    all.dispose();
    Object.assign(all, { attributes: { position: this.buffers.positions, normal: this.buffers.normals }, index: this.buffers.index });
  }
}

export class Batch extends MeshOfParts {
  private casting = 0;
  private dark = 0;
  private all = 0;
  private shown = 0;

  constructor(shapes: THREE.BufferGeometry, material: THREE.Material) {
    super(shapes, material);
    this.customDepthMaterial = this.customDistanceMaterial = shadowOfParts;
    this.matrixAutoUpdate = this.matrixWorldAutoUpdate = false;
    this.receiveShadow = this.castShadow = true;
    this.layers.enableAll();
  }

  fill(renderer: THREE.WebGLRenderer, parts: Part[], bounds: THREE.Box3): void {
    parts.sort((one, other) => one.role - other.role);
    const from = (role: Role) => parts.filter((part) => part.role < role).length;
    [this.casting, this.dark, this.all] = [from(Role.Still), from(Role.Glows), parts.length];
    bounds.getBoundingSphere(this.boundingSphere);
    this.setParts(renderer, parts, ({ place, look }, numbers, at) => {
      place.toArray(numbers, at);
      numbers[at + 3] = look;  // see shaders.ts
    });
    this.showGlowing(true);
  }

  showGlowing(isShown: boolean): void { this.showFirst(this.shown = isShown ? this.all : this.dark); }
  override onBeforeShadow(): void { this.showFirst(this.casting); }
  override onAfterShadow(): void { this.showFirst(this.shown); }
}
