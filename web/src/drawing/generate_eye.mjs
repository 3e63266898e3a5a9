// Makes eye.ts, what eyes make of light, from the header that photographs go by, too. The build runs this first.
import { readFile, writeFile } from "node:fs/promises";

const header = await readFile(new URL("../../../engine/graphics/eye.h", import.meta.url), "utf8");
const code = header.slice(header.indexOf("namespace engine::eye {") + 23, header.lastIndexOf("}")).replace(/\s*\/\/.*$/gm, "");
const plain = code.replace(/\b([\d.]+)f\b/g, "$1").replaceAll("std::", "");

// Each function whose numbers alone go in and come out is a single expression.
const constants = [...plain.matchAll(/constexpr float ([^;]*);/g)].map(([, all]) => `export const ${all.replace(/\s+/g, " ")};`);
const functions = [...plain.matchAll(/inline float (\w+)\(([^)]*)\) \{\s*return ([^;]*);\s*\}/g)].map(([, name, values, result]) =>
  `export const ${name[0].toLowerCase()}${name.slice(1)} = (${values.replace(/float (\w+)/g, "$1: number")}): number => ${result.replace(/\s+/g, " ")};`);

// Shaders have other constants of such names.
let shader = plain.replaceAll("constexpr", "const").replaceAll("inline ", "").replace(/\b[A-Z][A-Z_]+\b/g, "EYE_$&")
  .replaceAll("Vector3::Dot", "dot").replace(/(?<![\w.]|e-)(\d+)(?![\w.])/g, "$1.0");
for (let before = ""; before !== shader;) shader = (before = shader).replace(/Vector3\{([^{}]*)\}/g, "vec3($1)");

await writeFile(new URL("eye.ts", import.meta.url), `\
// Made by generate_eye.mjs from engine/graphics/eye.h, which has the comments.
import { MathUtils } from "three";

const { clamp } = MathUtils, { exp, log2, max, min, pow } = Math;
${[...constants, ...functions].join("\n")}

export const EYE = /* glsl */\`${shader.replaceAll("Vector3", "vec3").replace(/\n\s*\n+/g, "\n").trimEnd()}
\`;
`);
