// From afar a room's things are dots of colour. In large homes the opaque ones of each such room are therefore drawn
// together, in one go for those whose triangles turn the same way: each keeps its shape and place, and of its look the
// mean colours.
import * as THREE from "three";
import { coarse } from "./coarse_shapes.ts";
import type { Materials, Surroundings } from "./materials.ts";
import { Room } from "./rooms.ts";
import type { Surface, View } from "./scene_copy.ts";

const FAR = 0.04;  // metres that a pixel shows
const PATTERNED = 40;  // pixels, of what still shows the picture on it and isn't only its mean colour
const MANY = 1000;  // surfaces; fewer are drawn fast enough one by one
const MIRROR = new THREE.Matrix4().makeScale(1, 1, -1);
const ACROSS = 16;  // parts in a row of the texture with their places

// All its parts have in common.
interface Kind { isLit: boolean; isMirrored: boolean; casts: boolean; glows: boolean; parts: Part[] }
interface Part { first: number; count: number; place: THREE.Matrix4; look: number }

// All shapes that are drawn so, one after the other.
class Shapes {
  readonly all = new THREE.BufferGeometry();
  private readonly places = new Map<THREE.BufferGeometry, { corner: number; triangle: number }>();
  private readonly free = new Map<string, { corner: number; triangle: number }[]>();  // by their size
  private corners = 0;
  private triangles = 0;

  constructor() {
    this.resize(1 << 14, 1 << 15);
  }

  // Where a shape's triangles begin.
  firstOf(shape: THREE.BufferGeometry): number {
    let place = this.places.get(shape);
    if (!place) {
      const { position, normal } = shape.attributes, index = shape.index!, size = `${position.count} ${index.count}`;
      place = this.free.get(size)?.pop() ?? this.append(position.count, index.count);
      this.places.set(shape, place);
      const { corner, triangle } = place, to = this.all.attributes, triangles = this.all.index!;
      for (const [from, into] of [[position, to.position], [normal, to.normal]] as [THREE.BufferAttribute, THREE.BufferAttribute][]) {
        into.array.set(from.array, corner * 3);
        into.addUpdateRange(corner * 3, from.array.length);
        into.needsUpdate = true;
      }
      for (let i = 0; i < index.count; i++) triangles.array[triangle + i] = index.array[i] + corner;
      triangles.addUpdateRange(triangle, index.count);
      triangles.needsUpdate = true;
      const forget = () => {
        shape.removeEventListener("dispose", forget);
        this.places.delete(shape);
        this.free.set(size, [...this.free.get(size) ?? [], { corner, triangle }]);
      };
      shape.addEventListener("dispose", forget);
    }
    return place.triangle;
  }

  private append(corners: number, triangles: number): { corner: number; triangle: number } {
    const place = { corner: this.corners, triangle: this.triangles };
    this.corners += corners;
    this.triangles += triangles;
    const { position } = this.all.attributes, index = this.all.index!;
    if (this.corners > position.count || this.triangles > index.count) {
      this.resize(Math.max(this.corners * 2, position.count), Math.max(this.triangles * 2, index.count));
    }
    return place;
  }

  private resize(corners: number, triangles: number): void {
    const { position, normal } = this.all.attributes, { index } = this.all;
    const grown = <T extends Float32Array | Uint32Array>(array: T, before?: THREE.BufferAttribute | THREE.InterleavedBufferAttribute | null) => {
      if (before) array.set(before.array);
      return array;
    };
    this.all.dispose();
    this.all.setAttribute("position", new THREE.BufferAttribute(grown(new Float32Array(corners * 3), position), 3));
    this.all.setAttribute("normal", new THREE.BufferAttribute(grown(new Float32Array(corners * 3), normal), 3));
    this.all.setIndex(new THREE.BufferAttribute(grown(new Uint32Array(triangles), index), 1));
  }
}

// Many parts in one go, in the terms of three.js's own batches.
export class Batch extends THREE.Mesh {
  readonly isBatchedMesh = true;
  readonly _colorsTexture = null;
  readonly boundingSphere = new THREE.Sphere();
  readonly glows: boolean;
  _matricesTexture: THREE.Texture | undefined;
  _indirectTexture = 0;  // where its parts begin there
  _multiDrawStarts = new Int32Array();
  _multiDrawCounts = new Int32Array();
  _multiDrawCount = 0;

