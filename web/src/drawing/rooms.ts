// Rooms as boxes that catch their own light: what surfaces in them reflect, and what comes from all sides.
import * as THREE from "three";
import { luminance } from "./adaptation.ts";
import type { Probe } from "./commands.ts";
import { type Lamp, RoomLamps } from "./room_lamps.ts";
import { OUTDOORS, type RoomBox } from "./shaders.ts";
import { type Thing, toDrawing } from "./things.ts";

// What lights a surface from all sides. Reflections were caught for some exposure. Until they are caught anew, they stay as
// bright in the picture.
export interface Surroundings { box: RoomBox; reflections: THREE.Texture | null; caughtFor: number }
export const outdoors: Surroundings = { box: OUTDOORS, reflections: null, caughtFor: 0 };

const ASSUMED_LIGHT = 0.3;  // even light, of rooms that haven't caught any yet
const DAYBREAK = 10;  // times as bright the sky becomes at least, in the picture
const USUAL_SHARE = { ofDaylight: 0.55, ofLamps: 1.4 };  // of the light in the middle of a room, in most of it; there, windows are seen, too
const OPENNESS = 0.85;  // mean, of a room: corners get less of the light from all sides
const ELSEWHERE = 0.7;  // how bright other places than the viewer's are in the picture at most
const UNKNOWN = -1;      // share of a room's light that eyes take, before it has caught any
const BOUNCES = 3;       // how often light is followed from surface to surface
const MARGIN = 0.15;     // metres around a room, of what still belongs to it
const CELL = 4;          // metres a side, of a plan in which rooms are found
// What stands in the middle of a room has corners exactly beside an eye there. Processors that draw know no light of such triangles.
const OFF_MIDDLE = new THREE.Vector3(0.00317, 0.00271, 0.00233);

export class Room implements Surroundings {
  readonly box = { lowest: new THREE.Vector3(), highest: new THREE.Vector3(), eye: new THREE.Vector3(), share: { value: 1 }, lamps: new RoomLamps() };
  readonly bounds = new THREE.Box3(this.box.lowest, this.box.highest);
  reflections: THREE.Texture | null = null;
  caughtFor = ASSUMED_LIGHT;
  brightness = 1;  // mean, of its reflections
  colors: THREE.Color | undefined;  // mean, of what is in it
  readonly light = new THREE.Color(1, 1, 1);  // of white surfaces
  isStale = true;
  isCaughtFromAfar = false;  // its reflections are too small for who comes nearer
  private target: THREE.WebGLRenderTarget | undefined;
  private next: THREE.WebGLRenderTarget | undefined;  // takes its place after all bounces
  private bounces = 0;
  private ofNight: Pick<Surroundings, "reflections" | "caughtFor"> | undefined;  // while it is day, until it catches that

  constructor(readonly thing: Thing) {}

  resize(told: Probe): void {
    const { lowest, highest, eye } = this.box;
    const before = eye.clone(), now = new THREE.Box3().setFromCenterAndSize(
      toDrawing(told.middle[0], told.middle[1], told.middle[2]).add(this.thing.position(eye)), new THREE.Vector3(...told.size));
    eye.add(OFF_MIDDLE);
    if (lowest.equals(now.min) && highest.equals(now.max) && eye.equals(before)) return;
    lowest.copy(now.min);
    highest.copy(now.max);
    this.lightChanged();
  }

  // What eyes get used to. `least` is there without any. A lamp behind a door colours the middle more than the walls.
  usualLight(least: number, ofSky: number, times: number): THREE.Color {
    const { ofDaylight, ofLamps } = USUAL_SHARE, share = times * (ofSky > this.brightness ? ofDaylight : ofLamps);
    const [usual, color] = [share, ofDaylight].map((part) =>
      new THREE.Color(...this.light.toArray().map((light) => Math.hypot(light * part, least * OPENNESS))));
    return color.multiplyScalar(luminance(usual) / luminance(color));
  }

  // Until it catches that of another hour. The sky has so much in the picture, and had so much before: at night that is little.
  // Hundreds of times as bright, the lamplight and blue of a night would fall into all rooms that catch theirs earlier. It is kept,
  // since a picture that is taken by day ends with the same night.
  assumeLight(ofSky: number, before: number): void {
    const { reflections, caughtFor, ofNight } = this, isDaybreak = ofSky > DAYBREAK * before;
    if (ofNight && before > DAYBREAK * ofSky) Object.assign(this, ofNight, { ofNight: undefined });
    else if (reflections && !isDaybreak) this.caughtFor = caughtFor * ofSky / before;
    else Object.assign(this, { reflections: null, caughtFor: Math.min(ASSUMED_LIGHT, ofSky), ofNight: reflections ? { reflections, caughtFor } : ofNight });
  }

  get isBeingCaught(): boolean { return !!this.next; }
  lightChanged(): void {
    this.isStale = true;
    this.next?.dispose();
    this.next = undefined;
    this.bounces = 0;
  }

  distanceTo(point: THREE.Vector3): number { return this.bounds.distanceToPoint(point); }

