// Rooms without windows: the recipe of a home like those in content/projects/. Each lamp of the shop lights a small one alone. Of two
// large ones, only the first is seen: lamps that stand right behind its wall must leave no trace there.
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

const isAbove = ({ words }: Product) => words.includes("lamparas de techo");
const isOnTable = ({ words }: Product) => words.includes("lamparas de mesa");

const put = (product: Product, x: number, z: number, light = NEUTRAL) =>
  ({ id: `${product.id}-${Object.keys(product.versions)[0]}`, x, z, y: isAbove(product) ? 2.6 : isOnTable(product) ? TABLE : 0, light });

const makeRoom = (name: string, [x, z]: number[], side: number, lamps: ReturnType<typeof put>[]) => ({
  name, corners: [[x - side / 2, z - side / 2], [x - side / 2, z + side / 2], [x + side / 2, z + side / 2], [x + side / 2, z - side / 2]],
  floor: "suelo-roble-natural", baseboard: 5, cornice: 5, lamps,
  boxes: lamps.filter(({ y }) => y === TABLE).map(({ x, z }) => ({ x, z, size: [TABLE, TABLE, TABLE] })),
});

function makeSmallRoom({ name, product, color, isOutside }: Lamp, [x, z]: number[]): object {
  const aside = isAbove(product) ? 0 : SIDE / 4;
  return { ...makeRoom(name, [x, z], SIDE, [put(product, x + aside, z + aside, color)]), isOpen: !!isOutside };
}

const LARGE = 5, BEHIND_WALL = 0.3, ceilingLamp = find("plafon-luna");
const SEEN = [-5 * APART / 2, 0], HIDDEN = [SEEN[0] + LARGE, 0], wall = SEEN[0] + LARGE / 2;
const NEIGHBOURS = [
  makeRoom("Junto a otra", SEEN, LARGE, [put(ceilingLamp, SEEN[0], 0)]),
  makeRoom("La otra", HIDDEN, LARGE, [
    put(ceilingLamp, HIDDEN[0], 0), put(find("lampara-pie-faro"), wall + BEHIND_WALL, 1), put(find("lampara-mesa-seta"), wall + BEHIND_WALL, -1),
  ]),
];

export const LAMP_ROOMS = {
  name: "Lámparas", sun: { preset: 4, elevation: 130, azimuth: 250, sky: "0HDR" },
  rooms: [...LAMPS.map((lamp, i) => makeSmallRoom(lamp, middles[i])), ...NEIGHBOURS], outside: {},
};

export const LAMP_VIEWS: View[] = [
  ...LAMPS.map(({ name }, i): View => ({
    name: `Lámparas, ${name}`, look: { from: [middles[i][0] - 1.3, 1.5, middles[i][1] - 1.3], azimuth: 45, down: 8, angle: 75 },
    isUnderAllSkies: name === "En una terraza", spots: { wall: [0.25, 0.4], floor: [0.5, 0.9] },
  })),
  {
    name: "Lámparas, Tras la pared", look: { from: [SEEN[0] - 1.5, 1.5, 0], azimuth: 90, down: 10, angle: 60 },
    spots: { wall: [0.5, 0.3], floor: [0.5, 0.9] }, evenWall: [0.23, 0.1, 0.54, 0.54],
  },
];
