// From afar a room's things are dots of colour. In large homes the opaque ones of each such room are therefore drawn
// together, in one go: each keeps its place, of its shape what can be seen, and of its look the mean colours.
import * as THREE from "three";
import { Batch, type Part, Role, SharedShapes } from "./batch.ts";
import { coarse } from "./coarse_shapes.ts";
import { ShadowCasting } from "./commands.ts";
import { isGlass, type Materials } from "./materials.ts";
import { Room, type Surroundings } from "./rooms.ts";
import type { Surface } from "./surface.ts";
import type { View } from "./view.ts";

const FAR = 0.04;  // metres that a pixel shows
const PATTERNED = 40;  // pixels, of what still shows the picture on it and isn't only its mean colour
const MANY = 1000;  // surfaces; fewer are drawn fast enough one by one
const PLOT = 12;  // metres a side, of what is drawn together outside
const REFITTING = 3;  // milliseconds in each picture of the screen, which soon gets the next
const GROUND = "ground";  // its plot, which is always near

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

  constructor(shapes: SharedShapes, material: THREE.Material) { this.batch = new Batch(shapes.all, material); }

  isGatheredFor({ mask }: THREE.Layers): boolean { return !this.isStale && this.layers === mask; }
}

const plotOf = ({ bounds, isGround }: Surface): string => {
  const { x, z } = bounds.getCenter(new THREE.Vector3());
  return isGround ? GROUND : `${Math.floor(x / PLOT)} ${Math.floor(z / PLOT)}`;
};

export class FarRooms {
  private readonly groups = new Map<Room | string, Group>();
  private readonly groupOf = new Map<Surface, Group>();
  private readonly unfit = new Map<Group, number>();  // and what would be the largest to lose the picture on it
  changes = 0;  // of rooms that have come near or gone far away
  private shapes: SharedShapes;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly materials: Materials) {
    this.shapes = new SharedShapes(renderer);
  }

  // The thing looks different, is elsewhere, or lit by another room.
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

  // What the GPU had is lost.
  gatherAllAgain(): void {
    this.shapes = new SharedShapes(this.renderer);
    for (const group of this.groups.values()) Object.assign(group, { isStale: true }).batch.geometry = this.shapes.all;
  }

  isFar(room: Room): boolean { return !!this.groups.get(room)?.isFar; }
  get isLargeHome(): boolean { return this.groupOf.size > MANY; }
  // Like all others to the GPU.
  get anyBatch(): Batch | undefined { return this.groups.values().next().value?.batch; }

  // Readies the rooms of a large home for a picture of so many lines. False if some have to wait for the next step.
  // One that is taken aside may show more than it needs: the screen goes on with the same.
  gather(view: View, lines: number, deadline: number, isAside = false): boolean {
    const { mask } = view.camera.layers;
    let isDone = true, built = 0;
    this.unfit.clear();
    for (const [place, group] of this.groups) {
      const pixel = this.isLargeHome && place !== GROUND ? view.metresAPixel(group.bounds, lines) : 0;
      if (group.isFar !== pixel > FAR) this.changes++;
      group.isFar = pixel > FAR;
      if (!pixel) continue;
      // Only seldom another one, for who comes nearer step by step.
      const largest = group.isFar ? PATTERNED * FAR * 2 ** Math.floor(Math.log2(pixel / FAR)) : Infinity;
      if (group.isGatheredFor(view.camera.layers) && !(group.isFar && group.largest === Infinity)) {
        if (group.isFar && (isAside ? group.largest > largest : group.largest !== largest)) this.unfit.set(group, largest);
      } else if (performance.now() < deadline) {
        this.build(group, mask, largest);
        built++;
      } else {
        isDone = false;
      }
    }
    // After many of them there is no time left for a picture.
    if (!isDone || built > 1 && performance.now() > deadline) return false;
    this.refit(isAside ? deadline : Math.min(deadline, performance.now() + REFITTING));
    return true;
  }
  // Rooms that have come nearer or gone farther away since they were gathered. Nobody waits for these.
  get areUnfit(): boolean { return this.unfit.size > 0; }
  refit(deadline: number): void {
    for (const [group, largest] of this.unfit) {
      if (performance.now() > deadline) break;
      this.build(group, group.layers, largest);
      this.unfit.delete(group);
    }
  }

  // What is drawn together for a camera, and what by itself, without the rooms that lie beside its picture.
  inPicture(layers: THREE.Layers, picture: THREE.Frustum): { together: Group[]; alone: Surface[] } {
    return this.split(layers, (group) => group.isFar, (group) => picture.intersectsBox(group.bounds));
  }
  // What falls into a room as light, from rooms that pass. In a far one nobody sees what drawing together loses.
  fromWithin(room: Room, layers: THREE.Layers, isWanted: (bounds: THREE.Box3) => boolean): { together: Group[]; alone: Surface[] } {
    const isFar = this.isFar(room);
    return this.split(layers, (group) => isFar && group.isFar, ({ bounds }) => isWanted(bounds));
  }
  // Those things that are drawn by themselves in the latest picture.
  near(layers: THREE.Layers): Surface[] { return this.split(layers, (group) => group.isFar, (group) => !group.isFar).alone; }
  // All there is, for shadows. Nobody sees colours in them, so there no room is too near.
  all(layers: THREE.Layers): { together: Group[]; alone: Surface[] } { return this.split(layers, () => true, () => true); }

  private split(layers: THREE.Layers, isTogether: (group: Group) => boolean, isWanted: (group: Group) => boolean): { together: Group[]; alone: Surface[] } {
    const together: Group[] = [], alone: Surface[] = [];
    for (const group of this.groups.values()) {
      if (!isWanted(group)) continue;
      const areTogether = group.isGatheredFor(layers) && isTogether(group);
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
      const { mesh, bounds, materials, casts } = surface, { geometry } = mesh;
      group.bounds.union(bounds);
      if (!mesh.visible || !(mesh.layers.mask & layers)) continue;
      const size = bounds.min.distanceTo(bounds.max), looks = [mesh.material].flat();
      const colors = looks.map((_, i) => this.materials.colorsOf(materials[i])), panes = looks.filter((look, i) => !colors[i] && isGlass(look));
      if (!geometry.index || geometry.hasAttribute("color") || panes.length === looks.length ||
        colors.some((one, i) => one ? one.isPatterned && size > largest : !isGlass(looks[i]))) {
        group.apart.push(surface);
        continue;
      }
      if (panes.length) group.apart.push(surface.onlyGlass());
      const shape = largest < Infinity ? coarse(geometry, largest / PATTERNED) : geometry;
      const first = this.shapes.firstOf(shape, mesh.matrixWorld.determinant() < 0);
      const usual = mesh.castShadow && casts !== ShadowCasting.OfSunOnly ? Role.Casts : Role.Still;
      for (const { start, count, materialIndex = 0 } of shape.groups.length ? shape.groups : [{ start: 0, count: geometry.index.count }]) {
        if (!colors[materialIndex]) continue;
        const { place: look, glows } = colors[materialIndex], role = glows ? Role.Glows : usual;
        parts.push({ first: first + start, count, place: mesh.matrixWorld, look, role });
      }
    }
    group.batch.fill(this.renderer, parts, group.bounds);
  }
}
