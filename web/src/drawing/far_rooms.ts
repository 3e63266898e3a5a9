// From afar a room's things are dots of colour. In large homes the opaque ones of each such room are therefore drawn
// together, in one go: each keeps its place, of its shape what can be seen, and of its look the mean colours.
import * as THREE from "three";
import { coarse } from "./coarse_shapes.ts";
import type { Materials, Surroundings } from "./materials.ts";
import { Room } from "./rooms.ts";
import type { Surface, View } from "./scene_copy.ts";

const FAR = 0.04;  // metres that a pixel shows
const PATTERNED = 40;  // pixels, of what still shows the picture on it and isn't only its mean colour
const MANY = 1000;  // surfaces; fewer are drawn fast enough one by one
const PLOT = 12;  // metres a side, of what is drawn together outside
const GROUND = "ground";  // its plot, which is always near
const ACROSS = 16;  // parts in a row of the texture with their places

enum Role { Casts, Still, Glows }  // as for shadows, which things that glow don't cast
interface Part { first: number; count: number; place: THREE.Matrix4; look: number; role: Role }

// All shapes that are drawn so, one after the other.
class Shapes {
  readonly all = new THREE.BufferGeometry();
  private readonly places = [new Map<THREE.BufferGeometry, number>(), new Map<THREE.BufferGeometry, number>()];  // as they are, and mirrored
  private readonly free = new Map<string, { corner: number; triangle: number }[]>();  // by their size
  private corners = 0;
  private triangles = 0;

  constructor() {
    this.resize(1 << 14, 1 << 15);
  }

  // Where a shape's triangles begin, or those of its mirror image.
  firstOf(shape: THREE.BufferGeometry, isMirrored: boolean): number {
    const places = this.places[Number(isMirrored)], known = places.get(shape);
    if (known !== undefined) return known;
    const { position, normal } = shape.attributes, index = shape.index!, size = `${position.count} ${index.count}`;
    const place = this.free.get(size)?.pop() ?? this.append(position.count, index.count), { corner, triangle } = place;
    const to = this.all.attributes, triangles = this.all.index!;
    to.position.array.set(position.array, corner * 3);
    to.normal.array.set(normal.array.map((value) => value * 127), corner * 3);
    for (const into of [to.position, to.normal] as THREE.BufferAttribute[]) {
      into.addUpdateRange(corner * 3, position.count * 3);
      into.needsUpdate = true;
    }
    const [second, third] = isMirrored ? [2, 1] : [1, 2];
    for (let i = 0; i < index.count; i += 3) {
      triangles.array[triangle + i] = index.array[i] + corner;
      triangles.array[triangle + i + second] = index.array[i + 1] + corner;
      triangles.array[triangle + i + third] = index.array[i + 2] + corner;
    }
    triangles.addUpdateRange(triangle, index.count);
    triangles.needsUpdate = true;
    places.set(shape, triangle);
    const forget = () => {
      shape.removeEventListener("dispose", forget);
      places.delete(shape);
      this.free.set(size, [...this.free.get(size) ?? [], place]);
    };
    shape.addEventListener("dispose", forget);
    return triangle;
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
    const grown = <T extends Float32Array | Int8Array | Uint32Array>(array: T, before?: THREE.BufferAttribute | THREE.InterleavedBufferAttribute | null) => {
      if (before) array.set(before.array);
      return array;
    };
    this.all.dispose();
    this.all.setAttribute("position", new THREE.BufferAttribute(grown(new Float32Array(corners * 3), position), 3));
    this.all.setAttribute("normal", new THREE.BufferAttribute(grown(new Int8Array(corners * 3), normal), 3, true));
    this.all.setIndex(new THREE.BufferAttribute(grown(new Uint32Array(triangles), index), 1));
  }
}

// Many parts in one go, in the terms of three.js's own batches.
export class Batch extends THREE.Mesh {
  readonly isBatchedMesh = true;
  readonly _colorsTexture = null;
  readonly boundingSphere = new THREE.Sphere();
  _matricesTexture = new THREE.DataTexture();  // a matrix for each part
  _multiDrawStarts = new Int32Array();
  _multiDrawCounts = new Int32Array();
  _multiDrawCount = 0;
  private casting = 0;
  private dark = 0;
  private shown = 0;

  constructor(shapes: THREE.BufferGeometry, material: THREE.Material) {
    super(shapes, material);
    this.matrixAutoUpdate = this.matrixWorldAutoUpdate = false;
    this.receiveShadow = this.castShadow = true;
    this.layers.enableAll();
  }

  fill(parts: Part[], bounds: THREE.Box3): void {
    parts.sort((one, other) => one.role - other.role);
    const from = (role: Role) => parts.filter((part) => part.role < role).length;
    [this.casting, this.dark] = [from(Role.Still), from(Role.Glows)];
    this._multiDrawStarts = Int32Array.from(parts, (part) => part.first * Uint32Array.BYTES_PER_ELEMENT);
    this._multiDrawCounts = Int32Array.from(parts, ({ count }) => count);
    this.showGlowing(true);
    bounds.getBoundingSphere(this.boundingSphere);
    const numbers = new Float32Array((Math.ceil(parts.length / ACROSS) || 1) * ACROSS * 16);
    parts.forEach(({ place, look }, at) => {
      place.toArray(numbers, at * 16);
      numbers[at * 16 + 3] = look;
    });
    this._matricesTexture.dispose();
    this._matricesTexture = new THREE.DataTexture(numbers, ACROSS * 4, numbers.length / ACROSS / 16, THREE.RGBAFormat, THREE.FloatType);
    this._matricesTexture.needsUpdate = true;
  }

