// Decides what a picture looks like: in which light things stand, and how bright that is on the screen. All pictures are planned
// here, those of the screen, those that are saved, and those that rooms catch their light with. Planning changes nothing: the
// painter goes by it.
import * as THREE from "three";
import type { Sight } from "./adaptation.ts";
import { Film } from "./commands.ts";
import { type Jitter, jitterOf, NO_JITTER } from "./jitter.ts";
import type { Tier } from "./quality.ts";
import type { Room } from "./rooms.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { USUAL } from "./shaders.ts";
import type { View } from "./view.ts";

const PLAN_LIGHT = 0.67;  // beside its lamp's
const PLAN_FLOORS = 0.12;  // how far they fade, so that furniture stands out
const PLAN_WALLS = { high: 1, others: 0.6 };  // the share of it that they take; without occlusion, what is upright is darker
const WALLS: [number, number] = [0.99, 0.04];  // the same in open rooms, and how much the two walls of a corner differ
const CORNERS = 0.2;  // how much less light reaches the corners of rooms
const OPEN_ROOMS = { least: 0.4, most: 1, ofSky: 4.2 };  // how bright white is in them, in the picture
const BRIGHTEST_SUN = { inside: 25, open: 2.5 };  // in the picture: what lies in it keeps its colours
export const EVEN_LIGHT = 1000;

export interface Picture {
  isPlan: boolean;              // it has a light and tones of its own
  room: Room | undefined;       // that it is seen from: its lights come first, and eyes are used to it
  eye: THREE.Vector3;
  keepsColors: boolean;         // as people know them from the catalogue; film is softer to bright light
  exposure: number;
  balance: THREE.Color;         // what eyes make of each channel
  brightestSun: number;
  evenLight: THREE.Color;       // from everywhere, in place of what rooms have caught
  slopes: [number, number];     // how much of it walls take, and how much more those that face along x
  corners: number;              // how much less light reaches them
  fadedFloors: number;
  leastLight: number;           // where none falls in
  tints: SceneCopy["tints"];    // of the light from each side
  reflections: number;          // how strong they are
  sheen: number;                // of windows on wood and cloth, where these don't shine by themselves
  behindWindows: number;        // how bright it usually is there
  sky: { isShown: boolean; ground?: THREE.Color };  // from outdoors it rises from the colour of the ground
  jitter: Jitter;               // of its lights
  number: number;               // among those that are averaged: each has its own grain
}

export function planPicture(copy: SceneCopy, view: View, { gain, balance }: Sight, { occlusion, softens, shadows }: Tier, number?: number): Picture {
  const { rooms, sky, leastLight, tints, reflections } = copy, eye = view.eye, room = rooms.at(eye), isPlan = copy.film === Film.Plan;
  const exposure = isPlan ? 1 : copy.exposure * gain, ground = room ? undefined : copy.groundColor;
  const common = {
    balance, isPlan, keepsColors: isPlan || areRoomsOpen(copy, room), room, eye, exposure, leastLight, tints, reflections, number: number ?? 0,
    jitter: number !== undefined && softens ? jitterOf(number) : NO_JITTER,
    brightestSun: (areRoomsOpen(copy, room) ? BRIGHTEST_SUN.open : BRIGHTEST_SUN.inside) / exposure,
    sheen: room && !shadows.windows ? Math.min(sky.brightness * copy.exposure, 1) : 0,
    behindWindows: USUAL * Math.min(sky.brightness, 1),
    sky: { isShown: !!view.told.showsSky, ground },
  };
  if (!isPlan) return { ...common, evenLight: lightFromAbove(copy, room), slopes: WALLS, corners: CORNERS, fadedFloors: 0 };
  const walls = occlusion ? PLAN_WALLS.high : PLAN_WALLS.others;
  return { ...common, evenLight: new THREE.Color().setScalar(PLAN_LIGHT), slopes: [walls, 0], corners: 0, fadedFloors: PLAN_FLOORS };
}

// The colours of what is in a room, as it is seen from its middle: in so much even light that no other matters.
export const planColors = (copy: SceneCopy, room: Room): Picture =>
  ({ ...planCatching(copy, room), evenLight: new THREE.Color().setScalar(EVEN_LIGHT), brightestSun: 0, sky: { isShown: false } });

// What lights a room, as it is seen from its middle: by nothing but light that is really there.
export const planCatching = ({ groundColor, tints, reflections }: SceneCopy, room: Room): Picture => ({
  isPlan: false, keepsColors: false, room, eye: room.box.eye, exposure: 1, balance: new THREE.Color(1, 1, 1), brightestSun: Infinity, evenLight: new THREE.Color(0, 0, 0),
  slopes: WALLS, corners: CORNERS, fadedFloors: 0, leastLight: 0, tints, reflections, sheen: 0, behindWindows: 0, sky: { isShown: true, ground: groundColor }, jitter: NO_JITTER, number: 0,
});

// Whoever looks into rooms from outside sees them without their ceilings.
export const areRoomsOpen = ({ rooms }: SceneCopy, room: Room | undefined): boolean => rooms.areThere && !room;

// They all stand in the same light then, whatever happens in them: it is there with the first picture, and white is white.
function lightFromAbove(copy: SceneCopy, room: Room | undefined): THREE.Color {
  const { sky, exposure } = copy, { least, most, ofSky } = OPEN_ROOMS;
  if (!areRoomsOpen(copy, room)) return new THREE.Color(0, 0, 0);
  return sky.tint.multiplyScalar(THREE.MathUtils.clamp(ofSky * sky.brightness * exposure, least, most) / exposure);
}
