// What a page's longest task consists of: the program's functions and the page's, by the time that they took.
import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";

const SYMBOLS = new URL("../../build/web/web/editor.js.symbols", import.meta.url).pathname;
const INTERVAL = 250;     // microseconds between looks at what is running
const LEAST_SHARE = 0.03;  // of the task, to be worth a line

interface Node { id: number; callFrame: { functionName: string }; children?: number[] }
interface Profile { nodes: Node[]; samples: number[]; timeDeltas: number[] }

// The program's functions have numbers in a profile.
async function readNames(): Promise<(name: string) => string> {
  const lines = (await readFile(SYMBOLS, "utf8")).split("\n").map((line) => line.split(/:(.*)/s));
  const names = new Map(lines.map(([number, name]) => [`wasm-function[${number}]`, name]));
  const plain = (name: string) => name.replace(/\\([0-9a-f]{2})/g, (_, code) => String.fromCharCode(parseInt(code, 16)));
  return (name) => plain(names.get(name) ?? (name || "(anonymous)"));
}

export async function profile<T>(page: Page, action: () => Promise<T>): Promise<T> {
  const session = await page.context().newCDPSession(page);
  await session.send("Profiler.enable");
  await session.send("Profiler.setSamplingInterval", { interval: INTERVAL });
  await session.send("Profiler.start");
  const result = await action();
  const { profile } = await session.send("Profiler.stop");
  await session.detach();
  describe(profile as Profile, await readNames());
  return result;
}

// The longest stretch of samples between which the page never rested. Being watched leaves much to tidy up after it.
function longestTask({ nodes, samples, timeDeltas }: Profile): { begin: number; end: number; time: number } {
  const called = (names: RegExp) => new Set(nodes.filter(({ callFrame }) => names.test(callFrame.functionName)).map(({ id }) => id));
  const resting = called(/^\((idle|program|root)\)$/), tidying = called(/^\(garbage collector\)$/);
  let longest = { begin: 0, end: 0, time: 0 }, begin = 0, time = 0;
  samples.forEach((sample, i) => {
    if (resting.has(sample)) {
      begin = i + 1;
      time = 0;
      return;
    }
    if (!tidying.has(sample)) time += timeDeltas[i + 1] ?? 0;
    if (time > longest.time) longest = { begin, end: i + 1, time };
  });
  return longest;
}

function describe(profile: Profile, nameOf: (name: string) => string): void {
  const task = longestTask(profile), own = new Map<number, number>();
  for (let i = task.begin; i < task.end; i++) {
    const node = profile.samples[i];
    own.set(node, (own.get(node) ?? 0) + (profile.timeDeltas[i + 1] ?? 0));
  }
  const nodes = new Map(profile.nodes.map((node) => [node.id, node]));
  const total = (node: Node): number =>
    (node.children ?? []).reduce((sum, child) => sum + total(nodes.get(child)!), own.get(node.id) ?? 0);
  const print = (node: Node, depth: number): void => {
    const time = total(node);
    if (time < LEAST_SHARE * task.time) return;
    const self = own.get(node.id) ?? 0;
    console.error(`${(time / 1000).toFixed(1).padStart(9)} ms ${self > LEAST_SHARE * task.time ? `(${(self / 1000).toFixed(1)}) ` : ""}` +
      `${" ".repeat(depth)}${nameOf(node.callFrame.functionName).slice(0, 150)}`);
    for (const child of (node.children ?? []).map((id) => nodes.get(id)!).sort((a, b) => total(b) - total(a))) print(child, depth + 1);
  };
  print(profile.nodes[0], 0);
}
