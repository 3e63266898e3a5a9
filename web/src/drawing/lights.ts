// The lights of the scene. A picture can only have a few with shadows, so the ones that matter where the camera looks
// are chosen; all other lamps light their rooms without (room_lamps.ts).
import * as THREE from "three";
import { toColor } from "./colors.ts";
import { type Light as Told, LightKind } from "./commands.ts";
import { evening } from "./eye.ts";
import { type Jitter, NO_JITTER } from "./jitter.ts";
import type { Lamp as RoomLamp } from "./room_lamps.ts";
import type { Room } from "./rooms.ts";
import type { Sky } from "./sky.ts";
import type { Thing } from "./things.ts";

type Lamp = THREE.SpotLight | THREE.PointLight;

class Source {
  light: THREE.DirectionalLight | Lamp | undefined;
  constructor(readonly thing: Thing, public told: Told) {}
}

const FAINTEST = 0.12;   // what a lamp gives at one metre, times the exposure; less drowns in daylight
const OWN_ROOM = 100;    // how much more a light matters in its own room
const WALL = 0.3;        // metres from the middle of a wall into the room
const FRAME = 0.08;      // from the middle of a window to before its bars, which cast no shadows of its light
const SUN_DISC = 0.011;  // its radius as seen from here, in radians, a little larger than life
const HAZY_SUN = 0.045;  // for who looks into a home from outside, where walls cast long shadows over everything

// Pixels a side of the sun's shadow map: as many as large homes need for edges without steps.
const SMALLEST_STEP = 0.015, LARGEST_MAP = 4096;  // metres; pixels
export const sunMap = (least: number, metres: number): number =>
  Math.min(Math.max(least, 2 ** Math.ceil(Math.log2(metres / SMALLEST_STEP))), LARGEST_MAP);

const PENUMBRA = 0.4, ALL_AROUND = { edge: -3, inside: -2 };  // of lamps
const coneOf = ({ angle }: Told): number => Math.min(angle * Math.PI / 360, Math.PI / 2 - 0.01);

export interface ShadowLimits { sunMap: number; lampMap: number; most: number; windows: boolean }

export class Lights {
  exposure = 1;
  private readonly sources = new Map<number, Source>();
  private chosen: Source[] = [];
  private lit: Source[] = [];  // all that matter, whether or not they have shadows
  private readonly bounds = new THREE.Box3();
  private sunDisc = SUN_DISC;

  constructor(private readonly scene: THREE.Scene, private readonly sky: Sky, private shadows: ShadowLimits) {}

  set(thing: Thing, told: Told): void {
    const source = this.sources.get(told.number) ?? new Source(thing, told);
    if (source.told.kind !== told.kind) this.drop(source);
    source.told = { ...told, color: told.color.slice(), size: told.size.slice() };
    this.sources.set(told.number, source);
  }
  remove(number: number): void {
    const source = this.sources.get(number);
    if (source) this.drop(source);
    this.sources.delete(number);
  }
  // How much it looks like one, from 0 to 1.
  get evening(): number {
    const { sun } = this;
    return sun && sun.told.intensity * this.exposure > 1 ? evening(-sun.thing.axis(2).y) : 0;
  }
  get sunlight(): number { return this.sun?.told.intensity ?? 0; }
  private get sun(): Source | undefined { return [...this.sources.values()].find(({ thing, told }) => told.kind === LightKind.Sun && thing.shown); }
  has(number: number): boolean { return this.sources.has(number); }

  useShadows(shadows: ShadowLimits): void {
    this.shadows = shadows;
    for (const source of this.sources.values()) this.drop(source);
  }

  // Lights what is near `focus`, and a room rather than what lies behind its walls; `bounds` encloses everything that
  // can cast a shadow.
  choose(focus: THREE.Vector3, room: Room | undefined, bounds: THREE.Box3): void {
    this.bounds.copy(bounds);
    this.sunDisc = room ? SUN_DISC : HAZY_SUN;
    const weigh = (source: Source) => {
      const { kind } = source.told, place = source.thing.position();
      if (kind === LightKind.Sun) return Infinity;
      const weight = this.strengthOf(source) / (0.5 + place.distanceToSquared(focus));
      if (kind === LightKind.Window) place.addScaledVector(source.thing.axis(2), WALL);
      return room?.distanceTo(place) === 0 ? weight * OWN_ROOM : weight;
    };
    const isSeen = (source: Source) => {
      if (source.told.kind === LightKind.Window && (!this.shadows.windows || !this.sky.reflections)) return false;
      return this.strengthOf(source) * this.exposure > FAINTEST;  // the moon's drowns in lamplight
    };
    this.lit = [...this.sources.values()].filter((source) => source.thing.shown && isSeen(source))
      .map((source) => ({ source, weight: weigh(source) })).sort((a, b) => b.weight - a.weight).map(({ source }) => source);
    const chosen = this.lit.slice(0, this.shadows.most);
    for (const source of this.chosen) if (!chosen.includes(source)) this.drop(source);
    this.chosen = chosen;
    for (const source of chosen) this.prepare(source);
  }