  showGlowing(isShown: boolean): void { this._multiDrawCount = this.shown = isShown ? this._multiDrawStarts.length : this.dark; }
  override onBeforeShadow(): void { this._multiDrawCount = this.casting; }
  override onAfterShadow(): void { this._multiDrawCount = this.shown; }
  forget(): void { this._matricesTexture.dispose(); }
}

// What is drawn together: the things of a room, or those outside that stand close to one another.
class Group {
  readonly surfaces = new Set<Surface>();
  readonly batch: Batch;
  apart: Surface[] = [];  // those that can't be drawn together with others
  readonly bounds = new THREE.Box3();
  isStale = true;
  isFar = false;
  layers = 0;   // that its batch is for
  largest = 0;  // metres, of what has lost the picture on it

  constructor(shapes: Shapes, material: THREE.Material) { this.batch = new Batch(shapes.all, material); }

  isGatheredFor({ camera }: View): boolean { return !this.isStale && this.layers === camera.layers.mask; }
}

const plotOf = ({ bounds, isGround }: Surface): string => {
  const { x, z } = bounds.getCenter(new THREE.Vector3());
  return isGround ? GROUND : `${Math.floor(x / PLOT)} ${Math.floor(z / PLOT)}`;
};

export class FarRooms {
  private readonly groups = new Map<Room | string, Group>();
  private readonly groupOf = new Map<Surface, Group>();
  private readonly shapes = new Shapes();

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly materials: Materials) {}

  // It looks different, is elsewhere, or lit by another room.
  put(surface: Surface, room: Surroundings): void {
    const place = room instanceof Room ? room : plotOf(surface);
    const group = this.groups.get(place) ?? new Group(this.shapes, this.materials.forMany(room));
    if (this.groupOf.get(surface) !== group) this.remove(surface);
    this.groups.set(place, group);
    this.groupOf.set(surface, group);
    group.surfaces.add(surface);
    group.bounds.union(surface.bounds);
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
    this.groups.get(room)?.batch.forget();
    this.groups.delete(room);
  }

  isFar(room: Room): boolean { return !!this.groups.get(room)?.isFar; }
  get isLargeHome(): boolean { return this.groupOf.size > MANY; }

  // Readies the rooms of a large home for a picture of so many lines. False if some have to wait for the next step.
  gather(view: View, lines: number, deadline: number): boolean {
    const { mask } = view.camera.layers;
    let isDone = true, built = 0;
    for (const [place, group] of this.groups) {
      const pixel = this.isLargeHome && place !== GROUND ? view.metresAPixel(group.bounds, lines) : 0;
      group.isFar = pixel > FAR;
      if (!pixel) continue;
      // Only seldom another one, for who comes nearer step by step.
      const largest = group.isFar ? PATTERNED * FAR * 2 ** Math.floor(Math.log2(pixel / FAR)) : Infinity;
      const isDue = !group.isGatheredFor(view);
      if (!isDue && (!group.isFar || group.largest === largest)) continue;
      if (performance.now() < deadline) {
        this.build(group, mask, largest);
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
      if (!isWanted(group)) continue;
      const areTogether = group.isGatheredFor(view) && isTogether(group);
      if (areTogether) together.push(group);
      for (const surface of areTogether ? group.apart : group.surfaces) alone.push(surface);
    }
    return { together, alone };
  }

  private build(group: Group, layers: number, largest: number): void {
    const parts: Part[] = [];
    Object.assign(group, { apart: [], layers, largest, isStale: false });
    group.bounds.makeEmpty();
    for (const surface of group.surfaces) {
      const { mesh, bounds, materials } = surface, { geometry } = mesh;
      group.bounds.union(bounds);
      if (!mesh.visible || !(mesh.layers.mask & layers)) continue;
      const size = bounds.min.distanceTo(bounds.max), colors = materials.map((number) => this.materials.colorsOf(number));
      if (!geometry.index || geometry.hasAttribute("color") || !mesh.receiveShadow ||
        colors.some((one) => !one || one.isPatterned && size > largest)) {
        group.apart.push(surface);
        continue;
      }
      const shape = largest < Infinity ? coarse(geometry, largest / PATTERNED) : geometry;
      const first = this.shapes.firstOf(shape, mesh.matrixWorld.determinant() < 0);
      for (const { start, count, materialIndex = 0 } of shape.groups.length ? shape.groups : [{ start: 0, count: geometry.index.count }]) {
        if (!colors[materialIndex]) continue;
        const { place: look, glows } = colors[materialIndex], role = glows ? Role.Glows : mesh.castShadow ? Role.Casts : Role.Still;
        parts.push({ first: first + start, count, place: mesh.matrixWorld, look, role });
      }
    }
    group.batch.fill(parts, group.bounds);
    this.renderer.initTexture(group.batch._matricesTexture);
  }
}
