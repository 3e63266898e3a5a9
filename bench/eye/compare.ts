// Puts what people see and quick photographs of it side by side into sheets, and fails when some lie too far apart.
import { join, resolve } from "node:path";
import { parseArgs } from "node:util";
import type { Page } from "../../web/node_modules/playwright-core/index.mjs";
import { homesWith } from "./homes.ts";
import { comparePairs, isApart, type Pair } from "./pairs.ts";

const WIDTH = 400, COLUMNS = 2;  // of each picture, and of pairs

const root = new URL("../../", import.meta.url).pathname;
const { values: { quality, folder, again }, positionals: words } = parseArgs({
  allowPositionals: true, options: {
    quality: { type: "string", default: "plain" }, folder: { type: "string", default: `${root}build/eye` }, again: { type: "boolean" },
  },
});
const way = {
  folder: resolve(folder), quality, again,
  programs: { eyeScenes: join(root, "build/native/bench/eye_scenes"), renderer: join(root, "build/release/cloud/rendering/cloud-renderer") },
};

const tell = ({ differences, patch }: Pair) => [
  ...differences.map(({ part, brighter, away }) => `${part} ${brighter > 0 ? "+" : ""}${brighter}/${away}`), ...patch ? [`patch ${patch.toFixed(1)}`] : [],
].join("   ");

async function makeSheets(page: Page, pairs: Pair[]): Promise<void> {
  await page.setViewportSize({ width: COLUMNS * (2 * WIDTH + 20), height: 800 });
  for (const sheet of new Set(pairs.map(({ picture }) => picture.sheet))) {
    const those = pairs.filter(({ picture }) => picture.sheet === sheet);
    const figures = those.map((pair) => `<figure${isApart(pair) ? " class=apart" : ""}>${pair.files.map((file) => `<img src="${encodeURI(file)}">`).join(" ")}
      <figcaption>${pair.picture.name}: ${tell(pair)}</figcaption></figure>`);
    await page.setContent(`<style>
      body { margin: 0; width: max-content; display: grid; grid-template-columns: repeat(${Math.min(COLUMNS, those.length)}, max-content) }
      figure { margin: 4px; font: 16px sans-serif } img { width: ${WIDTH}px } .apart figcaption { background: #c00; color: white }</style>${figures.join("")}`);
    await page.waitForLoadState("networkidle");
    const path = join(way.folder, `${sheet}.png`);
    await page.locator("body").screenshot({ path });
    console.log(path);
  }
}

const pairs = await comparePairs(homesWith(words), way, makeSheets), apart = pairs.filter(isApart);
for (const pair of pairs) console.log(`${isApart(pair) ? "APART " : "      "}${pair.picture.name}\t${tell(pair)}`);
console.log(`${apart.length} of ${pairs.length} pairs lie apart`);
if (apart.length) process.exitCode = 1;
