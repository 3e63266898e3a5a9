// What stays from one visit to the next in browsers whose database refuses something, or is slow.
import assert from "node:assert/strict";
import { after, afterEach, before, beforeEach, test } from "node:test";
import { build } from "esbuild";
import { type Browser, type BrowserContext, chromium, type Page } from "playwright-core";
import type { Storage } from "../src/services/storage.ts";

declare const site: { Storage: typeof Storage };
declare const storage: Storage;  // of the page's visit

let browser: Browser, script: string, visitor: BrowserContext;
before(async () => {
  const bundle = await build({
    entryPoints: [new URL("../src/services/storage.ts", import.meta.url).pathname],
    bundle: true, format: "iife", globalName: "site", target: "es2022", write: false,
  });
  script = bundle.outputFiles[0].text;
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium" });
});
beforeEach(async () => {
  visitor = await browser.newContext();
  await visitor.route(/^http:/, (route) => route.fulfill({ contentType: "text/html", body: "" }));
});
afterEach(() => visitor.close());
after(() => browser?.close());

async function visit(trouble = () => {}, address = "http://localhost/"): Promise<Page> {
  const page = await visitor.newPage();
  await page.goto(address);
  await page.evaluate(trouble);
  await page.addScriptTag({ content: script });
  await page.evaluate(async () => Object.assign(globalThis, { storage: await site.Storage.open() }));
  return page;
}

// What the next visit finds: the files with their first bytes, and the secrets.
const whatStays = (page: Page) => page.evaluate(async () => {
  await storage.remember();
  const next = await site.Storage.open();
  const files = next.listFiles(0, "").map((name) => [name, next.readFile(0, name)![0]] as const);
  return Object.fromEntries<unknown>([...files, ...next.secrets]);
});

const untilRemembered = (page: Page, isRemembered = true) =>
  page.waitForFunction((expected) => storage.isRemembered === expected, isRemembered);

// Another page that doesn't come to an end with what it writes. Everybody else has to wait.
async function holdDatabase(): Promise<{ release(): Promise<void> }> {
  const page = await visitor.newPage();
  await page.goto("http://localhost/");
  await page.evaluate(() => new Promise<void>((resolve) => {
    const opening = indexedDB.open("zelmora");
    opening.onsuccess = () => {
      const files = opening.result.transaction(["files", "keys"], "readwrite").objectStore("files");
      const goOn = () => {
        files.count().onsuccess = goOn;
        resolve();
      };
      goOn();
    };
  }));
  return { release: () => page.close() };
}

test("what is always refused keeps nothing else out, but what it was to replace stays", async () => {
  await (await visit()).evaluate(async () => {
    storage.writeFile(0, "home", new Uint8Array(2000).fill(1));
    storage.setSecret("token", "secret");
    await storage.refresh();  // by then it is sealed
    await storage.remember();
  });
  const page = await visit(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value, name) {
      if (value.length > 1000) throw new DOMException("Out of memory.", "DataCloneError");
      return put.call(this, value, name);
    };
  });
  assert.deepEqual(await whatStays(page), { home: 1, token: "secret" });
  await page.evaluate(() => { storage.setPreference("texts", "a".repeat(2000)); });
  await page.evaluate(async () => {
    storage.setSecret("token", undefined);
    storage.writeFile(0, "next home", new Uint8Array(2000).fill(2));
    storage.deleteFile(0, "home");
    await undefined;  // the program's call is over
    storage.writeFile(0, "small home", new Uint8Array([3]));
  });
  assert.deepEqual(await whatStays(page), { home: 1, "small home": 3 });
  assert.ok(!await page.evaluate(() => storage.isRemembered));

  await page.evaluate(() => { storage.writeFile(0, "next home", new Uint8Array([4])); });
  await untilRemembered(page);
  assert.deepEqual(await whatStays(page), { "next home": 4, "small home": 3 });
});

test("a browser that refuses some files still remembers others", async () => {
  const page = await visit(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value, name) {
      if (value.length > 1000) throw new DOMException("Out of memory.", "DataCloneError");
      return put.call(this, value, name);
    };
  });
  const write = (name: string, size: number) => page.evaluate(async ({ name, size }) => {
    storage.writeFile(0, name, new Uint8Array(size));
    await storage.remember();
    return [storage.remembers("homes/"), storage.remembers("texts/")];
  }, { name, size });
  assert.deepEqual(await write("texts/all", 2000), [true, false]);
  assert.deepEqual(await write("homes/first", 1), [true, false]);
  assert.deepEqual(await write("homes/second", 2000), [false, false]);
});

test("what takes too long doesn't count as kept until it is, and nothing newer gets lost then", async () => {
  const page = await visit();
  const other = await holdDatabase();
  await page.evaluate(() => { storage.writeFile(0, "home", new Uint8Array([1])); });
  await untilRemembered(page, false);
  await page.evaluate(async () => {
    await Promise.all([storage.refresh(), storage.refresh()]);
    storage.writeFile(0, "home", new Uint8Array([2]));
    storage.writeFile(0, "another", new Uint8Array([3]));
  });
  assert.ok(!await page.evaluate(() => storage.isRemembered));
  await other.release();
  await untilRemembered(page);
  assert.deepEqual(await whatStays(page), { another: 3, home: 2 });
  assert.deepEqual(await page.evaluate(() => storage.listFiles(0, "")), ["another", "home"]);
});