  // Follows the light from surface to surface once more. True when that was enough: until then people see the light of
  // before. `onBounce` lets surfaces reflect what was caught.
  catch(reflector: THREE.PMREMGenerator, scene: THREE.Scene, exposure: number, onBounce: () => void): boolean {
    const { reflections, caughtFor, next } = this;
    // The next picture begins in the dark, without earlier light.
    Object.assign(this, next ? { reflections: next.texture, caughtFor: exposure } : { reflections: null, caughtFor: 0 });
    onBounce();
    this.next = reflector.fromScene(scene, 0, 0.05, 60, { size: 256, position: this.box.eye });
    next?.dispose();
    Object.assign(this, { reflections, caughtFor });
    const isDone = ++this.bounces === BOUNCES;
    if (isDone) {
      this.target?.dispose();
      this.target = this.next;
      Object.assign(this, { reflections: this.next.texture, caughtFor: exposure, isStale: false, next: undefined, bounces: 0, ofNight: undefined });
    }
    onBounce();
    return isDone;
  }

  dispose(): void {
    this.next?.dispose();
    this.target?.dispose();
  }
}

const cellOf = (x: number, z: number) => x * 1e5 + z;

export class Rooms {
  private readonly rooms = new Map<number, Room>();
  private plan: Map<number, Room[]> | undefined;  // those that reach into each cell; made when somebody asks

  get(number: number): Room | undefined { return this.rooms.get(number); }
  set(thing: Thing, told: Probe): void {
    const room = this.rooms.get(told.number) ?? new Room(thing);
    room.resize(told);
    this.rooms.set(told.number, room);
    this.plan = undefined;
  }
  remove(number: number): Room | undefined {
    const room = this.rooms.get(number);
    this.rooms.delete(number);
    this.plan = undefined;
    room?.dispose();
    return room;
  }

  // All that may reach into a place, some more than once.
  private *near(place: THREE.Box3): Iterable<Room> {
    if (!this.plan) {
      this.plan = new Map();
      for (const room of this.rooms.values()) {
        for (const cell of this.cellsOf(room.bounds)) this.plan.set(cell, [...this.plan.get(cell) ?? [], room]);
      }
    }
    const size = place.getSize(new THREE.Vector3());
    if (size.x * size.z > this.rooms.size * CELL ** 2) yield* this.rooms.values();
    else for (const cell of this.cellsOf(place)) yield* this.plan.get(cell) ?? [];
  }
  private *cellsOf({ min, max }: THREE.Box3): Iterable<number> {
    for (let x = Math.floor((min.x - MARGIN) / CELL); x <= (max.x + MARGIN) / CELL; x++) {
      for (let z = Math.floor((min.z - MARGIN) / CELL); z <= (max.z + MARGIN) / CELL; z++) yield cellOf(x, z);
    }
  }

  // The smallest room that a point lies in, or almost.
  at(point: THREE.Vector3): Room | undefined { return this.around(point)[0]; }

  // All of them, the smallest first.
  around(point: THREE.Vector3): Room[] {
    const found: Room[] = [];
    for (const room of this.near(new THREE.Box3(point, point))) {
      if (room.thing.shown && !found.includes(room) && room.distanceTo(point) < MARGIN) found.push(room);
    }
    const size = ({ box }: Room) => box.highest.x - box.lowest.x + box.highest.z - box.lowest.z;
    return found.length < 2 ? found : found.sort((a, b) => a.distanceTo(point) - b.distanceTo(point) || size(a) - size(b));
  }

  // Tells all what eyes are used to, which see `gain` times as much as the film: one of them, or none of them from outside. A terrace in
  // the sun keeps its colours and shadows, seen through its door.
  lookFrom(near: Room | undefined, gain: number, brightnessOutside: number): void {
    const shareOf = (brightness: number) => near ? Math.min(ELSEWHERE / (gain * brightness), 1) : 1;
    for (const room of this.rooms.values()) {
      room.box.share.value = !near || room === near ? 1 : room.reflections ? shareOf(room.brightness * room.caughtFor) : UNKNOWN;
    }
    OUTDOORS.share.value = shareOf(brightnessOutside);
  }

  lightWith(lamps: Lamp[]): void {
    for (const { lamps } of [OUTDOORS, ...this.all().map(({ box }) => box)]) lamps.clear();
    for (const lamp of lamps) {
      const { lamps, lowest, highest } = this.at(lamp.position)?.box ?? OUTDOORS;
      lamps.add(lamp, highest.clone().sub(lowest));
    }
  }

  staleAround(changed: THREE.Box3): void {
    for (const room of this.near(changed)) {
      if (!room.bounds.intersectsBox(changed)) continue;
      room.colors = undefined;
      if (!room.isStale || room.isBeingCaught) room.lightChanged();
    }
  }
  all(): Room[] { return [...this.rooms.values()]; }
  allStale(): void { for (const room of this.rooms.values()) room.lightChanged(); }

  nextStale(focus: THREE.Vector3, isFar: (room: Room) => boolean): Room | undefined {
    return this.nearest(focus).find((room) => room.isStale || room.isCaughtFromAfar && !isFar(room));
  }

  get areThere(): boolean { return this.rooms.size > 0; }
  get floor(): number { return Math.min(...this.all().map(({ box }) => box.lowest.y)); }
  private shown(): Room[] { return this.all().filter((room) => room.thing.shown); }
  private nearest(focus: THREE.Vector3): Room[] {
    return this.shown().sort((a, b) => a.distanceTo(focus) - b.distanceTo(focus));
  }
}