  constructor(shapes: THREE.BufferGeometry, material: THREE.Material, { isMirrored, casts, glows }: Kind) {
    super(shapes, material);
    this.matrixAutoUpdate = this.matrixWorldAutoUpdate = false;
    this.receiveShadow = true;
    this.castShadow = casts;
    this.glows = glows;
    if (isMirrored) this.matrixWorld.copy(MIRROR);
    this.layers.enableAll();
  }

  fill(parts: Part[], places: THREE.Texture, first: number): void {
    this._matricesTexture = places;
    this._indirectTexture = first;
    this._multiDrawStarts = Int32Array.from(parts, (part) => part.first * Uint32Array.BYTES_PER_ELEMENT);
    this._multiDrawCounts = Int32Array.from(parts, ({ count }) => count);
    this._multiDrawCount = parts.length;
  }
}

// What is lit by the same surroundings.
class Group {
  readonly surfaces = new Set<Surface>();
  readonly batches = new Map<string, Batch>();
  apart: Surface[] = [];  // those that can't be drawn together with others
  readonly bounds = new THREE.Box3();
  isStale = true;
  isFar = false;
  layers = 0;   // that its batches are for
  largest = 0;  // metres, of what has lost the picture on it
  places = new THREE.DataTexture();  // a matrix for each part

  isGatheredFor({ camera }: View): boolean { return !this.isStale && this.layers === camera.layers.mask; }

  fill(kinds: Map<string, Kind>, makeBatch: (kind: Kind) => Batch): void {
    const count = [...kinds.values()].reduce((sum, { parts }) => sum + parts.length, 0), place = new THREE.Matrix4();
    const numbers = new Float32Array((Math.ceil(count / ACROSS) || 1) * ACROSS * 16);
    this.places.dispose();
    this.places = new THREE.DataTexture(numbers, ACROSS * 4, numbers.length / ACROSS / 16, THREE.RGBAFormat, THREE.FloatType);
    this.places.needsUpdate = true;
    for (const key of this.batches.keys()) if (!kinds.has(key)) this.batches.delete(key);
    let at = 0;
    for (const [key, kind] of kinds) {
      const batch = this.batches.get(key) ?? makeBatch(kind);
      this.batches.set(key, batch);
      batch.fill(kind.parts, this.places, at);
      this.bounds.getBoundingSphere(batch.boundingSphere).applyMatrix4(batch.matrixWorld);  // a mirror is its own inverse
      for (const part of kind.parts) {
        place.multiplyMatrices(batch.matrixWorld, part.place).toArray(numbers, at * 16);
        numbers[at++ * 16 + 3] = part.look;
      }
    }
  }
  dispose(): void { this.places.dispose(); }
}

