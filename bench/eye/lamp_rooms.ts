// Small rooms without windows, each lit by one lamp of the shop: the recipe of a home like those in content/projects/.
import { readFileSync } from "node:fs";
import type { View } from "./views.ts";

interface Product { id: string; name: string; words: string[]; versions: Record<string, string[]> }
interface Lamp { name: string; product: Product; color: number; isOutside?: boolean }

const COLORS = ["cálida", "neutra", "fría"], NEUTRAL = 1;  // by their numbers in projects
const SIDE = 3, APART = 5, COLUMNS = 4, TABLE = 0.5;  // metres

const products: Product[] = JSON.parse(readFileSync(new URL("../../content/catalogue/objects.json", import.meta.url), "utf8"));
const lamps = products.filter(({ words }) => words.includes("iluminacion"));
const find = (id: string) => lamps.find((lamp) => lamp.id === id)!;

const LAMPS: Lamp[] = [
  ...lamps.map((product) => ({ name: product.name, product, color: NEUTRAL })),
  ...COLORS.map((name, color) => ({ name: `Plafón Luna con luz ${name}`, product: find("plafon-luna"), color })).filter(({ color }) => color !== NEUTRAL),
  { name: "En una terraza", product: find("lampara-pie-faro"), color: NEUTRAL, isOutside: true },
];

const middles = LAMPS.map((_, i) => [i % COLUMNS * APART, Math.floor(i / COLUMNS) * APART]);

function makeRoom({ name, product: { id, words, versions }, color, isOutside }: Lamp, [x, z]: number[]): object {
  const half = SIDE / 2, isOnTable = words.includes("lamparas de mesa"), isAbove = words.includes("lamparas de techo");
  const place = isAbove ? { x, z, y: 2.6 } : { x: x + half / 2, z: z + half / 2, y: isOnTable ? TABLE : 0 };
  return {
    name, corners: [[x - half, z - half], [x - half, z + half], [x + half, z + half], [x + half, z - half]],
    floor: "suelo-roble-natural", baseboard: 5, cornice: 5, isOpen: !!isOutside,
    lamps: [{ id: `${id}-${Object.keys(versions)[0]}`, ...place, light: color }],
    boxes: isOnTable ? [{ x: place.x, z: place.z, size: [TABLE, TABLE, TABLE] }] : [],
  };
}

export const LAMP_ROOMS = {
  name: "Lámparas", sun: { preset: 4, elevation: 130, azimuth: 250, sky: "0HDR" },
  rooms: LAMPS.map((lamp, i) => makeRoom(lamp, middles[i])), outside: {},
};

export const LAMP_VIEWS: View[] = LAMPS.map(({ name }, i) => ({
  name: `Lámparas, ${name}`, look: { from: [middles[i][0] - 1.3, 1.5, middles[i][1] - 1.3], azimuth: 45, down: 8, angle: 75 }, isUnderAllSkies: name === "En una terraza",
  spots: { wall: [0.25, 0.4], floor: [0.5, 0.9] },
}));
