// From the sign-in to a saved home with a sofa in it, by somebody who has no mouse and sees nothing: only keys, and what
// assistive technology reads out.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { CDPSession, Page } from "playwright-core";
import { OWNER } from "./person.ts";
import { Site } from "./site.ts";

const PATIENCE = 60_000;  // milliseconds, of which a busy computer needs many

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

class Listener {
  private constructor(private readonly page: Page, private readonly reader: CDPSession) {}

  static async at(page: Page): Promise<Listener> {
    return new Listener(page, await page.context().newCDPSession(page));
  }

  // Role and name of what has the focus.
  async focused(): Promise<string> {
    const { result } = await this.reader.send("Runtime.evaluate", { expression: "document.activeElement" });
    const { nodes: [node] } = await this.reader.send("Accessibility.getPartialAXTree",
      { objectId: result.objectId, fetchRelatives: false });
    return `${node.role?.value} ${node.name?.value}`;
  }

  // With Tab, as often as it takes.
  async goTo(what: RegExp): Promise<void> {
    const heard = new Set<string>();
    for (const end = Date.now() + PATIENCE; Date.now() < end; await this.page.keyboard.press("Tab")) {
      const now = await this.focused();
      if (what.test(now)) return;
      heard.add(now);
    }
    assert.fail(`Tab doesn't lead to ${what}, only to ${[...heard].join(", ")}`);
  }

  // Every button of this road takes the focus somewhere else, where people wait for it to arrive.
  async press(what: RegExp): Promise<void> {
    await this.goTo(what);
    const pressed = await this.focused();
    await this.page.keyboard.press("Enter");
    let before = pressed, now = pressed;
    for (const end = Date.now() + PATIENCE; now === pressed || now !== before;) {
      assert.ok(Date.now() < end, `${pressed} keeps the focus`);
      await this.page.waitForTimeout(300);
      [before, now] = [now, await this.focused()];
    }
  }

  async type(field: RegExp, text: string): Promise<void> {
    await this.goTo(field);
    await this.page.keyboard.type(text);
  }

  // All texts in their order.
  private async read(): Promise<string> {
    const { nodes } = await this.reader.send("Accessibility.getFullAXTree");
    const known = new Map(nodes.map((node) => [node.nodeId, node]));
    const textsOf = (id: string): string[] => {
      const node = known.get(id);
      return node?.role?.value === "StaticText" ? [node.name?.value] : (node?.childIds ?? []).flatMap(textsOf);
    };
    return textsOf(nodes[0].nodeId).join(" ");
  }

  // Until it is there to be read.
  async hear(what: RegExp): Promise<void> {
    let text = "";
    for (const end = Date.now() + PATIENCE; Date.now() < end; await this.page.waitForTimeout(100)) {
      text = await this.read();
      if (what.test(text)) return;
    }
    assert.fail(`Nobody says ${what}, only: ${text}`);
  }
}

test("a home is furnished and saved by keyboard and ear", async () => {
  const page = await site.visitor({ viewport: { width: 1120, height: 600 } });  // quickly drawn
  await page.goto("/?quality=plain");
  const user = await Listener.at(page);
  await user.type(/^textbox E-mail/, OWNER.email);
  await user.type(/^textbox Contraseña/, OWNER.password);
  await page.keyboard.press("Enter");
  await user.press(/^button 4 . 3 m/);

  for (const entry of [/^button Catálogo/, /^button Salón/, /^button Sofás/, /^button Sofá Alba/, /^button Colocar/])
    await user.press(entry);

  await user.press(/^button Carrito: 1/);
  await user.hear(/Sofá Alba.* ([1-9][\d.,]*) ?€.* Total \1/);
  await page.keyboard.press("Escape");

  await user.press(/^button Menú/);
  await user.press(/^button Guardar$/);
  await user.type(/^textbox Nombre/, "Mi salón");
  await page.keyboard.press("Enter");
  await user.hear(/Mi salón Guardado/);
});
