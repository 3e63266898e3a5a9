// How far photographs lie from what people saw, at night and where it is hardest.
import { tmpdir } from "node:os";
import { join } from "node:path";
import { mkdtemp, rm } from "node:fs/promises";
import { homesWith } from "../eye/homes.ts";
import { comparePairs, MOST } from "../eye/pairs.ts";
import { printRatio } from "./ratios.ts";

const built = new URL("../../build/bench/", import.meta.url).pathname;
const folder = await mkdtemp(join(tmpdir(), "eye-"));
try {
  const pairs = await comparePairs(homesWith(["Salón", "Terraza", "3D", "Lámpara de mesa Seta", "Noche, Cielo azul"]), {
    folder, quality: "plain", programs: { eyeScenes: `${built}bench/eye_scenes`, renderer: `${built}cloud/rendering/cloud-renderer` },
  });
  const worst = pairs.map(({ picture: { name }, differences }) => ({ name, brighter: Math.max(...differences.map(({ brighter }) => Math.abs(brighter))) }))
    .reduce((one, other) => other.brighter > one.brighter ? other : one);
  console.error(`Farthest from what people saw: ${worst.name}`);
  printRatio("Photographs at night, difference from what people saw, of 100", worst.brighter, MOST);
} finally {
  await rm(folder, { recursive: true });
}
