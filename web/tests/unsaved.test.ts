// What happens to a home that nobody has saved: pages that end without a word, several pages, and browsers that keep
// nothing.
import assert from "node:assert/strict";
import { after, afterEach, before, test } from "node:test";
import type { Page } from "playwright-core";
import { button, choose, OWNER, signIn } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
afterEach(() => site.seeOff());
after(() => site?.close());

async function enter(page: Page): Promise<void> {
  await page.goto("/");
  await signIn(page, OWNER);
  await button(page, "Empezar").waitFor();
}

async function buildRoom(page: Page, room = /^4 x 3 m/): Promise<void> {
  await button(page, room).click();
  await button(page, "Deshacer").and(page.locator(":enabled")).waitFor();
}

// As when people look at another tab. The page keeps what isn't saved.
async function lookAway(page: Page): Promise<void> {
  await page.evaluate(() => {
    Object.defineProperty(document, "hidden", { configurable: true, value: true });
    document.dispatchEvent(new Event("visibilitychange"));
  });
  await page.waitForTimeout(500);
}

// In the browser's database, not only in memory.
const keepsCopy = (page: Page) => page.evaluate(async () => {
  const result = <T>(request: IDBRequest<T>) => new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
  const opening = indexedDB.open("zelmora");
  opening.onupgradeneeded = () => opening.transaction!.abort();  // it isn't there; the page makes it
  const database = await result(opening).catch(() => undefined);
  if (!database) return false;
  const files = await result(database.transaction("files").objectStore("files").getAllKeys());
  database.close();
  return files.some((name) => String(name).startsWith("autosaved/"));
});

async function untilCopied(page: Page): Promise<void> {
  for (let tries = 0; !await keepsCopy(page); tries++) {
    assert.ok(tries < 60, "nothing is kept any more");
    await lookAway(page);
  }
}

async function crash(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const crashed = page.waitForEvent("crash");
  session.send("Page.crash").catch(() => {});
  await crashed;
  await page.close();
}

const offer = (page: Page) => page.getByText("Tienes un proyecto sin guardar");
const copies = (page: Page) => page.getByRole("button", { name: /^Abrir Guardado automático/ });

test("after a crash the first page offers the home, and each page had a copy of its own", async () => {
  const first = await site.visitor(), second = await first.context().newPage();
  for (const page of [first, second]) {
    await enter(page);
    await buildRoom(page);
    await lookAway(page);
  }
  const third = await first.context().newPage();
  await enter(third);
  assert.ok(!await offer(third).isVisible(), "both are still open");

  await crash(first);
  await crash(second);
  await button(third, "Mis proyectos").click();
  await copies(third).nth(1).waitFor();
  const fourth = await third.context().newPage();
  for (const page of [third, fourth]) {
    await enter(page);
    await offer(page).waitFor();
  }
  const goOn = async (page: Page) => {
    await button(page, "Continuar Guardado automático").click();
    await button(page, "Construir").waitFor();
    await page.getByText("Cambios sin guardar").waitFor();
  };
  await goOn(third);
  await button(fourth, "Continuar Guardado automático").click();
  await fourth.getByText("se han abierto o descartado en otra ventana").waitFor();
  await button(fourth, "Aceptar").click();
  await goOn(fourth);  // the other one
});

test("of two pages that go on with the same home in the same moment only one gets it", async () => {
  const lost = await site.visitor();
  await enter(lost);
  await buildRoom(lost);
  await lookAway(lost);
  const pages = [await lost.context().newPage(), await lost.context().newPage()];
  await crash(lost);
  for (const page of pages) {
    await enter(page);
    await offer(page).waitFor();
  }
  await Promise.all(pages.map((page) => button(page, "Continuar Guardado automático").click()));
  const isOpen = (page: Page) => page.getByText("Cambios sin guardar").waitFor().then(() => true);
  const isRefused = (page: Page) => page.getByText("se han abierto o descartado en otra ventana").waitFor().then(() => false);
  const outcomes = await Promise.all(pages.map((page) => Promise.race([isOpen(page), isRefused(page)])));
  assert.deepEqual(outcomes.sort(), [false, true]);
});

