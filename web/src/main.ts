// Loads the program that the page names and runs it, frame by frame.
import { hideLoading, loadAgain, showProblem, showProgress, speakLanguage } from "./loading.ts";
import { hideNotice, showNotice } from "./notice.ts";
import { texts } from "./services/texts.ts";

class Problem extends Error {}

const PATIENCE = 15;  // seconds in which nothing arrives

const script = document.querySelector<HTMLScriptElement>("script[data-program]")!;
const programName = script.dataset.program!;
const programSize = Number(script.dataset.size);

// What the application can't do without. Chrome and Edge have all of it since 105, Firefox since 121, Safari since 16.4.
const isNewEnough = () => typeof WebAssembly === "object" && "Exception" in WebAssembly &&
  "adoptedStyleSheets" in document && CSS.supports("selector(:has(a))");

function checkBrowser(): void {
  if (!isNewEnough()) throw new Problem(texts.noProgram);
  const context = document.createElement("canvas").getContext("webgl2");
  if (!context) throw new Problem(texts.noGraphics);
  context.getExtension("WEBGL_lose_context")?.loseContext();  // browsers allow only a few at a time
}

let silence = 0;  // seconds since something has arrived

async function tooLongSilence(): Promise<never> {
  while (silence++ < PATIENCE) await new Promise((resolve) => setTimeout(resolve, 1000));
  throw new Error("Nothing arrives any more");
}

async function arrival<T>(part: Promise<T>): Promise<T> {
  const arrived = await part;
  silence = 0;
  return arrived;
}

// Compiled while it is still arriving.
async function download(): Promise<WebAssembly.Module> {
  const answer = await fetch(`/${programName}.wasm`);
  if (!answer.ok) throw new Error(`The program's download was answered with ${answer.status}`);
  let received = 0;
  const counted = answer.body!.pipeThrough(new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, rest) {
      received += chunk.length;
      silence = 0;
      showProgress(received / programSize);
      rest.enqueue(chunk);
    },
  }));
  return WebAssembly.compileStreaming(new Response(counted, { headers: { "Content-Type": "application/wasm" } }));
}

const isSecondTry = () =>
  performance.getEntriesByType("navigation").some((entry) => (entry as PerformanceNavigationTiming).type === "reload");

async function start(): Promise<void> {
  speakLanguage();
  checkBrowser();
  const application = arrival(import("./application.ts"));
  const ground = application.then(({ prepare }) => prepare());
  ground.catch(() => {});  // until it is waited for
  const parts = Promise.all([download(), application, arrival(import(`/${programName}.js`))]);
  const [module, { run }, loader] = await Promise.race([parts, tooLongSilence()]).catch(async (error) => {
    console.error(error);
    if (!isSecondTry()) return loadAgain();
    throw new Problem(texts.noConnection);
  });
  await run(await ground, module, loader.default, {
    onStarted: hideLoading, onStopped: () => showProblem(texts.stopped),
    onPictureLost: () => showNotice(texts.noPicture), onPictureBack: hideNotice,
  });
}

start().catch((error) => {
  console.error(error);
  showProblem(error instanceof Problem ? error.message : texts.stopped);
});
