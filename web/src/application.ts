// The running program: one call a frame, and word of what happens to the page.
import { Drawing } from "./drawing/drawing.ts";
import { qualityNamed } from "./drawing/quality.ts";
import { Page } from "./page.ts";
import { Program } from "./program.ts";
import { followBack } from "./services/back.ts";
import { culture } from "./services/device.ts";
import { soon } from "./services/soon.ts";
import { Storage } from "./services/storage.ts";

export interface Events {
  onStarted(): void;
  onStopped(): void;
  onPictureLost(): void;  // the scene can't be seen until the browser gives it back
  onPictureBack(): void;
}

// What the compiler's loader exports: it starts the program and fills the object with what the program offers.
type Loader = (settings: object) => Promise<unknown>;

const HIDDEN_FRAME_DELAY = 1000;  // milliseconds; browsers allow a hidden page no more
// Where nothing has happened for a while, the program only looks at its clocks now and then.
const CALM_AFTER = 2000, CALM_FRAME_DELAY = 250;
const STAYS_AFTER = 1000;  // a page that is still there then wasn't closed

interface Ground { program: Program; storage: Storage; drawing: Drawing }

// What takes its time and doesn't need the program, which is still on its way.
export async function prepare(): Promise<Ground> {
  const storage = Storage.open(), program = new Program();
  culture();  // browsers look up how people write numbers and dates, which takes a while the first time
  const canvas = document.createElement("canvas");
  document.getElementById("application")!.append(canvas);
  const drawing = new Drawing(canvas, program, qualityNamed(new URLSearchParams(location.search).get("quality")));
  return { program, storage: await storage, drawing };
}

export async function run({ program, storage, drawing }: Ground, module: WebAssembly.Module, load: Loader, events: Events): Promise<void> {
  const page = new Page(program, storage, drawing, document.getElementById("application")!);
  drawing.canvas.addEventListener("webglcontextlost", events.onPictureLost);
  drawing.canvas.addEventListener("webglcontextrestored", events.onPictureBack);
  let running = true;

  // The program's state is unknown after an error that it did not catch, so it gets no further call.
  const stop = (error: unknown) => {
    if (!running) return;
    running = false;
    console.error(error);
    storage.flush();
    events.onStopped();
  };

  await load(Object.assign(program.exports, {
    page,
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      WebAssembly.instantiate(module, imports).then(done).catch(stop);
      return {};
    },
    onAbort: stop,
  }));

  let lastFrame = -Infinity, rate = 0;
  const showFrame = (now: number) => {
    if (!running) return;
    isDozing = false;
    // Half a millisecond of tolerance: a 60 Hz screen must not miss every second frame of 60.
    if (!rate || now - lastFrame >= 1000 / rate - 0.5) {
      // Counted from when it was due, so that the rate holds on average on any screen.
      lastFrame = rate ? Math.max(lastFrame + 1000 / rate, now - 1000 / rate) : now;
      try {
        rate = program.exports._ShowFrame();
      } catch (error) {
        return stop(error);
      }
    }
    next();
  };
  let latestNews = performance.now(), isDozing = false;
  let cancelNext = () => {};
  const wait = (delay: number) => {
    const timer = setTimeout(() => showFrame(performance.now()), delay);
    cancelNext = () => clearTimeout(timer);
  };
  const next = () => {
    cancelNext();
    isDozing = !document.hidden && performance.now() - latestNews > CALM_AFTER;
    // A hidden page shows nothing, but answers from servers and work in progress go on.
    if (document.hidden) return wait(HIDDEN_FRAME_DELAY);
    if (isDozing) return wait(CALM_FRAME_DELAY);
    const request = requestAnimationFrame(showFrame);
    cancelNext = () => cancelAnimationFrame(request);
  };
  program.onNews = () => {
    latestNews = performance.now();
    if (isDozing) next();
  };
  // Safari opens files, other pages and the clipboard only while it deals with a press: so whatever a press leads to
  // happens within it. Two frames, since a slow one sees a finger come before it sees it go.
  for (const type of ["touchend", "mouseup", "click"]) addEventListener(type, () => {
    lastFrame = -Infinity;
    showFrame(performance.now());
  });
  // A key may write into what has the focus, which must not move before: its frame comes right after.
  addEventListener("keydown", next);

  const tell = (what: () => void) => {
    if (!running) return;
    try {
      what();
    } catch (error) {
      stop(error);
    }
    storage.flush();
  };
  document.addEventListener("visibilitychange", () => {
    tell(() => program.exports._Pause(document.hidden));
    if (!document.hidden) return next();
    cancelNext();
    cancelNext = soon(() => showFrame(performance.now())).cancel;
  });
  // Until then texts stand in the system's font, which takes other room.
  document.fonts.addEventListener("loadingdone", () => tell(() => program.exports._FontsArrived()));
  // All in one: the browser drops a transaction that has to wait for another one when the page is gone.
  const putAside = () => {
    program.exports._Pause(true);
    program.exports._ShowFrame();
  };
  // On a slow computer the browser may end the page before it hears of "pagehide".
  addEventListener("beforeunload", () => {
    tell(putAside);
    setTimeout(() => tell(() => program.exports._Pause(document.hidden)), STAYS_AFTER);
  });
  addEventListener("pagehide", (event) => tell(() => {
    putAside();
    if (!event.persisted) program.exports._Quit();
  }));

  // People have come back to the page, and the browser has kept it as it was, but for its picture.
  addEventListener("pageshow", ({ persisted }) => {
    if (!persisted) return;
    storage.goOn();
    drawing.drawAgain();
  });

  followBack(() => {
    let hasLeft = false;
    tell(() => hasLeft = program.exports._LeaveOne());
    return hasLeft;
  });

  showFrame(performance.now());
  if (running) events.onStarted();
}