// Ways in which a page loses its connection, which it has used last.
const watchConnection = () => {
  const { transaction } = IDBDatabase.prototype;
  IDBDatabase.prototype.transaction = function (...what) {
    Object.assign(globalThis, { connection: this });
    return transaction.apply(this, what);
  };
};
declare const connection: IDBDatabase;
const LOSSES = {
  "closes its database": () => {
    connection.close();
    connection.onclose!(new Event("close"));
  },
  "closes its database without a word": () => connection.close(),
  "leaves its database to somebody else": () => { indexedDB.deleteDatabase("zelmora"); },
};
for (const [kind, lose] of Object.entries(LOSSES)) test(`a page that ${kind} still keeps files, and sees what others have left`, async () => {
  const page = await visit(watchConnection);
  await page.evaluate(lose);
  assert.ok(await page.evaluate(() => storage.isRemembered));
  const other = await visit(), name = await other.evaluate(async () => {
    storage.writeFile(0, "home", new Uint8Array([1]));
    await storage.remember();
    return storage.visit;
  });
  await other.close();
  const looks = await page.evaluate(async (gone) => {
    await navigator.locks.request(gone, () => {});  // when the browser has noticed
    return Promise.all([1, 2].map(async () => {  // at once
      await storage.refresh();
      return [storage.isGoingOn(gone), storage.readFile(0, "home")?.[0]];
    }));
  }, name);
  assert.deepEqual(looks, [[false, 1], [false, 1]]);
});

test("without a secure connection, too, a page counts as gone once it is", async () => {
  const address = "http://home.test/", page = await visit(() => {}, address), other = await visit(() => {}, address);
  const name = await other.evaluate(() => storage.visit);
  const isGoingOn = () => page.evaluate(async (name) => {
    await storage.refresh();
    return [storage.knowsOthers, storage.isGoingOn(name)];
  }, name);
  assert.deepEqual(await isGoingOn(), [true, true]);
  await other.close();
  assert.deepEqual(await isGoingOn(), [true, false]);
});

test("a browser that closes its database again and again isn't asked for it all the time", async () => {
  const page = await visit(() => {
    const { open } = indexedDB;
    let count = 0;
    IDBFactory.prototype.open = function (...what) {
      const request = open.apply(this, what);
      count++;
      const close = () => request.result.onclose?.(new Event("close"));
      request.addEventListener("success", () => setTimeout(close, 20));
      return request;
    };
    Object.assign(globalThis, { countOpenings: () => count });
  });
  await page.waitForTimeout(2000);
  assert.ok(await page.evaluate(() => (globalThis as unknown as { countOpenings(): number }).countOpenings()) < 5);
});

test("who asks again and again while the database hangs doesn't read all of it each time", async () => {
  const page = await visit(() => {
    const { getAll } = IDBObjectStore.prototype;
    Object.assign(globalThis, { readings: 0 });
    IDBObjectStore.prototype.getAll = function (...what) {
      if (this.name === "files") (globalThis as unknown as { readings: number }).readings++;
      return getAll.apply(this, what);
    };
  });
  const other = await holdDatabase();
  const readings = await page.evaluate(async () => {
    const before = (globalThis as unknown as { readings: number }).readings;
    for (let look = 0; look < 10; look++) await storage.refresh(20);
    return (globalThis as unknown as { readings: number }).readings - before;
  });
  assert.equal(readings, 1);
  await other.release();
  await page.evaluate(() => storage.refresh());
  assert.ok(await page.evaluate(() => storage.knowsOthers));
});

test("nobody counts as gone while the database doesn't tell what they have left", async () => {
  const page = await visit(), other = await holdDatabase();
  const isGoingOn = (patience: number) => page.evaluate(async (patience) => {
    await storage.refresh(patience);
    return storage.isGoingOn("somebody");
  }, patience);
  assert.ok(await isGoingOn(100));
  const answer = isGoingOn(60_000);
  await other.release();
  assert.ok(!await answer);
  assert.ok(!await isGoingOn(2000));
});

test("who signs in before the database opens replaces whoever was remembered", async () => {
  await (await visit()).evaluate(async () => {
    for (const key of ["forgotten", "replaced"]) storage.setSecret(key, "earlier");
    await storage.refresh();  // by then they are sealed
    await storage.remember();
  });
  const other = await holdDatabase(), page = await visit();
  await page.evaluate(() => {
    storage.setSecret("forgotten", undefined);
    storage.setSecret("replaced", "later");
  });
  await other.release();
  await untilRemembered(page);
  await page.evaluate(() => storage.remember());
  assert.deepEqual(await whatStays(await visit()), { replaced: "later" });
});

const UNSEALED = {
  "stores no key": () => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value, name) {
      if (value instanceof CryptoKey) throw new DOMException("A key cannot be cloned.", "DataCloneError");
      return put.call(this, value, name);
    };
  },
  "doesn't encrypt": () => { Object.defineProperty(crypto, "subtle", { value: undefined }); },
};
for (const [kind, trouble] of Object.entries(UNSEALED)) test(`a browser that ${kind} keeps files, but no secrets`, async () => {
  const page = await visit(trouble);
  await page.evaluate(async () => {
    storage.writeFile(0, "home", new Uint8Array([1]));
    storage.setSecret("token", "secret");
    await storage.remember();
  });
  assert.ok(await page.evaluate(() => storage.isRemembered));
  assert.deepEqual(await whatStays(await visit()), { home: 1 });
});
