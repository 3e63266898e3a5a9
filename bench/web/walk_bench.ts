// Frame times of the walk through the demo home, against the same things, looks and lights in three.js alone.
import { build } from "../../web/node_modules/esbuild/lib/main.js";
import { button, signIn } from "../../web/tests/person.ts";
import { Site } from "../../web/tests/site.ts";
import { median, printRatio } from "./ratios.ts";

const FRAMES = 24, WARM_UP = 4, BUDGET = 0.9;

const web = new URL("../../web/", import.meta.url).pathname;
const bundle = await build({
  entryPoints: [new URL("walk_page.ts", import.meta.url).pathname], nodePaths: [`${web}node_modules`],
  bundle: true, format: "esm", target: "es2022", minify: true, loader: { ".svg": "text" }, write: false,
});
const site = await Site.open("bench");
try {
  const page = await site.visitor({ viewport: { width: 1280, height: 800 } });
  page.setDefaultTimeout(120_000);
  await page.route("**/main.js", (route) => route.fulfill({ contentType: "text/javascript", body: bundle.outputFiles[0].text }));
  await page.goto("/");
  await signIn(page);
  await button(page, "Proyectos de ejemplo").click();
  await button(page, "Abrir Piso Chamberí").click();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  await button(page, "Paseo").click();
  await button(page, /Salir/).waitFor();
  await page.waitForTimeout(3000);  // the flight into the room
  while (!await page.evaluate("isLit()")) await page.waitForTimeout(250);

  const { ours, alone } = await page.evaluate(`compareWalk(${WARM_UP + FRAMES})`) as { ours: number[]; alone: number[] };
  const ratios = ours.map((time, i) => time / alone[i]).slice(WARM_UP);
  console.error(`A frame of the walk takes ${median(ours).toFixed(1)} ms, with three.js alone ${median(alone).toFixed(1)} ms`);
  printRatio("Walk, frame time against three.js alone", median(ratios), BUDGET);
} finally {
  await site.close();
}
