// Makes texts.json: what pages say before their program runs, a language each, from the table that the program has
// its own texts from. The build runs it first.
import { readFile, writeFile } from "node:fs/promises";

const cellsOf = (line) => [...line.matchAll(/(?:^|,)(?:"([^"]*)"|([^,]*))/g)].map(([, quoted, plain]) => quoted ?? plain);

const table = await readFile(new URL("../../../content/texts/zelmora.csv", import.meta.url), "utf8");
const [[, ...languages], ...rows] = table.trim().split("\n").map(cellsOf);
const wanted = rows.filter(([key]) => ["LANG_", "PAGE_"].includes(key.slice(0, 5)));

const common = languages.indexOf("english");  // for what isn't translated yet

export const texts = languages.map((_, column) =>
  Object.fromEntries(wanted.map(([key, ...cells]) => [key, cells[column] || cells[common]])));
await writeFile(new URL("texts.json", import.meta.url), JSON.stringify(texts, null, 1));
