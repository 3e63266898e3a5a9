// Draws the engine's scene into a canvas: at once when something changes, then better and better while nothing does.
import * as THREE from "three";
import type { Memory } from "../program.ts";
import { pixelRatio } from "../services/screen.ts";
import { Accumulation } from "./accumulation.ts";
import { Adaptation, type Sight, sightIn } from "./adaptation.ts";
import { readCommands, type Receiver } from "./commands.ts";
import { Culling } from "./culling.ts";
import { jitterOf } from "./jitter.ts";
import { Outlines } from "./outlines.ts";
import { type Area, Painter } from "./painter.ts";
import { type Picture, planPicture } from "./picture.ts";
import { Preparation } from "./preparation.ts";
import { Pace, type Quality, type Tier, TIERS, usualQuality } from "./quality.ts";
import { Reflections } from "./reflections.ts";
import { SceneCopy } from "./scene_copy.ts";
import { Progress, Schedule, State } from "./schedule.ts";
import { Shadows } from "./shadows.ts";
import { Thing } from "./things.ts";
import { likeCanvas, shaderOf, SmallReflector } from "./three_inside.ts";
import { View } from "./view.ts";

const LONGEST_STEP = 12, SHORTEST_STEP = 3;  // milliseconds of getting ready for a better picture
const BY_WINDOWS = 1.3;  // how many times as bright rooms are whose windows cast shadows
const SMOOTH = 4;  // samples of each pixel, at the edges of things

const endOfStep = (begin = performance.now()) => Math.max(begin + LONGEST_STEP, performance.now() + SHORTEST_STEP);

export class Drawing {
  readonly stats = { pictures: 0, calls: 0, triangles: 0, milliseconds: 0, quality: "high" as Quality, isRefined: false };

  private readonly renderer: THREE.WebGLRenderer;
  private readonly copy: SceneCopy;
  private readonly culling: Culling;
  private readonly shadows: Shadows;
  private readonly painter: Painter;
  private readonly preparation: Preparation;
  private readonly reflections: Reflections;
  private readonly outlines: Outlines;
  private readonly eyes = new Adaptation();
  private readonly schedule: Schedule;
  private readonly pace = new Pace(() => this.lowerQuality());
  private tier: Tier;
  private accumulation: Accumulation | undefined;
  private isSharp = false;  // with all pixels of a dense screen, where the processor draws

  // With a quality of its own it stays at that, however slow it gets.
  constructor(readonly canvas: HTMLCanvasElement, private readonly memory: Memory, private readonly wanted?: Quality) {
    this.stats.quality = wanted ?? usualQuality();
    const tier = this.tier = TIERS[this.stats.quality];
    const renderer = this.renderer = new THREE.WebGLRenderer({ canvas, antialias: true, powerPreference: "high-performance" });
    renderer.autoClear = false;
    renderer.info.autoReset = false;
    // Another shader takes longer than anything else between two things.
    const shaderFor = ({ material }: { material: THREE.Material }) => shaderOf(renderer, material)?.id ?? 0;
    renderer.setOpaqueSort((a, b) => a.groupOrder - b.groupOrder || a.renderOrder - b.renderOrder ||
      shaderFor(a) - shaderFor(b) || a.material.id - b.material.id || a.z - b.z || a.id - b.id);
    this.schedule = new Schedule(renderer.getContext() as WebGL2RenderingContext, {
      show: (isWaiting) => this.show(isWaiting), refine: () => this.refine(), enter: (state) => this.enter(state),
    });
    const reflector = tier.reflections < 256 ? new SmallReflector(renderer, tier.reflections) : new THREE.PMREMGenerator(renderer);
    const copy = this.copy = new SceneCopy(renderer, reflector, tier, () => this.change());
    const culling = this.culling = new Culling(copy);
    const shadows = this.shadows = new Shadows(renderer, copy, culling, tier);
    this.painter = new Painter(renderer, copy, culling, shadows, tier.occlusion);
    this.preparation = new Preparation(renderer, copy, shadows);
    this.reflections = new Reflections(renderer, reflector, tier.reflections, copy, culling, shadows, this.painter, this.preparation);
    this.outlines = new Outlines(renderer, copy, culling);

    new ResizeObserver(() => this.resize()).observe(canvas);
    this.resize();
    canvas.addEventListener("webglcontextrestored", () => {
      copy.drawAllAgain();
      this.stopAccumulating();
      this.schedule.beginAnew();
    });
  }

