// Makes eye.ts, what eyes make of light and which sky they see, from the headers that photographs go by, too. The build runs this first.
import { readFile, writeFile } from "node:fs/promises";

// Without comments, and numbers as other languages write them.
async function read(name) {
  const header = await readFile(new URL(`../../../engine/graphics/${name}.h`, import.meta.url), "utf8");
  const code = header.slice(header.indexOf("{", header.indexOf("namespace engine::")) + 1, header.lastIndexOf("}"));
  return code.replace(/\s*\/\/.*$/gm, "").replace(/\b([\d.]+)f\b/g, "$1").replaceAll("std::", "");
}
const plain = await read("eye");

// Each function whose numbers alone go in and come out is a single expression.
const constants = [...plain.matchAll(/constexpr float ([^;]*);/g)].map(([, all]) => `export const ${all.replace(/\s+/g, " ")};`);
const functions = [...plain.matchAll(/inline float (\w+)\(([^)]*)\) \{\s*return ([^;]*);\s*\}/g)].map(([, name, values, result]) =>
  `export const ${name[0].toLowerCase()}${name.slice(1)} = (${values.replace(/float (\w+)/g, "$1: number")}): number => ${result.replace(/\s+/g, " ")};`);

// Shaders have other constants of such names.
function shaderOf(code) {
  let shader = code.replaceAll("constexpr", "const").replaceAll("inline ", "").replace(/\b[A-Z][A-Z_]+\b/g, "EYE_$&")
    .replaceAll("Vector3::Dot", "dot").replaceAll("Vector3::Lerp", "mix").replace(/(?<![\w.]|e-)(\d+)(?![\w.])/g, "$1.0");
  for (let before = ""; before !== shader;) shader = (before = shader).replace(/Vector3\{([^{}]*)\}/g, "vec3($1)");
  return shader.replaceAll("Vector3", "vec3").replace(/\n\s*\n+/g, "\n").trimEnd();
}

await writeFile(new URL("eye.ts", import.meta.url), `\
// Made by generate_eye.mjs from eye.h and clear_sky.h in engine/graphics/, which have the comments.
import { MathUtils } from "three";

const { clamp } = MathUtils, { exp, log2, max, min, pow } = Math;
${[...constants, ...functions].join("\n")}

export const EYE = /* glsl */\`${shaderOf(plain)}
\`;
export const CLEAR_SKY = /* glsl */\`${shaderOf(await read("clear_sky"))}
\`;
`);
