// Firefox and WebKit, which Safari is made of: they choose files, open other pages and copy only while they deal with a
// real press. All else is tried in Chromium.
import assert from "node:assert/strict";
import { cp, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Desktop } from "./desktop.ts";
import { OWNER } from "./person.ts";
import { Site } from "./site.ts";

const CONTENT = new URL("../../content", import.meta.url).pathname;

let site: Site, content: string;
before(async () => {  // a shop that has products link to its pages
  content = await mkdtemp(join(tmpdir(), "zelmora-"));
  await cp(CONTENT, content, { recursive: true });
  const settings = join(content, "settings/appSetting.json");
  await writeFile(settings, (await readFile(settings, "utf8")).replace('"linkProductToWeb": false', '"linkProductToWeb": true'));
  site = await Site.open("release", ["--content", content]);
});
after(async () => {
  await site?.close();
  await rm(content, { recursive: true });
});

for (const browser of ["Firefox", "WebKit"] as const) test(`in ${browser} people reach the shop, the clipboard and their files`, async (context) => {
  const desktop = await Desktop.open(browser, site.address, context);
  await desktop.type("E-mail", OWNER.email);
  await desktop.type("Password", OWNER.password);
  await desktop.press("Sign in");
  await desktop.press("4 x 3 m");

  for (const name of ["Catalogue", "Living room", "Sofas and armchairs", "More information: Alba 3-seater sofa", "Place in the room"])
    await desktop.press(name);
  await desktop.pressAt(340, 450);  // where the room is
  await desktop.see("Cart: 1");
  await desktop.press("Copy the link");
  await desktop.press("View in shop");
  const shop = await desktop.see("The shop's page for the product would be here.");
  await desktop.closePage();
  await desktop.press("Back");
  assert.equal(await desktop.paste("Search furniture"), shop);

  await desktop.press("Build");
  await desktop.choose(join(CONTENT, "projects/demo_home.jpg"), "Import a floor plan");
  await desktop.see("Floor plan scale");
});

test("in WebKit the home is there again when people come back from another page", async (context) => {
  const desktop = await Desktop.open("WebKit", site.address, context);
  await desktop.type("E-mail", OWNER.email);
  await desktop.type("Password", OWNER.password);
  await desktop.press("Sign in");
  await desktop.press("4 x 3 m");
  const seeFloor = () => desktop.seeColor("the wooden floor", 500, 450, ([red, , blue]) => red > blue + 30);
  await seeFloor();
  await desktop.leaveAndComeBack();
  await seeFloor();
});
