// Rooms as boxes that catch their own light: what surfaces in them reflect, and the light that walls send back.
import * as THREE from "three";
import { LightProbeGridWebGL } from "three/addons/lighting/LightProbeGridWebGL.js";
import type { Probe } from "./commands.ts";
import { ASSUMED_LIGHT, type Surroundings } from "./materials.ts";
import { OUTDOORS } from "./shaders.ts";
import { type Thing, toDrawing } from "./things.ts";

const BOUNCES = 3;       // how often light is followed from surface to surface
const MOST_GRIDS = 3;    // each takes one of a material's textures
const POINTS_A_STEP = 6;
const MARGIN = 0.15;     // metres around a room, of what still belongs to it

export class Room implements Surroundings {
  readonly box = { lowest: new THREE.Vector3(), highest: new THREE.Vector3(), eye: new THREE.Vector3(), isElsewhere: { value: 0 } };
  readonly bounds = new THREE.Box3(this.box.lowest, this.box.highest);
  reflections: THREE.Texture | null = null;
  caughtFor = ASSUMED_LIGHT;
  wallsCaughtFor = ASSUMED_LIGHT;
  brightness = 1;  // mean, of its reflections
  isStale = true;
  isCaughtFromAfar = false;  // its reflections are too small for who comes nearer
  areWallsStale = true;
  private target: THREE.WebGLRenderTarget | undefined;
  private next: THREE.WebGLRenderTarget | undefined;  // takes its place after all bounces
  private bounces = 0;
  private grid: LightProbeGridWebGL | undefined;    // in use
  private coming: LightProbeGridWebGL | undefined;  // takes its place when all its points are caught
  private caught = 0;                               // points of the coming one, over all passes

  constructor(readonly thing: Thing) {}

  resize(told: Probe): void {
    const { lowest, highest, eye } = this.box;
    const before = eye.clone(), now = new THREE.Box3().setFromCenterAndSize(
      toDrawing(told.middle[0], told.middle[1], told.middle[2]).add(this.thing.position(eye)), new THREE.Vector3(...told.size));
    if (lowest.equals(now.min) && highest.equals(now.max) && eye.equals(before)) return;
    lowest.copy(now.min);
    highest.copy(now.max);
    this.dropGrid();
    this.lightChanged();
  }

  // In the picture, before eyes get used to it. `least` is there without any light.
  seenBrightness(least: number): number { return Math.hypot(this.brightness * this.caughtFor, least); }

  lightChanged(): void {
    this.isStale = this.areWallsStale = true;
    this.next?.dispose();
    this.next = undefined;
    this.bounces = 0;
  }

  distanceTo(point: THREE.Vector3): number { return this.bounds.distanceToPoint(point); }

  // Follows the light from surface to surface once more. True when that was enough: until then people see the light of
  // before. `onBounce` lets surfaces reflect what was caught.
  catch(reflector: THREE.PMREMGenerator, scene: THREE.Scene, exposure: number, onBounce: () => void): boolean {
    const { reflections, caughtFor, wallsCaughtFor, next } = this;
    // Lit by its walls already, a room shows all bounces at once. Else it begins in the dark, without earlier light.
    const isLit = !!this.grid && !this.areWallsStale;
    if (next) Object.assign(this, { reflections: next.texture, caughtFor: exposure });
    else if (!isLit) this.caughtFor = 0;
    if (!isLit) this.wallsCaughtFor = 0;
    onBounce();
    this.next = reflector.fromScene(scene, 0, 0.05, 60, { size: 256, position: this.box.eye });
    next?.dispose();
    Object.assign(this, { reflections, caughtFor, wallsCaughtFor });
    const isDone = isLit || ++this.bounces === BOUNCES;
    if (isDone) {
      this.target?.dispose();
      this.target = this.next;
      Object.assign(this, { reflections: this.next.texture, caughtFor: exposure, isStale: false, next: undefined, bounces: 0 });
    }
    onBounce();
    return isDone;
  }

