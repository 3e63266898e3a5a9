// What people choose on their device, as the program gets it.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { build } from "esbuild";
import { type Browser, chromium } from "playwright-core";
import type { pickFiles } from "../src/services/device.ts";

declare const site: { pickFiles: typeof pickFiles };

let browser: Browser, script: string;
before(async () => {
  const bundle = await build({
    entryPoints: [new URL("../src/services/device.ts", import.meta.url).pathname],
    bundle: true, format: "iife", globalName: "site", target: "es2022", write: false,
  });
  script = bundle.outputFiles[0].text;
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
});
after(() => browser?.close());

test("files from a Mac have the names that people type, and their records name them so", async () => {
  const page = await browser.newPage();
  await page.addScriptTag({ content: script });
  const choosing = page.waitForEvent("filechooser");
  const picking = page.evaluate(async () =>
    (await site.pickFiles("", true)).map(({ name, content }) => [name, String.fromCharCode(...content)]));

  const apart = "sofa\u0301.obj", whole = "sof\u00e1.obj";
  const cases = [
    [apart, Buffer.from("o a\u0301"), whole, "o a\u0301"],  // names nothing
    ["a.json", Buffer.from(`{"low": "${apart}"}`), "a.json", `{"low": "${whole}"}`],
    ["b.JSON", Buffer.from('["sofa\\u0301.obj", "\\\\u0301"]'), "b.JSON", `["${whole}", "\\\\u0301"]`],
    ["c.json", Buffer.from('["\\u043a\\u0301", 1.50]'), "c.json", '["\u045c", 1.50]'],
  ] as const;
  const damaged = Buffer.from(`["\\U0301 ${whole}"]`, "latin1");  // which the program tells
  await (await choosing).setFiles([...cases, ["d.json", damaged] as const].map(([name, buffer]) =>
    ({ name, buffer, mimeType: "" })));
  assert.deepEqual(await picking, [
    ...cases.map(([, , name, content]) => [name, Buffer.from(content).toString("latin1")]),
    ["d.json", damaged.toString("latin1")],
  ]);
});
