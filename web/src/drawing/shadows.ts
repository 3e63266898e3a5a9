// Owns the shadows. They stay from picture to picture: here alone is decided which lights cast them, and when they are drawn anew.
import * as THREE from "three";
import type { Batch } from "./batch.ts";
import type { Culling } from "./culling.ts";
import { Footprint } from "./footprint.ts";
import type { Jitter } from "./jitter.ts";
import { drawOnlyShadows, NOWHERE } from "./passes.ts";
import type { Picture } from "./picture.ts";
import { PlanLight } from "./plan_light.ts";
import type { Tier } from "./quality.ts";
import type { Room } from "./rooms.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { shadowOfParts, shadowOfThing } from "./shaders.ts";
import type { View } from "./view.ts";

// What lights and shadows depend on.
interface Cause { changes: number; room: Room | undefined; isPlan: boolean; jitter: Jitter }

export class Shadows {
  private isStale = true;
  private litFor: Cause | undefined;
  private readonly planLight: PlanLight;
  private readonly footprint: Footprint;
  private shellDrawn = -1;  // how often the shell had changed
  private hadTurn = false;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy, private readonly culling: Culling, tier: Tier) {
    Object.assign(renderer.shadowMap, { enabled: true, type: THREE.PCFShadowMap, autoUpdate: false });
    this.planLight = new PlanLight(tier.shadows.sunMap);
    this.footprint = new Footprint(renderer);
    copy.scene.add(this.planLight, this.planLight.target);
  }

  useFewer({ shadows }: Tier): void {
    this.copy.lights.useShadows(shadows);
    this.litFor = undefined;
  }

  // Chooses the lights that matter for a picture and puts them in place.
  light({ isPlan, room, eye, jitter, brightestSun }: Picture): void {
    const { copy, litFor } = this, { lights, casters } = copy, cause = { changes: copy.changes.shadows, room, isPlan, jitter };
    const isChanged = (...what: (keyof Cause)[]) => !litFor || what.some((one) => cause[one] !== litFor[one]);
    if (isChanged("changes", "room")) lights.choose(copy.focusFrom(eye), room, casters);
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

  // The soft one of a home on the ground. False if it is what it was.
  shadeGround(view: View): boolean {
    const { shell } = this.copy.changes, isChanged = shell !== this.shellDrawn;
    this.shellDrawn = shell;
    if (isChanged) this.footprint.draw(this.culling.standing(view), this.copy.casters);
    return isChanged;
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
    this.footprint.prepare(new THREE.Mesh(batch.geometry), batch);
  }
}
