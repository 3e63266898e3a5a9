// Owns the shadows. They stay from picture to picture: here alone is decided when they are drawn anew.
import * as THREE from "three";
import type { Batch } from "./batch.ts";
import type { Culling } from "./culling.ts";
import type { Jitter } from "./jitter.ts";
import { drawOnlyShadows, NOWHERE } from "./passes.ts";
import type { Picture } from "./picture.ts";
import { PlanLight } from "./plan_light.ts";
import type { Tier } from "./quality.ts";
import type { Room } from "./rooms.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { floorShade, groundShade, shadowOfParts, shadowOfThing } from "./shaders.ts";
import { SoftShadow } from "./soft_shadow.ts";
import type { View } from "./view.ts";

const AROUND = 4;   // metres around a room, in which floors are shaded for who is in it
const TALLEST = 1;  // metres above the floor, of what shades it
const WIDEST = 40;  // metres of floors, in which shadows as small as furniture's can be drawn at once

// What lights and shadows depend on.
interface Cause { changes: number; room: Room | undefined; isPlan: boolean; jitter: Jitter }

export class Shadows {
  private isStale = true;
  private litFor: Cause | undefined;
  private readonly planLight: PlanLight;
  private readonly onGround: SoftShadow;
  private readonly onFloor: SoftShadow;
  private softFor: { shell: number; things: number; far: number; room: Room | undefined } | undefined;
  private hadTurn = false;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy, private readonly culling: Culling, private tier: Tier) {
    Object.assign(renderer.shadowMap, { enabled: true, type: THREE.PCFShadowMap, autoUpdate: false });
    this.planLight = new PlanLight(tier.shadows.sunMap);
    this.onGround = new SoftShadow(renderer, 256, 0.8, Infinity, groundShade);
    this.onFloor = new SoftShadow(renderer, tier.floorShade, 0.12, 0.4, floorShade);
    copy.scene.add(this.planLight, this.planLight.target);
  }

  useFewer(tier: Tier): void {
    this.tier = tier;
    this.copy.lights.useShadows(tier.shadows);
    this.litFor = this.softFor = undefined;
  }

  // Chooses the lights that matter for a picture and puts them in place.
  light({ isPlan, room, eye, jitter, brightestSun }: Picture): void {
    const { copy, litFor } = this, { lights, casters, rooms } = copy, cause = { changes: copy.changes.shadows, room, isPlan, jitter };
    const isChanged = (...what: (keyof Cause)[]) => !litFor || what.some((one) => cause[one] !== litFor[one]);
    if (isChanged("changes", "room")) lights.choose(copy.focusFrom(eye), room, casters);
    if (isChanged("changes", "room", "isPlan")) rooms.lightWith(isPlan ? [] : lights.lamps);
    if (isChanged("changes", "room", "isPlan", "jitter")) {
      lights.place(jitter);
      this.planLight.place(casters, jitter);
      this.litFor = cause;
      this.isStale = true;
    }
    lights.show(!isPlan, brightestSun);
    this.planLight.visible = isPlan;
  }

  get areDue(): boolean { return this.isStale; }

  // By themselves: what a view doesn't show casts them too.
  draw(view: View): void {
    if (!this.isStale) return;
    this.drawOf(this.culling.casting(view), view.camera.layers);
    this.isStale = false;
  }
  // Those of some things. The others' are missing then, so they stay due.
  drawOf(things: THREE.Object3D[], layers: THREE.Layers): void {
    if (!this.isStale) return;
    const { renderer: { shadowMap }, copy: { scene, drawn } } = this;
    shadowMap.needsUpdate = true;
    drawn.only(things, () => drawOnlyShadows(this.renderer, scene, layers));
    shadowMap.needsUpdate = false;  // without lights it would stay
  }

  // The soft ones that things leave on what they stand on: the home on the ground, furniture on the floor of the room that
  // people are in and of those around it. False if they are what they were.
  soften(view: View): boolean {
    const { copy, culling, softFor } = this, { casters, changes, rooms, farRooms } = copy, room = rooms.at(view.eye);
    const cause = { shell: changes.shell, things: changes.shadows, far: farRooms.changes, room };
    if (softFor && Object.entries(cause).every(([name, value]) => softFor[name as keyof typeof cause] === value)) return false;
    this.softFor = cause;
    const isShellNew = cause.shell !== softFor?.shell, hasFloors = rooms.areThere && !this.tier.occlusion;
    if (isShellNew) this.onGround.draw(culling.onGround(view), casters);
    if (hasFloors) {
      const place = casters.clone().intersect((room?.bounds ?? casters).clone().expandByScalar(AROUND)), { x, z } = place.getSize(new THREE.Vector3());
      place.min.y = rooms.floor;
      place.max.y = place.min.y + TALLEST;
      this.onFloor.draw(Math.max(x, z) < WIDEST ? culling.onFloor(view, place) : [], place);
    }
    return isShellNew || hasFloors;
  }

  // Those of many things take a frame of their own, in turn with the picture while something is dragged. True if this is it.
  takeTurn(view: View, onPostponed: () => void): boolean {
    const { areDue } = this;
    this.hadTurn = areDue && !this.hadTurn;
    if (this.hadTurn) this.draw(view);
    else if (areDue) {
      this.isStale = false;
      requestAnimationFrame(() => { this.litFor = undefined; onPostponed(); });
    }
    return this.hadTurn;
  }

  // Has the shaders made that things and batches need for theirs.
  prepare(batch: Batch): void {
    for (const shadow of [shadowOfThing, shadowOfParts]) this.renderer.compile(new THREE.Mesh(batch.geometry, shadow), NOWHERE);
    this.onGround.prepare(new THREE.Mesh(batch.geometry), batch);
  }
}
