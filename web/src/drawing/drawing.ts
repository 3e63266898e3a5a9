// Draws the engine's scene into a canvas: at once when something changes, then better and better while nothing does.
import * as THREE from "three";
import type { Memory } from "../program.ts";
import { pixelRatio } from "../services/screen.ts";
import { Adaptation, LightMeter } from "./adaptation.ts";
import { Film, readCommands, type Receiver } from "./commands.ts";
import type { Sample } from "./lights.ts";
import { drawOnlyShadows, Occlusion, Outlines, Still } from "./passes.ts";
import { PlanLight } from "./plan_light.ts";
import { Preparation } from "./preparation.ts";
import { Pace, type Quality, type Tier, TIERS, usualQuality } from "./quality.ts";
import type { Room } from "./rooms.ts";
import { SceneCopy, View } from "./scene_copy.ts";
import { Progress, Schedule, State } from "./schedule.ts";
import { FROM_FLOORS, surroundings } from "./shaders.ts";
import { Thing } from "./things.ts";
import { likeCanvas, shaderOf, SmallReflector } from "./three_inside.ts";

const LONGEST_STEP = 12, SHORTEST_STEP = 3;  // milliseconds of getting ready for a better picture
const PLAN_LIGHT = 0.86;
const WALLS = [0.99, 0.04];  // the share of it that they take, by which the two of a corner differ
const CORNERS = 0.2;  // how much less light reaches the corners of rooms
const OPEN_ROOMS = { least: 0.4, most: 1.75, ofSky: 4.2 };  // how bright white is in them, in the picture
const FAR_REFLECTIONS = 16;  // pixels a side, in rooms that are seen from afar
const BRIGHTEST_SUN = 25;  // in the picture: what lies in it keeps its colours, though rooms are seen as if they had more light
const BY_DAY = 0.35;  // how bright things behind glass are in the picture

const WHOLE = [0, 0, 1, 1];
const SMOOTH = 4;  // samples of each pixel, at the edges of things

interface Showing { sample?: number; isWaiting?: boolean }  // for a still; after a step towards the picture
interface Painting { part?: Iterable<number>; target?: THREE.WebGLRenderTarget | null; sample?: number; seen?: THREE.Object3D[] }

const endOfStep = (begin = performance.now()) => Math.max(begin + LONGEST_STEP, performance.now() + SHORTEST_STEP);

const halton = (base: number, index: number): number => {
  let share = 1, result = 0;
  for (let rest = index; rest > 0; rest = Math.floor(rest / base)) result += (share /= base) * (rest % base);
  return result;
};

export class Drawing {
  readonly stats = { pictures: 0, calls: 0, triangles: 0, milliseconds: 0, quality: "high" as Quality, isRefined: false };

  private readonly renderer: THREE.WebGLRenderer;
  private readonly reflector: THREE.PMREMGenerator;
  private readonly farReflector: SmallReflector;
  private readonly copy: SceneCopy;
  private readonly preparation: Preparation;
  private readonly outlines: Outlines;
  private readonly meter: LightMeter;
  private readonly eyes = new Adaptation();
  private readonly schedule: Schedule;
  private readonly pace = new Pace(() => this.lowerQuality());
  private readonly planLight: PlanLight;
  private tier: Tier;
  private occlusion: Occlusion | undefined;
  private still: Still | undefined;
  private litFor: Room | undefined | null = null;  // where the lights were chosen for; null: nowhere yet
  private isSharp = false;  // with all pixels of a dense screen, where the processor draws
  private isShadowsTurn = false;

