// Makes commands.ts, the reader of what the engine tells the display, from the engine's own headers, so that both
// sides of the border always agree. The build runs it first.
import { readdir, readFile, writeFile } from "node:fs/promises";

const ENGINE = new URL("../../../engine/graphics/", import.meta.url);

// How many words a field takes, what it becomes, and how it is read from its place, @.
const FIELDS = {
  "uint32_t": [1, "number", "words[@]"],
  "int32_t": [1, "number", "integers[@]"],
  "float": [1, "number", "floats[@]"],
  "Vector2": [2, "Float32Array", "floats.subarray(@, @ + 2)"],
  "Vector3": [3, "Float32Array", "floats.subarray(@, @ + 3)"],
  "Color": [4, "Float32Array", "floats.subarray(@, @ + 4)"],
  "Rect": [4, "Float32Array", "floats.subarray(@, @ + 4)"],
  "Matrix4": [16, "Float32Array", "floats.subarray(@, @ + 16)"],
  "List<uint32_t>": [3, "Uint32Array", "words.subarray(...range(@, 4))"],
  "List<uint8_t>": [3, "Uint8Array<ArrayBuffer>", "memory.bytes.subarray(...range(@, 1))"],
  "List<char>": [3, "string", "decoder.decode(memory.bytes.subarray(...range(@, 1)))"],
  "List<Vector2>": [3, "Float32Array", "floats.subarray(...range(@, 4, 2))"],
  "List<Vector3>": [3, "Float32Array", "floats.subarray(...range(@, 4, 3))"],
  "List<Color>": [3, "Float32Array", "floats.subarray(...range(@, 4, 4))"],
};

function readCommands(header) {
  const structs = header.matchAll(/struct (\w+) \{\s*static constexpr uint32_t CODE = (\d+);([^}]*)\};/g);
  return [...structs].map(([, name, code, body]) => {
    let words = 0;
    const fields = [];
    for (const line of body.replace(/\/\/.*$/gm, "").split(";").map((one) => one.trim()).filter(Boolean)) {
      const [, type, names] = line.match(/^([\w<>]+)\s+([\w,\s]+)$/) ?? [];
      if (!FIELDS[type]) throw new Error(`draw_commands.h, ${name}: no field can be "${line}"`);
      const [size, becomes, read] = FIELDS[type];
      for (const field of names.split(/,\s*/)) {
        fields.push({ name: field, type, becomes, read: read.replaceAll("@", words ? `at + ${words}` : "at") });
        words += size;
      }
    }
    return { name, code: Number(code), fields, words, method: name[0].toLowerCase() + name.slice(1) };
  });
}

function readEnums(header) {
  return [...header.matchAll(/enum class (\w+)[^{]*\{([^}]*)\};/g)].map(([, name, values]) =>
    `export enum ${name} { ${values.replace(/\/\/.*$/gm, "").trim().replace(/,$/, "").replace(/\s+/g, " ")} }`);
}

const lines = (list, write) => list.map(write).join("\n");

const names = (await readdir(ENGINE)).filter((name) => name.endsWith(".h")).sort();
const headers = await Promise.all(names.map((name) => readFile(new URL(name, ENGINE), "utf8")));
export const commands = readCommands(headers[names.indexOf("draw_commands.h")]);

await writeFile(new URL("commands.ts", import.meta.url), `\
// Made by generate_commands.mjs from the headers in engine/graphics/, which have the comments.
import type { Memory } from "../program.ts";

${headers.flatMap(readEnums).join("\n")}

${lines(commands, ({ name, fields }) => `export interface ${name} {
${lines(fields, (field) => `  ${field.name}: ${field.becomes};`)}
}`)}

// Arrays are views of the program's memory: whoever keeps one copies it.
export interface Receiver {
${lines(commands, ({ name, method }) => `  ${method}(told: ${name}): void;`)}
}

const decoder = new TextDecoder();

export function readCommands(memory: Memory, first: number, end: number, receiver: Receiver): void {
  const { words, integers, floats } = memory;
  const range = (at: number, bytes: number, each = 1): [number, number] =>
    [words[at] / bytes, words[at] / bytes + words[at + 2] * each];
  for (let at = first; at < end;) {
    switch (words[at++]) {
${lines(commands, ({ code, method, fields, words }) => `      case ${code}:
        receiver.${method}({
${lines(fields, (field) => `          ${field.name}: ${field.read},`)}
        });
        at += ${words};
        break;`)}
      default:
        throw new Error(\`The display knows no command \${words[at - 1]}\`);
    }
  }
}
`);
