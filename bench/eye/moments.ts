// From where the demo home is looked at, and when.
import { readFileSync } from "node:fs";

type Spot = [x: number, y: number];  // as shares of the picture, from its upper left corner
export interface Look { from: [number, number, number]; azimuth: number; down: number; angle: number }
export interface View { name: string; look: Look; spots: Record<string, Spot> }
export interface Moment { name: string; light: number; sky: string }

export const VIEWS: View[] = [
  {
    name: "Salón", look: { from: [0.9, 1.5, -3.9], azimuth: -50, down: 8, angle: 58 },
    spots: { wall: [0.62, 0.2], floor: [0.5, 0.9], sofa: [0.5, 0.5], sky: [0.2, 0.3] },
  },
  {
    name: "Baño", look: { from: [1.6, 1.5, 0.8], azimuth: -28, down: 8, angle: 62 },
    spots: { wall: [0.3, 0.15], rug: [0.5, 0.9] },
  },
  {
    name: "Vestidor", look: { from: [5.8, 1.5, 2.3], azimuth: -70, down: 8, angle: 70 },  // which has no windows
    spots: { wall: [0.15, 0.5], wardrobe: [0.6, 0.5] },
  },
];

const HOURS = ["Amanecer", "Soleado", "Nublado", "Atardecer", "Noche"];  // by their numbers in projects
const SKIES: { id: string; name: string }[] = [
  { id: "0HDR", name: "Cielo azul" }, ...JSON.parse(readFileSync(new URL("../../content/catalogue/skies.json", import.meta.url), "utf8")),
];

// Each hour under the built-in sky, each other sky at noon, and those that belong to an hour then, too.
export const MOMENTS: Moment[] = HOURS.flatMap((hour, light) => SKIES
  .filter(({ name }, i) => i === 0 || hour === "Soleado" || name === hour)
  .map(({ id, name }) => ({ name: `${hour}, ${name}`, light, sky: id })));