  // With a quality of its own it stays at that, however slow it gets.
  constructor(readonly canvas: HTMLCanvasElement, private readonly memory: Memory, private readonly wanted?: Quality) {
    this.stats.quality = wanted ?? usualQuality();
    this.tier = TIERS[this.stats.quality];
    this.renderer = new THREE.WebGLRenderer({ canvas, antialias: true, powerPreference: "high-performance" });
    this.renderer.shadowMap.enabled = true;
    this.renderer.shadowMap.type = THREE.PCFShadowMap;
    this.renderer.shadowMap.autoUpdate = false;
    this.renderer.autoClear = false;
    this.renderer.info.autoReset = false;
    // Another shader takes longer than anything else between two things.
    const shaderFor = ({ material }: { material: THREE.Material }) => shaderOf(this.renderer, material)?.id ?? 0;
    this.renderer.setOpaqueSort((a, b) => a.groupOrder - b.groupOrder || a.renderOrder - b.renderOrder ||
      shaderFor(a) - shaderFor(b) || a.material.id - b.material.id || a.z - b.z || a.id - b.id);
    const { reflections } = this.tier;
    this.reflector = reflections < 256 ? new SmallReflector(this.renderer, reflections) : new THREE.PMREMGenerator(this.renderer);
    this.farReflector = new SmallReflector(this.renderer, FAR_REFLECTIONS, reflections);
    this.schedule = new Schedule(this.renderer.getContext() as WebGL2RenderingContext, {
      show: (isWaiting) => this.show({ isWaiting }), refine: () => this.refine(), enter: (state) => this.enter(state),
    });
    this.copy = new SceneCopy(this.renderer, this.reflector, this.tier, () => this.change());
    this.preparation = new Preparation(this.renderer, this.copy);
    this.outlines = new Outlines(this.renderer);
    this.meter = new LightMeter(this.renderer);
    this.planLight = new PlanLight(this.tier.shadows.sunMap);
    this.copy.scene.add(this.planLight, this.planLight.target);

    new ResizeObserver(() => this.resize()).observe(canvas);
    this.resize();
    // three.js brings back what it was given; what it has drawn itself is drawn again.
    canvas.addEventListener("webglcontextrestored", () => {
      this.copy.catchAllAgain();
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

  private take(view: View, width: number, height: number): Uint8Array {
    const pixels = new Uint8Array(width * height * 4);
    this.copy.settle();
    this.prepare(view);
    this.copy.gather(view, height, endOfStep(), true);
    this.copy.shadeGround(view);
    const target = likeCanvas(width, height, SMOOTH);
    this.paint(view, { target });
    this.renderer.readRenderTargetPixels(target, 0, 0, width, height, pixels);
    target.dispose();
    this.schedule.spendFrame();
    return pixels;
  }

  private resize(): void {
    this.renderer.setSize(Math.max(this.canvas.clientWidth, 1), Math.max(this.canvas.clientHeight, 1), false);
    this.change();
  }

  private change(): void {
    this.isSharp = false;
    this.dropStill();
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

  // --- The picture that is shown ---

  // One, or one for each eye.
  private get views(): View[] {
    return [...this.copy.views.values()].filter((view) => view.thing.shown).sort((a, b) => a.told.order - b.told.order);
  }
  private get mainView(): View | undefined { return this.views[0]; }

  // False while there is more to do first: people see the picture before meanwhile.
  private show({ sample, isWaiting = false }: Showing = {}): boolean {
    const { views } = this, [main] = views;
    if (!main) return true;
    const begin = performance.now(), { info } = this.renderer;
    info.reset();
    this.copy.settle();
    // After a great change, the next step catches light.
    const isStill = sample !== undefined, isLate = !isStill && !isWaiting && performance.now() > begin + LONGEST_STEP;
    const seen = this.getReady(main, begin, isStill, isLate);
    if (!seen) return false;
    if (this.density !== this.renderer.getPixelRatio()) this.renderer.setPixelRatio(this.density);
    for (const view of views) this.paint(view, { part: view.told.viewport, sample, ...view === main && { seen } });
    this.preparation.noteDrawn(seen);
    if (!isStill) this.drawOutlines();
    Object.assign(this.stats, {
      pictures: this.stats.pictures + 1, calls: info.render.calls, triangles: info.render.triangles,
      milliseconds: performance.now() - begin,
    });
    return true;
  }

  // Of the canvas, in pixels a unit of the page. The processor draws all those of a dense screen only once nothing moves.
  private get density(): number { return this.stats.quality === "plain" && !this.isSharp ? 1 : Math.min(pixelRatio(), 2); }

  // What a view shows. Nothing while there is more to do first than people should wait for at once. For a still all has
  // been done.
  private getReady(view: View, begin: number, isStill: boolean, isLate: boolean): THREE.Object3D[] | undefined {
    const { copy, preparation } = this;
    const isPrepared = this.prepare(view, !isStill, isLate) && copy.gather(view, this.renderer.getSize(new THREE.Vector2()).y, endOfStep(begin));
    if (!isPrepared && !isStill) return undefined;
    if (!copy.isLarge) copy.shadeGround(view);
    const seen = copy.inSight(view);
    if (isStill) return seen;
    this.light(view);
    preparation.forgetWhatChanged();
    if (!preparation.isReadyFor(seen)) preparation.prepare(view.camera, seen, endOfStep(begin));
    else if (!copy.isLarge || !this.takeShadowsTurn(view)) return seen;
    return undefined;
  }

  // Shadows of many things come first, and take turns with the picture while something is dragged.
  private takeShadowsTurn(view: View): boolean {
    const { copy, renderer: { shadowMap } } = this, areShadowsDue = shadowMap.needsUpdate;
    this.isShadowsTurn = areShadowsDue && !this.isShadowsTurn;
    if (this.isShadowsTurn) {
      this.drawShadows(view);
    } else if (areShadowsDue) {
      shadowMap.needsUpdate = false;
      copy.shadowsChanged = true;
      requestAnimationFrame(() => this.change());
    }
    return this.isShadowsTurn;
  }

  // Chooses the lights that matter for a view. False while its room still has to catch its own, which may take steps.
  private prepare(view: View, mayWait = false, isLate = false): boolean {
    const { rooms, lights, casters } = this.copy, eye = view.thing.position();
    const room = rooms.at(eye);
    this.copy.viewFrom(room);
    if (room && room.caughtFor !== this.copy.exposure && this.copy.film === Film.Room && (isLate || !this.catchReflections(room, mayWait))) return false;
    this.eyes.lookAt(room?.seenBrightness(this.copy.leastLight * this.copy.exposure), this.copy.exposure);
    if (this.litFor === room && !this.copy.shadowsChanged) return true;
    this.litFor = room;
    lights.choose(this.focusOf(view), room, casters);
    this.planLight.place(casters);
    this.copy.shadowsChanged = false;
    this.renderer.shadowMap.needsUpdate = true;
    return true;
  }

  private focusOf(view: View | undefined): THREE.Vector3 {
    const eye = view?.thing.position(), { casters } = this.copy;
    return eye && casters.containsPoint(eye) ? eye : casters.getCenter(new THREE.Vector3());
  }

  // A part of the canvas, in its own measure.
  private partOf([x, y, width, height]: Iterable<number>): [number, number, number, number] {
    const size = this.renderer.getSize(new THREE.Vector2());
    return [x * size.x, y * size.y, width * size.x, height * size.y];
  }

  private light(view: View): void {
    const { renderer, copy } = this, isPlan = copy.film === Film.Plan;
    renderer.toneMapping = isPlan ? THREE.NeutralToneMapping : THREE.CustomToneMapping;
    renderer.toneMappingExposure = isPlan ? 1 : copy.exposure * this.eyes.gain;
    if (isPlan) surroundings.evenLight.value.setScalar(PLAN_LIGHT);
    else this.lightFromAbove(view, surroundings.evenLight.value);
    surroundings.slopes.value.fromArray(isPlan ? [this.tier.occlusion ? 1 : 0.6, 0] : WALLS);
    surroundings.corners.value = isPlan ? 0 : CORNERS;
    surroundings.leastLight.value = copy.leastLight;
    surroundings.behindGlass.value = BY_DAY * Math.min(copy.sky.brightness, 1);
    copy.rooms.lookFrom(copy.rooms.at(view.thing.position()));
    copy.lights.show(!isPlan, BRIGHTEST_SUN / renderer.toneMappingExposure);
    this.planLight.visible = isPlan;
  }

  // Into a part of the canvas, or all of a target.
  private paint(view: View, { part = WHOLE, target = null, sample = 0, seen = this.copy.inSight(view) }: Painting): void {
    const { renderer, copy, tier } = this, size = renderer.getSize(new THREE.Vector2());
    this.light(view);
    const area: [number, number, number, number] = target ? [0, 0, target.width, target.height] : this.partOf(part);
    const ratio = target ? 1 : renderer.getPixelRatio();
    surroundings.pictureArea.value.set(...area).multiplyScalar(ratio);
    surroundings.occluded.value = 0;
    surroundings.pictureOfStill.value = sample;
    this.drawShadows(view);
    copy.withOnly(seen, () => {
      if (tier.occlusion) this.drawOcclusion(view, new THREE.Vector2(area[2] * ratio, area[3] * ratio).floor(), sample);
      renderer.setRenderTarget(target);
      if (!target) {
        renderer.setViewport(...area);
        renderer.setScissor(...area);
        renderer.setScissorTest(true);
      }
      renderer.setClearColor(view.background, 1);
      renderer.clear();
      copy.sky.show(!!view.told.showsSky, copy.rooms.at(view.thing.position()) ? undefined : copy.groundColor);
      renderer.render(copy.scene, view.camera);
    });
    renderer.setRenderTarget(null);
    renderer.setScissorTest(false);
    renderer.setViewport(0, 0, size.x, size.y);
  }

  // By themselves: what the view doesn't show casts them too.
  private drawShadows(view: View): void {
    const { renderer, copy } = this;
    if (!renderer.shadowMap.needsUpdate) return;
    copy.sky.show(false);
    copy.withOnly(copy.castersFor(view), () => drawOnlyShadows(renderer, copy.scene, view.camera));
    renderer.shadowMap.needsUpdate = false;  // without lights it would stay
  }

  // Whoever looks into rooms from outside sees them without their ceilings, in the same light whatever happens in them: it is
  // there with the first picture, and white is white.
  private isOpen(view: View | undefined): boolean {
    const { rooms } = this.copy;
    return !!view && rooms.areThere && !rooms.at(view.thing.position());
  }
  private lightFromAbove(view: View, light: THREE.Color): void {
    const { sky, exposure } = this.copy, { least, most, ofSky } = OPEN_ROOMS;
    if (!this.isOpen(view)) light.setScalar(0);
    else light.copy(sky.tint).multiply(FROM_FLOORS).multiplyScalar(THREE.MathUtils.clamp(ofSky * sky.brightness * exposure, least, most) / exposure);
  }

  private drawOcclusion({ camera }: View, size: THREE.Vector2, sample: number): void {
    if (this.occlusion && !this.occlusion.fits(camera)) {
      this.occlusion.dispose();
      this.occlusion = undefined;
    }
    this.occlusion ??= new Occlusion(this.copy.scene, camera, size);
    this.occlusion.resize(size);
    const hidden = [...this.copy.clearThings()].filter((thing) => thing.visible);
    for (const thing of hidden) thing.visible = false;
    this.occlusion.draw(this.renderer, camera, sample);
    for (const thing of hidden) thing.visible = true;
    surroundings.occluded.value = 1;
  }

  private drawOutlines(): void {
    const { views } = this;
    for (const { thing, surfaces, width, color, opacity, hiddenBy } of this.copy.outlines.values()) {
      if (!thing.shown) continue;
      const meshes = surfaces.flatMap((number) => this.copy.surfaces.get(number)?.mesh ?? []);
      // From above nothing stands before a floor but what is on its walls.
      const before = this.copy.film === Film.Plan ? [] : this.copy.solids(hiddenBy);
      for (const { camera, told } of views) {
        this.outlines.draw(meshes, before, color, opacity, width * this.renderer.getPixelRatio(), camera, told.viewport);
      }
    }
  }

  // --- Better and better while nothing changes ---

  // Does the first of these that there is still to do.
  private refine(): Progress {
    return this.refitFarRooms() || this.shadeGround() || this.catchLight() || this.adapt() || this.sharpen() || this.averageOnce() ||
      this.prepareOthers();
  }

  private refitFarRooms(): Progress {
    if (!this.copy.hasUnfitRooms) return Progress.None;
    this.copy.refitFarRooms(endOfStep());
    return this.copy.hasUnfitRooms ? Progress.Some : Progress.Better;
  }

  private shadeGround(): Progress { return this.mainView && this.copy.shadeGround(this.mainView) ? Progress.Better : Progress.None; }

  // Lets one room catch its own light anew, or a part of it.
  private catchLight(): Progress {
    const { copy } = this, focus = this.focusOf(this.mainView);
    if (copy.film === Film.Plan || this.isOpen(this.mainView)) return Progress.None;  // they don't show it
    const room = copy.nextStale(focus);
    if (!room) return Progress.None;
    if (!this.catchReflections(room, true) || copy.nextStale(focus)) return Progress.Some;  // nothing new to see yet
    this.dropStill();
    return Progress.Better;
  }

  // False while there is more to do, such as waiting for shaders, if it may.
  private catchReflections(room: Room, mayWait = false): boolean {
    const deadline = endOfStep(), isFar = this.copy.isFar(room), reflector = isFar ? this.farReflector : this.reflector;
    let isCaught = false;
    this.catchFrom(room, (scene, things) => {
      if (mayWait && !this.preparation.canBeCaught(things)) return this.preparation.prepareCatching(things);
      do isCaught = room.catch(reflector, scene, this.copy.exposure, () => this.copy.reflectionsCaught(room));
      while (!isCaught && !(mayWait && performance.now() > deadline));
    });
    if (isCaught) Object.assign(room, { brightness: this.meter.measure(room.reflections!), isCaughtFromAfar: isFar });
    return isCaught;
  }

  private adapt(): Progress { return this.eyes.isDone ? Progress.None : Progress.Better; }

  private sharpen(): Progress {
    this.isSharp = true;
    return this.density === this.renderer.getPixelRatio() ? Progress.None : Progress.Better;
  }

  // Draws the scene from within a room, in the light that matters there.
  private catchFrom(room: Room, draw: (scene: THREE.Scene, things: THREE.Object3D[]) => void): void {
    const { copy, renderer } = this;
    copy.lights.choose(room.box.eye, room, copy.casters);
    copy.lights.show(true);
    this.planLight.visible = false;
    surroundings.evenLight.value.setScalar(0);
    surroundings.occluded.value = surroundings.leastLight.value = 0;
    copy.sky.show(true, copy.groundColor);
    renderer.shadowMap.needsUpdate = true;
    copy.fromWithin(room, this.mainView, (things) => draw(copy.scene, things));
    this.litFor = null;
  }

  // Adds one picture to the still: light from another point of each lamp, seen a part of a pixel aside.
  private averageOnce(): Progress {
    const { renderer, tier, mainView: view } = this, size = renderer.getDrawingBufferSize(new THREE.Vector2());
    // A dense screen has smooth edges.
    const count = tier.softens ? tier.stillOf : tier.stillOf / renderer.getPixelRatio() ** 2;
    if (!view || count <= 1) return Progress.None;
    if (!this.still?.size.equals(size)) {
      this.dropStill();
      this.still = new Still(renderer, size);
    }
    const { still } = this, index = still.count;
    if (index >= count) return Progress.None;
    this.prepare(view);
    const sample = { u: halton(2, index + 1), v: halton(3, index + 1), w: halton(5, index + 1) };
    if (tier.softens) this.placeLights(sample);
    const { views } = this;
    for (const one of views) {
      const [, , width, height] = one.told.viewport;
      one.aim([(sample.u * 2 - 1) / (size.x * width), (sample.v * 2 - 1) / (size.y * height)]);
    }
    this.show({ sample: index });
    for (const one of views) one.aim();
    if (tier.softens) this.placeLights();
    still.add();
    // Beside their parts the canvas stays clear.
    renderer.setScissorTest(true);
    for (const { told } of views) {
      renderer.setScissor(...this.partOf(told.viewport));
      still.show();
    }
    renderer.setScissorTest(false);
    this.drawOutlines();
    return Progress.Some;
  }

  private placeLights(sample?: Sample): void {
    this.copy.lights.place(sample);
    this.planLight.place(this.copy.casters, sample);
    this.renderer.shadowMap.needsUpdate = true;
  }

  private prepareOthers(): Progress {
    return this.mainView && this.preparation.prepareOthers(this.mainView.camera) ? Progress.Some : Progress.None;
  }

  private dropStill(): void {
    this.still?.dispose();
    this.still = undefined;
  }

  private lowerQuality(): void {
    if (this.wanted || this.stats.quality !== "high") return;
    this.stats.quality = "low";
    this.tier = TIERS.low;
    this.copy.useShadows(this.tier.shadows);
    this.occlusion?.dispose();
    this.occlusion = undefined;
  }
}