  // The kinds of compressed textures that the GPU reads: bit n stands for BlockFormat n.
  get blockFormats(): number { return this.copy.textures.blockFormats; }

  // Takes over what the engine tells; the picture follows before the browser shows the page.
  draw(words: Uint32Array): void {
    this.read(words, this.copy);
    this.change();
  }

  // The browser has lost the picture.
  drawAgain(): void { this.change(); }

  get isDue(): boolean { return this.schedule.isWaitedFor; }

  // What a camera sees now, of which the words tell: four bytes a pixel, from the lower left.
  capture(words: Uint32Array, width: number, height: number): Uint8Array {
    const camera = new Thing(0), views: View[] = [];
    this.read(words, { place: (told) => void camera.place(told), camera: (told) => void views.push(new View(camera, told)) });
    return this.take(views[0], width, height);
  }

  private read(words: Uint32Array, receiver: Partial<Receiver>): void {
    const first = words.byteOffset / 4;
    readCommands(this.memory, first, first + words.length, receiver as Receiver);
  }

  private resize(): void {
    this.renderer.setSize(Math.max(this.canvas.clientWidth, 1), Math.max(this.canvas.clientHeight, 1), false);
    this.change();
  }

  private change(): void {
    this.isSharp = false;
    this.stopAccumulating();
    this.schedule.change();
  }

  // What others see of the schedule: the page turns a spinner while people wait, and whoever takes a picture of it waits for
  // the best one.
  private enter(state: State): void {
    this.stats.isRefined = state === State.Refined;
    this.canvas.toggleAttribute("data-waiting", state === State.Preparing);
    this.canvas.toggleAttribute("data-refined", state === State.Refined);
    if (state === State.Shown) this.pace.watch();
    if (state === State.Refined) this.outlines.prepare();
  }

  // One, or one for each eye.
  private get views(): View[] {
    return [...this.copy.views.values()].filter((view) => view.thing.shown).sort((a, b) => a.told.order - b.told.order);
  }
  private get mainView(): View | undefined { return this.views[0]; }

  // --- A picture ---

  // The one on the screen. False while there is more to do first than people should wait for at once: each frame does a step
  // then, and they see the picture before.
  private show(isWaiting = false): boolean {
    const { copy, views, reflections, preparation, shadows } = this, [main] = views;
    if (!main) return true;
    const begin = performance.now();
    copy.settle(main.eye);
    const isLate = !isWaiting && performance.now() > begin + LONGEST_STEP;
    if (!reflections.areReadyFor(main) && (isLate || !reflections.catchFor(main, endOfStep()))) return false;
    if (!copy.farRooms.gather(main, this.renderer.getSize(new THREE.Vector2()).y, endOfStep(begin))) return false;
    this.eyes.lookAt(this.lightFor(main), copy.lights.evening, copy.exposure);
    if (!copy.farRooms.isLargeHome) shadows.soften(main);
    const picture = this.plan(main), seen = this.culling.inSight(main);
    this.painter.light(picture);
    if (!preparation.isReadyFor(seen, main.camera, endOfStep(begin))) return false;
    if (copy.farRooms.isLargeHome && shadows.takeTurn(main, () => this.change())) return false;
    if (this.density !== this.renderer.getPixelRatio()) this.renderer.setPixelRatio(this.density);
    this.paint(picture, seen);
    preparation.noteDrawn(seen);
    this.outlines.draw(views);
    this.stats.milliseconds = performance.now() - begin;
    return true;
  }

  // One for the program, with a camera of its own. The screen stays as it is.
  private take(view: View, width: number, height: number): Uint8Array {
    const { renderer, copy, reflections } = this, pixels = new Uint8Array(width * height * 4);
    copy.settle(view.eye);
    if (!reflections.areReadyFor(view)) reflections.catchFor(view);
    copy.farRooms.gather(view, height, endOfStep(), true);
    this.shadows.soften(view);
    const target = likeCanvas(width, height, SMOOTH), picture = this.plan(view, sightIn(this.lightFor(view), copy.lights.evening, copy.exposure));
    this.painter.paint(picture, view, this.culling.inSight(view), [0, 0, width, height], target);
    renderer.readRenderTargetPixels(target, 0, 0, width, height, pixels);
    target.dispose();
    this.schedule.spendFrame();
    return pixels;
  }

