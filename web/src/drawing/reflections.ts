// Lets rooms catch their light, one after the other: what falls on their surfaces from all sides, and what polished ones mirror.
import * as THREE from "three";
import { LightMeter, luminance } from "./adaptation.ts";
import { Film } from "./commands.ts";
import type { Culling } from "./culling.ts";
import type { Painter } from "./painter.ts";
import { areRoomsOpen, EVEN_LIGHT, planCatching, planColors } from "./picture.ts";
import type { Preparation } from "./preparation.ts";
import type { Room } from "./rooms.ts";
import type { SceneCopy } from "./scene_copy.ts";
import type { Shadows } from "./shadows.ts";
import { SmallReflector } from "./three_inside.ts";
import type { View } from "./view.ts";

const GREY = new THREE.Color(0.5, 0.5, 0.5);  // what is in rooms that are only seen from afar
const BLACK = 0.01;  // nothing sends back less
const FAR_REFLECTIONS = 16;  // pixels a side, in rooms that are seen from afar

export class Reflections {
  private readonly farReflector: SmallReflector;
  private readonly meter: LightMeter;

  constructor(
    renderer: THREE.WebGLRenderer, private readonly reflector: THREE.PMREMGenerator, size: number, private readonly copy: SceneCopy,
    private readonly culling: Culling, private readonly shadows: Shadows, private readonly painter: Painter,
    private readonly preparation: Preparation) {
    this.farReflector = new SmallReflector(renderer, FAR_REFLECTIONS, size);
    this.meter = new LightMeter(renderer);
  }

  // Nobody sees the room that they are in by the light of another hour.
  areReadyFor(view: View): boolean {
    const { rooms, film, exposure } = this.copy, room = rooms.at(view.eye);
    return film === Film.Plan || !room || room.caughtFor === exposure;
  }

  catchFor(view: View, deadline?: number): boolean { return this.catch(this.copy.rooms.at(view.eye)!, view, deadline); }

  // The next room whose light has changed, among those that a view shows by it.
  staleFor(view: View): Room | undefined {
    const { copy } = this, { rooms, film, farRooms } = copy;
    if (film === Film.Plan || areRoomsOpen(copy, rooms.at(view.eye))) return undefined;
    return rooms.nextStale(copy.focusFrom(view.eye), (room) => farRooms.isFar(room));
  }

  // Does a step of it, which may take longer than until the deadline but isn't followed by another one then. True at the end.
  catch(room: Room, view: View, deadline = Infinity): boolean {
    const { copy, preparation } = this, isFar = copy.farRooms.isFar(room), reflector = isFar ? this.farReflector : this.reflector;
    this.painter.light(planCatching(copy, room));
    const isCaught = this.culling.fromWithin(room, view, (things) => {
      if (deadline < Infinity && !preparation.canBeCaught(things)) {
        preparation.prepareCatching(things);
        return false;
      }
      this.shadows.drawOf(things, new THREE.Layers());
      let isDone = false;
      do isDone = room.catch(reflector, copy.scene, copy.exposure, () => copy.materials.reflectionsChanged(room));
      while (!isDone && performance.now() < deadline);
      if (isDone && !isFar && !room.colors) this.catchColors(room);
      return isDone;
    });
    if (isCaught) this.measure(room, isFar);
    return isCaught;
  }

  // White surfaces tell how much light there is. Others take a part of it, which is known by what they look like in white light.
  private measure(room: Room, isFar: boolean): void {
    const seen = this.meter.measure(room.reflections!), { r, g, b } = room.colors ?? GREY;
    Object.assign(room, { brightness: luminance(seen), isCaughtFromAfar: isFar });
    room.light.setRGB(seen.r / r, seen.g / g, seen.b / b);
  }

  private catchColors(room: Room): void {
    const { copy, copy: { scene } } = this, plan = planColors(copy, room);
    this.painter.light(plan);
    scene.background = plan.evenLight;  // also where it is open
    const caught = this.farReflector.fromScene(scene, 0, 0.05, 60, { position: room.box.eye });
    scene.background = null;
    const [red, green, blue] = this.meter.measure(caught.texture).toArray().map((light) => Math.max(light / EVEN_LIGHT, BLACK));
    room.colors = new THREE.Color(red, green, blue);
    caught.dispose();
  }
}
