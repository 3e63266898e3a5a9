// Makes what the interface takes from elsewhere; the build runs it first. commands.ts: the engine's words for it.
// icons.json: those of the icon set that the program's sources name.
import { readdir, readFile, writeFile } from "node:fs/promises";
import { extname, join } from "node:path";
import { fileURLToPath } from "node:url";

const REPOSITORY = fileURLToPath(new URL("../../../", import.meta.url));
const ICONS = fileURLToPath(new URL("../../node_modules/@phosphor-icons/core/assets/", import.meta.url));
const SOURCES = ["engine/ui", "app", "content", "web/showroom", "web/tests"];

async function makeCommands() {
  const header = await readFile(join(REPOSITORY, "engine/ui/interface_commands.h"), "utf8");
  const words = header.replace(/\/\/.*$/gm, "");
  const enums = [...words.matchAll(/enum class (\w+)[^{]*\{([^}]*)\};/g)].map(([, name, values]) =>
    `export enum ${name} { ${values.trim().replace(/,$/, "").replace(/\s+/g, " ")} }`);
  const marks = [...words.matchAll(/(\w+) = ('\\x\w\w')/g)].map(([, name, value]) => `  ${name}: ${value},`);
  await writeFile(new URL("commands.ts", import.meta.url), `\
// Made by generate.mjs from engine/ui/interface_commands.h, which has the comments.
${enums.join("\n")}
export const mark = {
${marks.join("\n")}
} as const;
`);
}

async function readNames(folder) {
  const files = await readdir(join(REPOSITORY, folder), { recursive: true, withFileTypes: true }).catch(() => []);
  const sources = files.filter((file) => file.isFile() && [".cpp", ".h", ".json"].includes(extname(file.name)));
  const texts = await Promise.all(sources.map((file) => readFile(join(file.parentPath ?? file.path, file.name), "utf8")));
  return texts.flatMap((text) => text.match(/"[a-z][a-z0-9-]*"/g) ?? []).map((name) => name.slice(1, -1));
}

async function makeIcons() {
  const known = new Set(await readdir(join(ICONS, "regular")));
  const names = new Set((await Promise.all(SOURCES.map(readNames))).flat());
  const icons = {};
  for (const name of [...names].sort()) {
    if (!known.has(`${name}.svg`)) continue;
    icons[name] = await readFile(join(ICONS, `regular/${name}.svg`), "utf8");
    icons[`${name}-fill`] = await readFile(join(ICONS, `fill/${name}-fill.svg`), "utf8");
  }
  await writeFile(new URL("icons.json", import.meta.url), JSON.stringify(icons, null, 1));
}

await Promise.all([makeCommands(), makeIcons()]);