export class FarRooms {
  private readonly groups = new Map<Surroundings, Group>();
  private readonly groupOf = new Map<Surface, Group>();
  private readonly shapes = new Shapes();

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly materials: Materials) {}

  // It looks different, is elsewhere, or lit by another room.
  put(surface: Surface, room: Surroundings): void {
    const group = this.groups.get(room) ?? new Group();
    if (this.groupOf.get(surface) !== group) this.remove(surface);
    this.groups.set(room, group);
    this.groupOf.set(surface, group);
    group.surfaces.add(surface);
    group.isStale = true;
  }
  remove(surface: Surface): void {
    const group = this.groupOf.get(surface);
    if (!group) return;
    group.surfaces.delete(surface);
    group.isStale = true;
    this.groupOf.delete(surface);
  }
  forget(room: Room): void {
    this.groups.get(room)?.dispose();
    this.groups.delete(room);
  }

  isFar(room: Room): boolean { return !!this.groups.get(room)?.isFar; }
  get isLargeHome(): boolean { return this.groupOf.size > MANY; }

  // Readies the rooms of a large home for a picture of so many lines. False if some have to wait for the next step.
  gather(view: View, lines: number, deadline: number): boolean {
    const { mask } = view.camera.layers;
    let isDone = true, built = 0;
    for (const [room, group] of this.groups) {
      const pixel = this.isLargeHome && room instanceof Room ? view.metresAPixel(room.bounds, lines) : 0;
      group.isFar = pixel > FAR;
      if (!pixel) continue;
      // Only seldom another one, for who comes nearer step by step.
      const largest = group.isFar ? PATTERNED * FAR * 2 ** Math.floor(Math.log2(pixel / FAR)) : Infinity;
      const isDue = !group.isGatheredFor(view);
      if (!isDue && (!group.isFar || group.largest === largest)) continue;
      if (performance.now() < deadline) {
        this.build(group, room, mask, largest);
        built++;
      } else if (isDue) {
        isDone = false;
      } else {
        group.isFar &&= group.largest < Infinity;
      }
    }
    // After many of them there is no time left for a picture.
    return isDone && (built < 2 || performance.now() < deadline);
  }

  // What is drawn together for a camera, and what by itself, without the rooms that lie beside its picture.
  inPicture(view: View, picture: THREE.Frustum): { together: Group[]; alone: Surface[] } {
    return this.split(view, (group) => group.isFar, (group) => picture.intersectsBox(group.bounds));
  }
  // What falls into a room as light, from rooms that pass. In a far one nobody sees what drawing together loses.
  fromWithin(room: Room, view: View, isWanted: (bounds: THREE.Box3) => boolean): { together: Group[]; alone: Surface[] } {
    const isFar = this.isFar(room);
    return this.split(view, (group) => isFar && group.isFar, ({ bounds }) => isWanted(bounds));
  }
  // All there is, for shadows. Nobody sees colours in them, so there no room is too near.
  all(view: View): { together: Group[]; alone: Surface[] } { return this.split(view, () => true, () => true); }

  private split(view: View, isTogether: (group: Group) => boolean, isWanted: (group: Group) => boolean): { together: Group[]; alone: Surface[] } {
    const together: Group[] = [], alone: Surface[] = [];
    for (const group of this.groups.values()) {
      const isGathered = group.isGatheredFor(view);
      if (isGathered && !isWanted(group)) continue;
      if (isGathered && isTogether(group)) together.push(group);
      for (const surface of isGathered && isTogether(group) ? group.apart : group.surfaces) alone.push(surface);
    }
    return { together, alone };
  }

  private build(group: Group, room: Surroundings, layers: number, largest: number): void {
    const kinds = new Map<string, Kind>();
    Object.assign(group, { apart: [], layers, largest, isStale: false });
    group.bounds.makeEmpty();
    for (const surface of group.surfaces) {
      const { mesh, bounds, materials } = surface, { geometry } = mesh;
      if (!mesh.visible || !(mesh.layers.mask & layers)) continue;
      group.bounds.union(bounds);
      const size = bounds.min.distanceTo(bounds.max), colors = materials.map((number) => this.materials.colorsOf(number));
      if (!geometry.index || geometry.hasAttribute("color") || !mesh.receiveShadow ||
        colors.some((one) => !one || one.isPatterned && size > largest)) {
        group.apart.push(surface);
        continue;
      }
      const shape = largest < Infinity ? coarse(geometry, largest / PATTERNED) : geometry;
      const first = this.shapes.firstOf(shape), isMirrored = mesh.matrixWorld.determinant() < 0;
      for (const { start, count, materialIndex = 0 } of shape.groups.length ? shape.groups : [{ start: 0, count: geometry.index.count }]) {
        if (!colors[materialIndex]) continue;
        const { place: look, isLit, glows } = colors[materialIndex], casts = mesh.castShadow && !glows;
        const key = `${isLit} ${isMirrored} ${casts} ${glows}`, kind = kinds.get(key) ?? { isLit, isMirrored, casts, glows, parts: [] };
        kind.parts.push({ first: first + start, count, place: mesh.matrixWorld, look });
        kinds.set(key, kind);
      }
    }
    group.fill(kinds, (kind) => new Batch(this.shapes.all, this.materials.forMany(room, kind.isLit), kind));
    this.renderer.initTexture(group.places);
  }
}
