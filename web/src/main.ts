// Loads the program that the page names and runs it, frame by frame.
import { hideLoading, showProblem, showProgress, speakLanguage } from "./loading.ts";
import { texts } from "./services/texts.ts";

class Problem extends Error {}

const script = document.querySelector<HTMLScriptElement>("script[data-program]")!;
const programName = script.dataset.program!;
const programSize = Number(script.dataset.size);

function checkBrowser(): void {
  if (typeof WebAssembly !== "object" || !("Exception" in WebAssembly)) throw new Problem(texts.noProgram);
  const context = document.createElement("canvas").getContext("webgl2");
  if (!context) throw new Problem(texts.noGraphics);
  context.getExtension("WEBGL_lose_context")?.loseContext();  // browsers allow only a few at a time
}

// Compiled while it is still arriving.
async function download(): Promise<WebAssembly.Module> {
  const answer = await fetch(`/${programName}.wasm`);
  if (!answer.ok) throw new Error(`The program's download was answered with ${answer.status}`);
  let received = 0;
  const counted = answer.body!.pipeThrough(new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, rest) {
      received += chunk.length;
      showProgress(received / programSize);
      rest.enqueue(chunk);
    },
  }));
  return WebAssembly.compileStreaming(new Response(counted, { headers: { "Content-Type": "application/wasm" } }));
}

async function start(): Promise<void> {
  speakLanguage();
  checkBrowser();
  const loading = Promise.all([download(), import("./application.ts"), import(`/${programName}.js`)]);
  const [module, application, loader] = await loading.catch((error) => {
    console.error(error);
    throw new Problem(texts.noConnection);
  });
  await application.run(module, loader.default, { onStarted: hideLoading, onStopped: () => showProblem(texts.stopped) });
}

start().catch((error) => {
  console.error(error);
  showProblem(error instanceof Problem ? error.message : texts.stopped);
});