  get lamps(): RoomLamp[] {
    return this.lit.filter(({ told }) => told.kind === LightKind.Point || told.kind === LightKind.Spot).map((source) => {
      const { thing, told } = source, angle = coneOf(told), isSpot = told.kind === LightKind.Spot;
      return {
        position: thing.position(), range: told.range, light: toColor(told.color).multiplyScalar(told.intensity), way: thing.axis(2),
        cone: isSpot ? { edge: Math.cos(angle), inside: Math.cos(angle * (1 - PENUMBRA)) } : ALL_AROUND,
        hasShadows: this.chosen.includes(source),
      };
    });
  }

  show(shown: boolean, brightestSun = Infinity): void {
    for (const { light, told } of this.chosen) {
      if (light) light.visible = shown;
      if (light instanceof THREE.DirectionalLight) light.intensity = Math.min(told.intensity, brightestSun);
    }
  }

  // Puts each light into one point of its surface.
  place(jitter: Jitter): void {
    const { u, v, w } = jitter;
    for (const { thing, told, light } of this.chosen) {
      if (!light) continue;
      const forward = thing.axis(2), right = thing.axis(0), up = thing.axis(1);
      if (light instanceof THREE.DirectionalLight) {
        this.bounds.getCenter(light.target.position);
        const reach = this.bounds.getSize(new THREE.Vector3()).length() / 2 + 1;
        light.shadow.mapSize.setScalar(sunMap(this.shadows.sunMap, 2 * reach));
        const angle = 2 * Math.PI * u, radius = jitter === NO_JITTER ? 0 : this.sunDisc * Math.sqrt(v) * reach;
        light.position.copy(light.target.position).addScaledVector(forward, -reach)
          .addScaledVector(right, Math.cos(angle) * radius).addScaledVector(up, Math.sin(angle) * radius);
        this.fit(light);
      } else {
        const [width, height] = told.kind === LightKind.Window ? told.size : [0.05, 0.05];
        thing.position(light.position).addScaledVector(right, (u - 0.5) * width * 0.94).addScaledVector(up, (v - 0.5) * height * 0.94);
        if (light instanceof THREE.SpotLight) light.target.position.copy(light.position).add(forward);
        else light.position.addScaledVector(forward, (w - 0.5) * 0.05);
      }
      light.updateMatrixWorld();
      if (!(light instanceof THREE.PointLight)) light.target.updateMatrixWorld();
    }
  }

  // In thousands of candela. At night the lamps outshine the windows.
  private strengthOf({ thing, told }: Source): number {
    if (told.kind !== LightKind.Window) return told.intensity;
    const { r, g, b } = this.sky.seenFrom(thing.axis(2).negate());
    return told.intensity * Math.max(r, g, b) * told.size[0] * told.size[1];
  }

  private prepare(source: Source): void {
    const { thing, told } = source;
    if (!source.light) {
      source.light = told.kind === LightKind.Sun ? new THREE.DirectionalLight()
        : told.kind === LightKind.Point ? new THREE.PointLight() : new THREE.SpotLight();
      source.light.layers.enableAll();
      this.scene.add(source.light);
      this.prepareShadow(source.light, told.kind);
    }
    const { light } = source;
    toColor(told.color, light.color);
    light.intensity = told.intensity;
    light.castShadow = !!told.castsShadows;
    if (light instanceof THREE.DirectionalLight) return;
    light.decay = 2;
    light.distance = told.kind === LightKind.Window ? 0 : told.range;
    if (!(light instanceof THREE.SpotLight)) return;
    if (told.kind === LightKind.Window) {
      const seen = this.sky.seenFrom(thing.axis(2).negate());
      const brightest = Math.max(seen.r, seen.g, seen.b, 1e-6);
      light.color.multiply(seen.multiplyScalar(1 / brightest));
      light.intensity *= brightest * told.size[0] * told.size[1];
      light.angle = 1.36;
      light.penumbra = 1;
    } else {
      light.angle = coneOf(told);
      light.penumbra = PENUMBRA;
    }
  }

  // A bias is a share of the depth, most of which lies close to a lamp: a little hides what stands near the floor.
  private prepareShadow({ shadow }: THREE.DirectionalLight | Lamp, kind: LightKind): void {
    const [bias, normalBias, radius] = {
      [LightKind.Sun]: [-0.0002, 0.012, 2.5],
      [LightKind.Window]: [-0.0003, 0.03, 9],
      [LightKind.Spot]: [-0.00006, 0.02, 4],
      [LightKind.Point]: [-0.00006, 0.01, 4],
    }[kind];
    Object.assign(shadow, { bias, normalBias, radius });
    if (kind === LightKind.Sun) return;
    shadow.mapSize.setScalar(kind === LightKind.Point ? this.shadows.lampMap / 2 : this.shadows.lampMap);
    Object.assign(shadow.camera, { near: kind === LightKind.Window ? FRAME : 0.03, far: 14 });
  }

  // The sun's shadow map holds what can cast shadows, and no more.
  private fit(light: THREE.DirectionalLight): void {
    const view = new THREE.Matrix4().lookAt(light.position, light.target.position, light.up).setPosition(light.position).invert();
    const box = this.bounds.clone().applyMatrix4(view);
    Object.assign(light.shadow.camera, {
      left: box.min.x, right: box.max.x, top: box.max.y, bottom: box.min.y, near: -box.max.z - 1, far: -box.min.z + 1,
    });
    light.shadow.camera.updateProjectionMatrix();
  }

  private drop(source: Source): void {
    if (!source.light) return;
    source.light.removeFromParent();
    source.light.dispose();
    source.light = undefined;
  }
}
