// From where homes are looked at, and when.
import { readFileSync } from "node:fs";
import { LAMP_ROOMS, LAMP_VIEWS } from "./lamp_rooms.ts";

type Spot = [x: number, y: number];  // as shares of the picture, from its upper left corner
export interface Look { from: [number, number, number]; azimuth: number; down: number; angle: number }
export interface View {
  name: string;
  look?: Look;  // none: from above, as 3D shows the home first
  isPanorama?: boolean;
  isUnderAllSkies?: boolean;  // or only under the built-in one
  spots: Record<string, Spot>;
}
export interface Moment { name: string; light: number; sky: string }
export interface Picture { name: string; sheet: string; moment: Moment; view: View }
export interface Home { folder: string; recipe: object; pictures: Picture[] }

const read = (file: string) => JSON.parse(readFileSync(new URL(`../../content/${file}`, import.meta.url), "utf8"));

const VIEWS: View[] = [
  {
    name: "Salón", isUnderAllSkies: true, look: { from: [0.9, 1.5, -3.9], azimuth: -50, down: 8, angle: 58 },
    spots: { wall: [0.62, 0.2], floor: [0.15, 0.85] },
  },
  { name: "Cocina", look: { from: [-1.1, 1.5, 0.8], azimuth: -40, down: 8, angle: 62 }, spots: { wall: [0.13, 0.25], floor: [0.8, 0.92] } },
  { name: "Baño", look: { from: [1.6, 1.5, 0.8], azimuth: -28, down: 8, angle: 62 }, spots: { wall: [0.3, 0.15], rug: [0.5, 0.92] } },
  { name: "Dormitorio", look: { from: [6.8, 1.5, -0.8], azimuth: -45, down: 10, angle: 65 }, spots: { wall: [0.35, 0.4], floor: [0.85, 0.85] } },
  {
    name: "Vestidor", isUnderAllSkies: true, look: { from: [5.8, 1.5, 2.3], azimuth: -70, down: 25, angle: 75 },  // which has no windows
    spots: { wall: [0.15, 0.3], wardrobe: [0.7, 0.4] },
  },
  { name: "Estudio", look: { from: [2.4, 1.5, -1.6], azimuth: 120, down: 8, angle: 62 }, spots: { wall: [0.62, 0.35], floor: [0.3, 0.83] } },
  {
    name: "Terraza", isUnderAllSkies: true, look: { from: [-6.9, 1.5, -4.2], azimuth: 30, down: 12, angle: 62 },
    spots: { wall: [0.52, 0.45], floor: [0.47, 0.8] },
  },
  { name: "3D", spots: { wall: [0.768, 0.41], floor: [0.44, 0.65], terrace: [0.275, 0.52], ground: [0.1, 0.8] } },
  {
    name: "Panorama", isPanorama: true, look: { from: [-1.6, 1.5, -2.9], azimuth: 0, down: 0, angle: 90 },
    spots: { wall: [0.76, 0.45], floor: [0.2, 0.85] },
  },
];

const HOURS = ["Amanecer", "Soleado", "Nublado", "Atardecer", "Noche"];  // by their numbers in projects
const BUILT_IN = "0HDR";
const SKIES: { id: string; name: string }[] = [{ id: BUILT_IN, name: "Cielo azul" }, ...read("catalogue/skies.json")];

// Each hour under the built-in sky, each other sky at noon, and those that belong to an hour then, too.
const MOMENTS: Moment[] = HOURS.flatMap((hour, light) => SKIES
  .filter(({ id, name }) => id === BUILT_IN || hour === "Soleado" || name === hour)
  .map(({ id, name }) => ({ name: `${hour}, ${name}`, light, sky: id })));

const under = (views: View[], { sky }: Moment) => views.filter((view) => sky === BUILT_IN || view.isUnderAllSkies);
const picture = (moment: Moment, view: View, sheet: string) => ({ name: `${view.name}, ${moment.name}`, sheet, moment, view });

const HOMES: Home[] = [
  {
    folder: "home", recipe: read("projects/demo_home.json"),
    pictures: MOMENTS.flatMap((moment) => under(VIEWS, moment).map((view) => picture(moment, view, moment.sky === BUILT_IN ? HOURS[moment.light] : "Cielos"))),
  },
  {
    folder: "lamps", recipe: LAMP_ROOMS,
    pictures: MOMENTS.filter(({ light }) => HOURS[light] === "Noche")
      .flatMap((moment) => under(LAMP_VIEWS, moment).map((view) => picture(moment, view, "Lámparas"))),
  },
];

// The pictures of these places at these moments; of all of them where no word names any.
export function homesWith(words: string[]): Home[] {
  const all = HOMES.flatMap(({ pictures }) => pictures);
  const kinds = [({ view }: Picture) => view.name, ({ moment }: Picture) => moment.name]
    .map((nameOf) => ({ nameOf, words: words.filter((word) => all.some((one) => nameOf(one).includes(word))) }));
  const unknown = words.filter((word) => !kinds.some((kind) => kind.words.includes(word)));
  if (unknown.length) throw new Error(`No picture has ${unknown.join(" or ")} in its name`);
  const isChosen = (one: Picture) => kinds.every((kind) => !kind.words.length || kind.words.some((word) => kind.nameOf(one).includes(word)));
  return HOMES.map((home) => ({ ...home, pictures: home.pictures.filter(isChosen) })).filter(({ pictures }) => pictures.length);
}
