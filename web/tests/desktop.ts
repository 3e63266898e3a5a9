// A desktop browser as people use it: a window, a mouse and keys, on a screen that nobody needs to look at. What the
// window shows is told by a script in its pages.
import { type ChildProcess, execFile, spawn } from "node:child_process";
import { EventEmitter, on, once } from "node:events";
import { copyFile, mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import type { Readable } from "node:stream";
import { json } from "node:stream/consumers";
import type { TestContext } from "node:test";
import { setTimeout as pause } from "node:timers/promises";
import { promisify } from "node:util";
import { Proxy } from "./proxy.ts";

const PATIENCE = 120_000;  // milliseconds, of which a busy computer needs many

const BROWSERS = {
  Firefox: "firefox-esr --kiosk --profile ~/.profile",
  WebKit: "/usr/lib/*/webkit2gtk-4.1/MiniBrowser --full-screen",
};
const FIREFOX_SETTINGS = `
user_pref("webgl.force-enabled", true);
user_pref("datareporting.policy.dataSubmissionEnabled", false);  // or it opens a page about that
user_pref("privacy.exposeContentTitleInWindow", false);  // xdotool can't read all titles
`;
const ELSEWHERE = "/elsewhere", RETURN = "/return";  // a page from where people go back, and when they do
const FILE_DIALOG = "^(File Upload|Select File)";

interface Control { name: string | null; value: string; x: number; y: number }
interface View {
  address: string;
  text: string;
  controls: Control[];
  focused?: string | null;
  hovered?: string | null;
  isGoingOn: boolean;  // as other pages know it
}

// Runs in the pages. Controls are those that can be pressed: they stand still, and nothing is in front of them.
function tellView(): void {
  const places = new Map<Element, string>();
  const look = async () => {
    const controls = [...document.querySelectorAll<HTMLInputElement>(".control:enabled")].flatMap((control) => {
      const box = control.getBoundingClientRect();
      const x = Math.round(box.x + box.width / 2), y = Math.round(box.y + box.height / 2);
      const place = `${x} ${y}`, standsStill = places.get(control) === place;
      places.set(control, place);
      if (!standsStill || document.elementFromPoint(x, y) !== control) return [];
      return [{ name: control.ariaLabel, value: control.value, x, y }];
    });
    const view = {
      address: location.href,
      text: document.body.innerText,
      controls,
      focused: document.activeElement?.ariaLabel,
      hovered: document.querySelector(".control:hover")?.ariaLabel,
      isGoingOn: (await navigator.locks.query()).held!.length > 0,
    };
    const answer = await fetch("/view", { method: "POST", body: JSON.stringify(view) });
    if (answer.headers.has("Next")) location.href = answer.headers.get("Next")!;
  };
  setInterval(() => requestAnimationFrame(() => void look()), 200);  // a page behind another one has no frames
}

type Answer<Found> = Found | false | undefined;

export class Desktop {
  private readonly views = new EventEmitter<{ view: [View] }>();
  private readonly processes: ChildProcess[] = [];
  private lastView?: View;
  private next = "";  // where the page is to go
  private environment: NodeJS.ProcessEnv = {};
  private complaints = "";

  private constructor(private readonly browser: keyof typeof BROWSERS, private readonly home: string) {}

  // Shows the editor of the cloud at that address, for as long as the test lasts.
  static async open(browser: keyof typeof BROWSERS, cloud: string, test: TestContext): Promise<Desktop> {
    const desktop = new Desktop(browser, await mkdtemp(join(tmpdir(), "zelmora-")));
    test.after(() => desktop.close());
    const proxy = await Proxy.before(cloud, test);
    proxy.script = "/tell-view.js";
    proxy.answers.set(proxy.script, (_, answer) => answer.end(`(${tellView})()`));
    proxy.answers.set("/view", (asked, answer) => {
      const show = (view: unknown) => desktop.views.emit("view", view as View);
      if (desktop.next) answer.setHeader("Next", desktop.next);
      json(asked).then(show, () => {}).finally(() => answer.end());  // a page that closes says no more
    });
    proxy.answers.set(ELSEWHERE, (_, answer) => {
      answer.setHeader("Content-Type", "text/html").end(`<script>fetch("${RETURN}").then(() => history.back())</script>`);
    });
    proxy.answers.set(RETURN, (_, answer) => {
      desktop.next = "";
      setTimeout(() => answer.end(), 1000);  // browsers keep no page that was left at once
    });
    await desktop.startScreen();
    await desktop.startBrowser(`${proxy.address}/?quality=plain`);
    return desktop;
  }

  private async startScreen(): Promise<void> {
    const screen = spawn("Xvfb", ["-displayfd", "3", "-screen", "0", "1100x900x24", "-fbdir", this.home],
      { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    this.processes.push(screen);
    const [number] = await once(screen.stdio[3] as Readable, "data");
    // Nothing of the desktop that the test may have been started from.
    this.environment = {
      PATH: process.env.PATH, HOME: this.home, DISPLAY: `:${String(number).trim()}`, DBUS_SESSION_BUS_ADDRESS: "disabled:",
    };
  }

  private async startBrowser(address: string): Promise<void> {
    await mkdir(join(this.home, ".profile"));
    await writeFile(join(this.home, ".profile/user.js"), FIREFOX_SETTINGS);
    const browser = spawn(`${BROWSERS[this.browser]} '${address}'`,
      { shell: true, detached: true, env: this.environment, stdio: ["ignore", "ignore", "pipe"] });
    this.processes.push(browser);
    browser.stderr.on("data", (text) => this.complaints += text);
    await this.until("its first page", () => true);
    await this.hand("search", "--onlyvisible", "--name", ".", "windowsize", "100%", "100%");
  }

  private async close(): Promise<void> {
    const [screen, browser] = this.processes;
    try {
      if (browser) process.kill(-browser.pid!, "SIGKILL");  // with the processes that it has started
    } catch {
      // It has ended by itself.
    }
    screen?.kill();
    await rm(this.home, { recursive: true, maxRetries: 10 });
  }

  // Mouse and keys.
  private async hand(...commands: string[]): Promise<void> {
    await promisify(execFile)("xdotool", commands, { env: this.environment });
  }

  // Looks until it finds what people wait for.
  private async until<Found>(what: string, look: (view: View) => Answer<Found> | Promise<Answer<Found>>): Promise<Found> {
    const patience = AbortSignal.timeout(PATIENCE);
    try {
      for await (const [view] of on(this.views, "view", { signal: patience })) {
        this.lastView = view;
        const found = await look(view);
        if (found) return found;
      }
    } catch (error) {
      if (!patience.aborted) throw error;
    }
    throw new Error(`${this.browser} doesn't show ${what}, but ${JSON.stringify(this.lastView) ?? this.complaints}`);
  }

  // A text or a control. Answers the address of the page where it is.
  see(what: string): Promise<string> {
    return this.until(`"${what}"`, ({ address, text, controls }) =>
      (text.includes(what) || controls.some(({ name }) => name === what)) && address);
  }

  // Red, green and blue of a place on the screen.
  async seeColor(what: string, x: number, y: number, isRight: (color: number[]) => boolean): Promise<void> {
    await this.until(what, async () => {
      const screen = await readFile(join(this.home, "Xvfb_screen0"));
      const [header, line, colors] = [0, 12, 19].map((word) => screen.readUInt32BE(4 * word));
      const start = header + 12 * colors + y * line + 4 * x;
      return isRight([...screen.subarray(start, start + 3)].reverse());
    });
  }

  // Follows a link, and comes here again by the browser's "back".
  async leaveAndComeBack(): Promise<void> {
    this.next = ELSEWHERE;
    await this.until("the page again", ({ isGoingOn }) => !this.next && isGoingOn);
  }

  async press(name: string): Promise<void> {
    await this.until(`"${name}" under the mouse`, async ({ controls, hovered }) => {
      const control = controls.find((one) => one.name === name);
      if (control && hovered === name) return true;
      if (control) await this.hand("mousemove", `${control.x}`, `${control.y}`);
    });
    await this.hand("click", "1");
  }

  async pressAt(x: number, y: number): Promise<void> {
    await this.hand("mousemove", `${x}`, `${y}`, "click", "1");
  }

  async type(field: string, text: string): Promise<void> {
    await this.goTo(field);
    await this.hand("type", text);
    await this.until(`"${text}"`, ({ controls }) => controls.some(({ name, value }) => name === field && value === text));
  }

  // Answers what is there then.
  async paste(field: string): Promise<string> {
    await this.goTo(field);
    await this.hand("key", "ctrl+v");
    return this.until("what was copied", ({ controls }) => controls.find(({ name }) => name === field)?.value);
  }

  // Keys may be quicker than a click before them.
  private async goTo(field: string): Promise<void> {
    await this.press(field);
    await this.until(`the cursor in "${field}"`, ({ focused }) => focused === field);
  }

  async closePage(): Promise<void> {
    await this.hand("key", "ctrl+w");
  }

  // The control asks for the file, which is the last one in the home folder, after those that browsers make there.
  async choose(file: string, control: string): Promise<void> {
    await copyFile(file, join(this.home, basename(file)));
    await this.press(control);
    // False when there is no dialog.
    const inDialog = (...keys: string[]) =>
      this.hand("search", "--onlyvisible", "--name", FILE_DIALOG, "key", "--window", "0", ...keys)
        .then(() => true, () => false);
    await this.until("its list of files", () => inDialog("alt+Home"));
    await this.until("the editor without it", async () => {
      await pause(1000);  // folders take their time to open
      return !await inDialog("End", "Return");
    });
  }
}
