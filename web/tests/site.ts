// The whole product for a test: the built site, served by a local cloud of its own, in a real browser.
import { type ChildProcess, spawn } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";

const BUILD = new URL("../../build/", import.meta.url).pathname;

export class Site {
  private constructor(
    readonly address: string, private readonly browser: Browser, private readonly cloud: ChildProcess,
    private readonly data: string) {}

  // `options` are further ones for the cloud, which comes from the preset's build. The pages are those of the product,
  // or the ones of "test-site".
  static async open(preset = "release", options: string[] = [], pages = "site"): Promise<Site> {
    const data = await mkdtemp(join(tmpdir(), "zelmora-"));
    const cloud = spawn(join(BUILD, preset, "cloud/cloud"),
      ["--port", "0", "--data", data, "--web", join(BUILD, "web/web", pages), ...options],
      { stdio: ["ignore", "pipe", "inherit"] });
    const address = await new Promise<string>((resolve, reject) => {
      let said = "";
      cloud.stdout.on("data", (text) => {
        const ready = /Ready: (\S+)/.exec(said += text);
        if (ready) resolve(ready[1]);
      });
      cloud.on("error", reject);
      cloud.on("exit", (code) => reject(new Error(`The cloud ended with ${code}: ${said}`)));
    });
    const browser = await chromium.launch({
      executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium",
      args: ["--disable-background-networking", "--disable-component-update", "--disable-sync"],
    });
    return new Site(address, browser, cloud, data);
  }

  // A visitor who has never been here before.
  async visitor(options: BrowserContextOptions = {}): Promise<Page> {
    const context = await this.browser.newContext({ baseURL: this.address, locale: "es-ES", ...options });
    context.setDefaultTimeout(120_000);  // where all tests draw at once, without a graphics card, a home opens slowly
    return context.newPage();
  }

  // An editor that stays open goes on drawing, which slows down the tests after it.
  async seeOff(): Promise<void> {
    await Promise.all(this.browser.contexts().map((visitor) => visitor.close()));
  }

  async close(): Promise<void> {
    await this.browser.close();
    const ended = new Promise((resolve) => this.cloud.once("exit", resolve));
    this.cloud.kill();
    await ended;
    await rm(this.data, { recursive: true });
  }
}

// The next line in the page's console that begins like this, without that beginning.
export async function consoleLine(page: Page, start: string): Promise<string> {
  const message = await page.waitForEvent("console", (line) => line.text().startsWith(start));
  return message.text().slice(start.length);
}
