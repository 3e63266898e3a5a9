// The homes whose pictures are compared, and when these are taken.
import { readFileSync } from "node:fs";
import { LAMP_ROOMS, LAMP_VIEWS } from "./lamp_rooms.ts";
import { type View, VIEWS } from "./views.ts";

export interface Moment { name: string; light: number; sky: string }
export interface Picture { name: string; sheet: string; moment: Moment; view: View }
export interface Home { folder: string; recipe: object; pictures: Picture[] }

const read = (file: string) => JSON.parse(readFileSync(new URL(`../../content/${file}`, import.meta.url), "utf8"));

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
