// The services of the browser's host, used from C++ by tests/host/main.cpp.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { consoleLine, Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open("release", [], "test-site"); });
after(() => site?.close());

async function run(page: Page, starts: string[]): Promise<string[]> {
  await page.context().route("**/echo", (route) => {
    const request = route.request();
    const told = [request.method(), request.headers()["content-type"], request.headers().token, request.postData()];
    return route.fulfill({ body: told.join("|") });
  });
  await page.context().route("**/missing", (route) => route.fulfill({ status: 404, body: "gone" }));
  await page.context().route("**/silent", () => {});
  await page.context().route("**/large", (route) => route.fulfill({ body: "x".repeat(2000) }));
  const lines = Promise.all(starts.map((start) => consoleLine(page, start)));
  await page.goto("/host-test");
  return lines;
}

test("files, preferences and secrets survive a reload, temporary files do not", async () => {
  const page = await site.visitor();
  const starts = ["kept: ", "now: "];
  assert.deepEqual(await run(page, starts), ["no file, no file, no preference, no secret", "a/b, temporary"]);
  // At once, before anything could be written at leisure. The colour changes while the page closes, which the browser
  // lets it do beside the next page's start.
  await page.context().route("**/empty", (route) => route.fulfill({ contentType: "text/html", body: "" }));
  await page.goto("/empty");
  await page.waitForFunction(() => new Promise((resolve, reject) => {
    const opening = indexedDB.open("zelmora");
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const colour = opening.result.transaction("preferences").objectStore("preferences").get("colour");
      colour.onsuccess = () => { opening.result.close(); resolve(colour.result === "oliva"); };
    };
  }));
  assert.deepEqual(await run(page, starts), ["Salón, no file, oliva, very secret", "a/b, temporary"]);
});

test("a large temporary file comes back as it was", async () => {
  assert.deepEqual(await run(await site.visitor(), ["large file: "]), ["true"]);
});

test("a hidden page is told so and its work goes on", async () => {
  const page = await site.visitor();
  await run(page, ["now: "]);
  await page.locator("#loading").waitFor({ state: "detached" });
  const hide = (hidden: boolean) => page.evaluate((hidden) => {
    Object.defineProperty(document, "hidden", { configurable: true, value: hidden });
    document.dispatchEvent(new Event("visibilitychange"));
  }, hidden);
  const working = consoleLine(page, "a frame while hidden");
  await Promise.all([consoleLine(page, "hidden"), hide(true)]);
  await working;
  await Promise.all([consoleLine(page, "shown again"), hide(false)]);
});

test("a secret is stored in no readable form", async () => {
  const page = await site.visitor();
  await run(page, ["now: "]);
  await page.waitForTimeout(500);
  const stored = await page.evaluate(async () => {
    const wait = <T>(request: IDBRequest<T>) => new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
    const database = await wait(indexedDB.open("zelmora"));
    const all = (store: string) => wait(database.transaction(store).objectStore(store).getAll());
    const [secret] = await all("secrets"), [key] = await all("keys");
    const everything = [...await all("files"), ...await all("preferences")];
    return {
      secret: new TextDecoder("latin1").decode(secret.content),
      others: everything.map((one) => typeof one === "string" ? one : new TextDecoder().decode(one)),
      key: await crypto.subtle.exportKey("raw", key).then(() => "readable", () => "unreadable"),
    };
  });
  assert.ok(stored.secret.length > 16 && !stored.secret.includes("secret"));
  assert.deepEqual(stored.others, ["Salón", "teja"]);
  assert.equal(stored.key, "unreadable");
});

test("requests are sent as they are, and their failures are told apart", async () => {
  const page = await site.visitor();
  const names = ["echo", "missing", "silent", "cancelled", "nobody", "large"];
  const [received, ...answers] = await run(page, ["all received: ", ...names.map((name) => `${name}: `)]);
  assert.equal(received, "echo PATCH||abc|ñ");
  assert.deepEqual(answers.map((answer) => answer.trim()), [
    "answered 200 PATCH||abc|ñ", "answered 404 gone", "timed out 0", "cancelled 0",
    "no connection 0", "no connection 0",
  ]);
});

test("compression, number formats and documents work within the program", async () => {
  const page = await site.visitor();
  assert.deepEqual(await run(page, ["gzip: ", "packed: ", "culture: ", "pdf: "]),
    ["true true false false false", "true", "es ,. dd/MM/yyyy", "%PDF-"]);
});

test("a browser that names no language as others do writes numbers as people here do", async () => {
  for (const name of ["C", "es_ES"]) {
    const page = await site.visitor();
    await page.addInitScript((name) => {
      Object.defineProperties(navigator, { language: { value: name }, languages: { value: [name] } });
    }, name);
    assert.deepEqual(await run(page, ["culture: "]), ["es ,. dd/MM/yyyy"]);
  }
});

test("what is unpacked beside the page is whole or nothing", async () => {
  assert.deepEqual(await run(await site.visitor(), ["whole: ", "too large: ", "damaged: ", "lying: "]),
    ["all", "nothing", "nothing", "nothing"]);
});
