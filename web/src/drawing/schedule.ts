// When something is drawn. There is always one of these states:
//
//   change ──▶ Due ─────────────▶ Shown ──rest──▶ Refining ──nothing better──▶ Refined
//               └──▶ Preparing ──▶┘                ▲    ▼
//                                                  Better
//
// In all but Shown and Refined each frame does one step. Every change leads back to the beginning.

export enum State {
  Due,        // a picture of what has changed
  Preparing,  // it asks for more than one frame has time for: people see the picture before
  Shown,      // and something may change soon
  Refining,   // nothing has: there is time to make the picture better
  Better,     // than what is shown
  Refined,
}

export enum Progress { None, Some, Better }  // the last shows with the next picture

export interface Steps {
  show(isWaiting: boolean): boolean;  // the picture, or does a step towards it, or one more: false then
  refine(): Progress;  // by a step
  enter(state: State): void;
}

const REST = 250;      // milliseconds without a change before the picture is refined
const LONG_FRAME = 20;  // milliseconds before its step
const AHEAD = 2;       // steps that the GPU may still work on while the next one begins
const PATIENCE = { picture: 1, better: 10 };  // long frames that a step leaves to others

const isFrameLong = () => performance.now() - (document.timeline.currentTime as number) > LONG_FRAME;

export class Schedule {
  private state = State.Refined;
  private next = 0;  // the frame that is asked for
  private rest: ReturnType<typeof setTimeout> | undefined;
  private spent: unknown;  // the frame that has no time left
  private putOff = 0;  // frames since the last step
  private readonly unfinished: WebGLSync[] = [];  // the ends of steps that the GPU still works on

  constructor(private readonly gl: WebGL2RenderingContext, private readonly steps: Steps) {}

  // The picture follows before the browser shows the page.
  change(): void {
    if (this.isWaitedFor) return;
    clearTimeout(this.rest);
    cancelAnimationFrame(this.next);
    this.enter(State.Due);
    queueMicrotask(() => this.step());
  }

  // For a GPU that has forgotten everything.
  beginAnew(): void {
    this.unfinished.length = 0;
    this.change();
  }

  // Frames have time for one picture, and something else has just drawn one.
  spendFrame(): void { this.spent = document.timeline.currentTime; }

  get isWaitedFor(): boolean { return this.state === State.Due || this.state === State.Preparing; }

  // The GPU must be almost done with the last steps: they would only pile up, and what people do next would wait for all of
  // them. After a long frame the picture comes with the next one, and what makes it better later: on a busy machine all are long.
  private step(): void {
    const isPutOff = isFrameLong() && this.putOff++ < (this.isWaitedFor ? PATIENCE.picture : PATIENCE.better);
    if (isPutOff || this.spent === document.timeline.currentTime || this.isBehind()) this.waitForFrame();
    else this.work();
  }
  private waitForFrame(): void { this.next = requestAnimationFrame(() => this.step()); }

  private work(): void {
    const { state } = this;
    this.putOff = 0;
    let next = this.state = State.Refined;  // if something goes wrong, nobody waits for more, and the next change begins anew
    try {
      next = this.after(state);
    } finally {
      this.enter(next);
      this.noteEnd();
    }
  }
  private after(state: State): State {
    if (state === State.Refining) return [State.Refined, State.Refining, State.Better][this.steps.refine()];
    if (!this.steps.show(state === State.Preparing)) return state === State.Better ? state : State.Preparing;
    this.spendFrame();
    return state === State.Better ? State.Refining : State.Shown;
  }

  private enter(state: State): void {
    this.state = state;
    this.steps.enter(state);
    if (state === State.Shown) this.rest = setTimeout(() => this.enter(State.Refining), REST);
    else if (state !== State.Due && state !== State.Refined) this.waitForFrame();
  }

  private isBehind(): boolean {
    const { gl, unfinished } = this;
    while (unfinished.length && gl.getSyncParameter(unfinished[0], gl.SYNC_STATUS) === gl.SIGNALED) gl.deleteSync(unfinished.shift()!);
    return unfinished.length > (this.state === State.Preparing ? 0 : AHEAD);
  }
  private noteEnd(): void {
    const end = this.gl.fenceSync(this.gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    if (end) this.unfinished.push(end);
    this.gl.flush();
  }
}