  private plan(view: View, sight: Sight = this.eyes, number?: number): Picture {
    return planPicture(this.copy, view, sight, this.tier, number);
  }

  // That eyes get used to, of the room that a view is in.
  private lightFor(view: View): THREE.Color | undefined {
    const { rooms, leastLight, sky } = this.copy, room = rooms.at(view.eye);
    return room?.usualLight(leastLight, sky.brightness, this.tier.shadows.windows ? BY_WINDOWS : 1);
  }

  // On the canvas: what the main view sees, and the others in the same light.
  private paint(picture: Picture, seen: THREE.Object3D[]): void {
    const { renderer: { info }, views, stats } = this;
    info.reset();
    views.forEach((view, i) => this.painter.paint(picture, view, i ? this.culling.inSight(view) : seen, this.areaOf(view)));
    Object.assign(stats, { pictures: stats.pictures + 1, calls: info.render.calls, triangles: info.render.triangles });
  }

  // The part of the canvas that a view takes, in the canvas's own measure.
  private areaOf({ told: { viewport: [x, y, width, height] } }: View): Area {
    const size = this.renderer.getSize(new THREE.Vector2());
    return [x * size.x, y * size.y, width * size.x, height * size.y];
  }

  // Of the canvas, in pixels a unit of the page. The processor draws all those of a dense screen only once nothing moves.
  private get density(): number { return this.stats.quality === "plain" && !this.isSharp ? 1 : Math.min(pixelRatio(), 2); }

  // --- Better and better while nothing changes ---

  // Does the first of these that there is still to do.
  private refine(): Progress {
    const { mainView } = this;
    if (!mainView) return Progress.None;
    return this.refitFarRooms() || this.soften(mainView) || this.catchLight(mainView) || this.adapt() || this.sharpen() ||
      this.accumulate(mainView) || this.prepareOthers(mainView);
  }

  private refitFarRooms(): Progress {
    const { farRooms } = this.copy;
    if (!farRooms.areUnfit) return Progress.None;
    farRooms.refit(endOfStep());
    return farRooms.areUnfit ? Progress.Some : Progress.Better;
  }

  private soften(view: View): Progress { return this.shadows.soften(view) ? Progress.Better : Progress.None; }

  // Of one room, or a part of it.
  private catchLight(view: View): Progress {
    const { reflections } = this, room = reflections.staleFor(view);
    if (!room) return Progress.None;
    if (!reflections.catch(room, view, endOfStep()) || reflections.staleFor(view)) return Progress.Some;  // nothing new to see yet
    this.stopAccumulating();
    return Progress.Better;
  }

  private adapt(): Progress { return this.eyes.isDone ? Progress.None : Progress.Better; }

  private sharpen(): Progress {
    this.isSharp = true;
    return this.density === this.renderer.getPixelRatio() ? Progress.None : Progress.Better;
  }

  // Adds one picture to the average.
  private accumulate(main: View): Progress {
    const { renderer, tier, views } = this, size = renderer.getDrawingBufferSize(new THREE.Vector2());
    // A dense screen has smooth edges.
    const count = tier.softens ? tier.accumulates : tier.accumulates / renderer.getPixelRatio() ** 2;
    if (count <= 1) return Progress.None;
    if (!this.accumulation?.size.equals(size)) {
      this.stopAccumulating();
      this.accumulation = new Accumulation(renderer, size);
    }
    const { accumulation } = this;
    if (accumulation.count >= count) return Progress.None;
    for (const view of views) view.aim(jitterOf(accumulation.count), size);
    this.paint(this.plan(main, this.eyes, accumulation.count), this.culling.inSight(main));
    for (const view of views) view.aim();
    accumulation.add();
    // Beside their parts the canvas stays clear.
    renderer.setScissorTest(true);
    for (const view of views) {
      renderer.setScissor(...this.areaOf(view));
      accumulation.show();
    }
    renderer.setScissorTest(false);
    this.outlines.draw(views);
    return Progress.Some;
  }
  private stopAccumulating(): void {
    this.accumulation?.dispose();
    this.accumulation = undefined;
  }

  private prepareOthers({ camera }: View): Progress { return this.preparation.prepareOthers(camera) ? Progress.Some : Progress.None; }

  private lowerQuality(): void {
    if (this.wanted || this.stats.quality !== "high") return;
    this.stats.quality = "low";
    this.tier = TIERS.low;
    this.shadows.useFewer(this.tier);
    this.painter.spareOcclusion();
  }
}