test("a page that dies while its home is on its way has saved it itself", async () => {
  const page = await site.visitor(), context = page.context();
  await enter(page);
  await buildRoom(page);
  let uploads = 0;
  const arrived = new Promise<void>((resolve) => page.route("**/api/uploads/*", async (route) => {
    if (++uploads < 2) return route.continue();  // the picture
    const request = route.request(), headers = await request.allHeaders(), data = request.postDataBuffer()!;
    await crash(page);
    assert.ok((await context.request.post(request.url(), { headers, data })).ok());
    resolve();
  }));
  await choose(page, "Guardar");
  await page.getByRole("dialog").getByRole("textbox").fill("Granero");
  await page.keyboard.press("Enter");
  await arrived;

  const next = await context.newPage();
  await enter(next);
  await button(next, /^Continuar/).click();
  await next.getByText("Cambios sin guardar").waitFor();
  await choose(next, "Guardar");
  await next.getByText("Guardado", { exact: true }).waitFor();
  await choose(next, "Abrir proyecto");
  await button(next, "Abrir Granero").waitFor();
  assert.equal(await button(next, "Abrir Granero").count(), 1);
});

test("a page that is closed right after a change keeps the home", async () => {
  const page = await site.visitor();
  await enter(page);
  await buildRoom(page);
  const next = await page.context().newPage(), closed = page.waitForEvent("close");
  await page.close({ runBeforeUnload: true });
  await closed;
  await enter(next);
  await offer(next).waitFor();
});

const REFUSALS = {
  "that refuses to store anything": () => {
    IDBFactory.prototype.open = () => { throw new DOMException("The operation is insecure.", "SecurityError"); };
  },
  "without room": () => { IDBTransaction.prototype.commit = IDBTransaction.prototype.abort; },
  "that never ends what it writes": () => {
    IDBTransaction.prototype.commit = function () {
      const files = this.objectStore("files"), goOn = () => { files.count().onsuccess = goOn; };
      goOn();
    };
  },
  "without memory": () => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = () => { throw new DOMException("Out of memory.", "DataCloneError"); };
    Object.assign(globalThis, { recover: () => { IDBObjectStore.prototype.put = put; } });
  },
};
for (const [kind, refuse] of Object.entries(REFUSALS)) {
  test(`a browser ${kind} says so once and asks before the page closes`, async () => {
    const page = await site.visitor();
    await page.addInitScript(refuse);
    await enter(page);
    await buildRoom(page);
    await lookAway(page);
    await page.getByText("Este navegador no guarda copias").waitFor();
    const question = page.waitForEvent("dialog");
    void page.close({ runBeforeUnload: true });
    assert.equal((await question).type(), "beforeunload");
    await (await question).accept();
  });
}

test("nobody is warned of a browser that keeps the home, but refuses texts and closes its database", async () => {
  const page = await site.visitor();
  await page.addInitScript(() => {
    const { put } = IDBObjectStore.prototype, { transaction } = IDBDatabase.prototype;
    IDBObjectStore.prototype.put = function (value, name) {
      if (String(name).startsWith("sheet/")) throw new DOMException("Out of memory.", "DataCloneError");
      return put.call(this, value, name);
    };
    IDBDatabase.prototype.transaction = function (...what) {
      Object.assign(globalThis, { connection: this });
      return transaction.apply(this, what);
    };
  });
  await enter(page);
  await buildRoom(page);
  await untilCopied(page);
  const staysCalm = async () => {
    await page.waitForTimeout(10_000);  // twice as long as the page waits for the browser
    assert.ok(!await page.getByText("Este navegador no guarda copias").isVisible());
  };
  await staysCalm();
  await page.evaluate(() => {
    const { connection } = globalThis as unknown as { connection: IDBDatabase };
    connection.close();
    connection.onclose!(new Event("close"));
  });
  await staysCalm();
});