  // Catches the light of the walls at the next few points: first what falls on them directly, then twice what they
  // send back.
  catchWalls(renderer: THREE.WebGLRenderer, scene: THREE.Scene, distance: number, exposure: number, onBounce: () => void): void {
    const { wallsCaughtFor } = this;
    this.wallsCaughtFor = exposure;
    onBounce();
    this.coming ??= this.makeGrid(scene, distance);
    const { x, y, z } = this.coming.resolution, points = x * y * z;
    const pass = Math.floor(this.caught / points), start = this.caught % points;
    const count = Math.min(POINTS_A_STEP, points - start);
    this.coming.bake(renderer, scene, { cubemapSize: 8, near: 0.03, far: 30, pass, start, count });
    this.caught += count;
    if (this.caught < BOUNCES * points) {
      this.wallsCaughtFor = wallsCaughtFor;
      onBounce();
      return;
    }
    this.drop(this.grid);
    this.grid = this.coming;
    this.grid.visible = true;
    this.coming = undefined;
    this.areWallsStale = false;
    this.isStale = true;  // its reflections don't show the walls in their new light yet
  }

  dropGrid(): void {
    this.drop(this.grid);
    this.drop(this.coming);
    this.grid = this.coming = undefined;
    this.areWallsStale = true;
  }
  private drop(grid: LightProbeGridWebGL | undefined): void {
    grid?.removeFromParent();
    grid?.dispose();
  }
  private makeGrid(scene: THREE.Scene, distance: number): LightProbeGridWebGL {
    const box = new THREE.Box3(this.box.lowest, this.box.highest);
    const size = box.getSize(new THREE.Vector3());
    const cells = size.clone().divideScalar(distance).round().max(new THREE.Vector3(2, 3, 2));
    const grid = new LightProbeGridWebGL(size.x, size.y, size.z, cells.x, cells.y, cells.z);
    grid.layers.enableAll();
    grid.visible = false;
    box.getCenter(grid.position);
    scene.add(grid);
    this.caught = 0;
    return grid;
  }

  dispose(): void {
    this.dropGrid();
    this.next?.dispose();
    this.target?.dispose();
  }
}

export class Rooms {
  private readonly rooms = new Map<number, Room>();

  get(number: number): Room | undefined { return this.rooms.get(number); }
  set(thing: Thing, told: Probe): void {
    const room = this.rooms.get(told.number) ?? new Room(thing);
    room.resize(told);
    this.rooms.set(told.number, room);
  }
  remove(number: number): Room | undefined {
    const room = this.rooms.get(number);
    this.rooms.delete(number);
    room?.dispose();
    return room;
  }

  // The smallest room that a point lies in, or almost.
  at(point: THREE.Vector3): Room | undefined { return this.around(point)[0]; }

  // All of them, the smallest first.
  around(point: THREE.Vector3): Room[] {
    const found: Room[] = [];
    for (const room of this.rooms.values()) if (room.thing.shown && room.distanceTo(point) < MARGIN) found.push(room);
    const size = ({ box }: Room) => box.highest.x - box.lowest.x + box.highest.z - box.lowest.z;
    return found.length < 2 ? found : found.sort((a, b) => a.distanceTo(point) - b.distanceTo(point) || size(a) - size(b));
  }

  // Tells all what eyes are used to: one of them, or none of them from outside.
  lookFrom(near: Room | undefined): void {
    for (const room of this.rooms.values()) room.box.isElsewhere.value = Number(!!near && room !== near);
    OUTDOORS.isElsewhere.value = Number(!!near);
  }

  staleAround(changed: THREE.Box3): void {
    for (const room of this.rooms.values()) {
      if (!(room.isStale && room.areWallsStale) && room.bounds.intersectsBox(changed)) room.lightChanged();
    }
  }
  dropGrids(): void { for (const room of this.rooms.values()) room.dropGrid(); }
  allStale(): void { for (const room of this.rooms.values()) room.lightChanged(); }

  nextStale(focus: THREE.Vector3, isFar: (room: Room) => boolean): Room | undefined {
    return this.nearest(focus).find((room) => room.isStale || room.isCaughtFromAfar && !isFar(room));
  }

  // The next room near the camera whose walls' light isn't caught yet; those further away do without.
  nextDark(focus: THREE.Vector3): Room | undefined {
    const nearest = this.nearest(focus);
    for (const room of nearest.slice(MOST_GRIDS)) room.dropGrid();
    return nearest.slice(0, MOST_GRIDS).find((room) => room.areWallsStale);
  }

  get areThere(): boolean { return this.rooms.size > 0; }
  private shown(): Room[] { return [...this.rooms.values()].filter((room) => room.thing.shown); }
  private nearest(focus: THREE.Vector3): Room[] {
    return this.shown().sort((a, b) => a.distanceTo(focus) - b.distanceTo(focus));
  }
}
