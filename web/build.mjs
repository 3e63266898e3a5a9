// Puts the site together: node build.mjs <site folder> <page>=<compiled program>.js …
import { build } from "esbuild";
import { copyFile, mkdir, readFile, readdir, rm, stat, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { brotliCompress, gzip } from "node:zlib";

const source = dirname(fileURLToPath(import.meta.url));
const [site, ...pages] = process.argv.slice(2);

// The style, the settings and the texts of the edition that is being built.
async function editionsOwn() {
  const read = (file) => readFile(join(source, "..", file), "utf8");
  const { Environment, clientLocalSetting: edition } = JSON.parse(await read("content/settings/built_in.json")).zelmoraSettings;
  const header = await read("app/core/settings/client_edition.h");
  const nameOf = (kind, value) => header.match(`enum class ${kind} { (.*) };`)[1].split(", ")[value];
  const bundles = `${edition.ADDRESSABLE_URL}/${nameOf("ENVIRONMENT", Environment)}`, name = nameOf("ClientIdType", edition.CLIENT_NAME);
  return [`${bundles}/UIStyle${name}`, `${bundles}/SystemData${name}`, edition.LOCALIZATION_URL];
}

// What programs ask for as soon as they run. The page asks for it while they are still on their way.
const FIRST_REQUESTS = { editor: await editionsOwn() };

async function bundleScripts() {
  const { metafile } = await build({
    entryPoints: { main: join(source, "src/main.ts"), pdf: join(source, "src/services/pdf_worker.ts") },
    outdir: site,
    bundle: true,
    splitting: true,
    format: "esm",
    target: "es2022",
    minify: true,
    chunkNames: "[name]-[hash]",
    loader: { ".svg": "text" },
    logLevel: "warning",
    metafile: true,
  });
  return metafile.outputs;
}

// Everything that the program cannot start without is asked for at once, not when its turn comes.
function preloads(scripts, program) {
  const [file, { imports }] = Object.entries(scripts).find(([, { entryPoint }]) => entryPoint?.endsWith("application.ts"));
  const needed = imports.filter(({ kind }) => kind === "import-statement").map(({ path }) => path);
  return [
    ...[file, ...needed].map((path) => `<link rel="modulepreload" href="/${basename(path)}">`),
    ...(FIRST_REQUESTS[program] ?? []).map((address) => `<link rel="preload" href="${address}" as="fetch" crossorigin fetchpriority="low">`),
  ].join("\n");
}

// In all languages: what shows it can't know the visitor's.
const late = () => texts.map(({ LANG_00, PAGE_08 }) =>
  `  <span lang="${LANG_00}">${PAGE_08.replace("[", '<a href="">').replace("]", "</a>")}</span>`).join("\n");

async function addProgram(scripts, page, loader) {
  const program = basename(loader, ".js");
  const binary = loader.replace(/\.js$/, ".wasm");
  await copyFile(loader, join(site, `${program}.js`));
  await copyFile(binary, join(site, `${program}.wasm`));
  const template = await readFile(join(source, "page.html"), "utf8");
  const values = { program, size: String((await stat(binary)).size), preloads: preloads(scripts, program), late: late(), built: new Date().toISOString() };
  await writeFile(join(site, `${page}.html`), template.replace(/{{(\w+)}}/g, (_, name) => values[name]));
}

async function addFonts() {
  await mkdir(join(site, "fonts"));
  for (const letters of ["latin", "latin-ext"]) {
    const file = join(source, `node_modules/@fontsource-variable/hanken-grotesk/files/hanken-grotesk-${letters}-wght-normal.woff2`);
    await copyFile(file, join(site, `fonts/hanken-grotesk-${letters}.woff2`));
  }
}

// The server sends the smallest variant that the browser takes: not all take Brotli's on a connection without encryption.
async function compress() {
  const files = (await readdir(site)).filter((name) => /\.(js|wasm|html|css)$/.test(name));
  await Promise.all(files.map(async (name) => {
    const file = join(site, name), plain = await readFile(file);
    const variants = { gz: promisify(gzip)(plain, { level: 9 }), br: promisify(brotliCompress)(plain) };
    for (const [ending, packed] of Object.entries(variants)) await writeFile(`${file}.${ending}`, await packed);
  }));
}

await import("./src/drawing/generate_commands.mjs");
await import("./src/drawing/generate_eye.mjs");
await import("./src/interface/generate.mjs");
const { texts } = await import("./src/services/generate_texts.mjs");
await rm(site, { recursive: true, force: true });
await mkdir(site, { recursive: true });
const scripts = await bundleScripts();
await Promise.all([addFonts(), ...pages.map((page) => addProgram(scripts, ...page.split("=")))]);
await compress();