test("a home that the browser's store refuses is kept as soon as that takes it, and saved at once", async () => {
  const page = await site.visitor();
  await enter(page);
  await page.evaluate(REFUSALS["without memory"]);
  await buildRoom(page);
  await lookAway(page);
  await page.getByText("Este navegador no guarda copias").waitFor();
  await button(page, "Aceptar").click();
  assert.ok(!await keepsCopy(page));
  await page.evaluate("recover()");
  for (let tries = 0; !await keepsCopy(page); tries++) {
    assert.ok(tries < 60, "nobody tries again");
    await page.waitForTimeout(500);
  }

  await page.evaluate(REFUSALS["without memory"]);
  await choose(page, "Guardar");
  await page.getByRole("dialog").getByRole("textbox").fill("Cobertizo");
  await page.keyboard.press("Enter");
  await page.getByText("Guardado", { exact: true }).waitFor();
});

test("a page that nobody touches is copied after a minute, and goes on resting", async () => {
  const page = await site.visitor();
  await page.addInitScript(() => {
    const now = performance.now.bind(performance), ask = requestAnimationFrame, test = { skipped: 0, frames: 0 };
    performance.now = () => now() + test.skipped;
    window.requestAnimationFrame = (frame) => {
      test.frames++;
      return ask(frame);
    };
    Object.assign(window, { test });
  });
  await enter(page);
  await buildRoom(page);
  const framesInASecond = async () => {
    await page.evaluate("test.frames = 0");
    await page.waitForTimeout(1000);
    return page.evaluate("test.frames");
  };
  while (await framesInASecond()) { /* it comes to rest */ }
  assert.ok(!await keepsCopy(page));
  await page.evaluate("test.skipped = 60_000");
  for (let tries = 0; !await keepsCopy(page); tries++) {
    assert.ok(tries < 60, "nothing is kept");
    await page.waitForTimeout(500);
  }
  assert.equal(await page.evaluate("test.frames"), 0);
});

test("a home is kept again after the user has deleted the site's data", async () => {
  const page = await site.visitor();
  await enter(page);
  await buildRoom(page);
  await lookAway(page);
  const session = await page.context().newCDPSession(page);
  await session.send("Storage.clearDataForOrigin", { origin: site.address, storageTypes: "all" });
  await untilCopied(page);  // it notices that all is gone when the browser says so
  const next = await page.context().newPage();
  await crash(page);
  await enter(next);
  await offer(next).waitFor();
});

test("a home is kept although the browser has closed its database without a word", async () => {
  const page = await site.visitor();
  await enter(page);
  await page.evaluate(() => {
    const begin = IDBDatabase.prototype.transaction;
    let closed: IDBDatabase | undefined;
    IDBDatabase.prototype.transaction = function (...what) {
      if (what[1] === "readwrite") closed ??= this;
      if (this === closed) throw new DOMException("The database connection is closing.", "InvalidStateError");
      return begin.apply(this, what);
    };
  });
  await buildRoom(page);
  await untilCopied(page);
  const next = await page.context().newPage();
  await crash(page);
  await enter(next);
  await offer(next).waitFor();
});

test("a home that can't be kept any more is there after signing in again, and can be saved", async () => {
  const page = await site.visitor();
  let token = "";
  page.on("request", (request) => { token = request.headers().token ?? token; });
  await enter(page);
  await buildRoom(page);
  await page.evaluate(REFUSALS["without room"]);
  await page.request.post("/api/users/logout", { headers: { token }, form: { email: OWNER.email } });

  await choose(page, "Guardar");
  await page.getByRole("dialog").getByRole("textbox").fill("Desván");
  await page.keyboard.press("Enter");
  await button(page, "Iniciar sesión").click();
  await signIn(page, OWNER);
  await page.getByText("Este navegador no guarda copias").waitFor();
  await button(page, "Aceptar").click();
  await choose(page, "Guardar");
  await page.getByText("Guardado", { exact: true }).waitFor();
  await page.getByText("Desván", { exact: true }).waitFor();
});
