// The drawing's own copy of the engine's scene, kept up to date by the engine's commands.
import * as THREE from "three";
import {
  type Camera, type Environment, Film, type Label, type Light, type Line, type Material, type Mesh, type MeshPart, type Outline,
  type Place, type Probe, type Receiver, type Remove, ShadowCasting, type Show, type Surface as ToldSurface,
  type TextureFromBlocks, type TextureFromFile, type TextureFromPixels,
} from "./commands.ts";
import { FarRooms } from "./far_rooms.ts";
import { Footprint } from "./footprint.ts";
import { disposeLabel, type DrawnLabel, makeLabel } from "./labels.ts";
import { Lights, type Shadows } from "./lights.ts";
import { Lines } from "./lines.ts";
import { isFadedAway, isGlass, isGlowing, Materials, Need, outdoors, toColor } from "./materials.ts";
import { Palette } from "./palette.ts";
import { type Room, Rooms } from "./rooms.ts";
import { shadowOfThing, surroundings } from "./shaders.ts";
import { Shapes } from "./shapes.ts";
import { Sight, type Wall, wallsIn } from "./sight.ts";
import { Sky } from "./sky.ts";
import { Textures } from "./textures.ts";
import { Thing, Things } from "./things.ts";

const NO_SHAPE = new THREE.BufferGeometry();
// Casts its shadow and isn't seen.
const UNSEEN = new THREE.MeshBasicMaterial({ colorWrite: false, depthWrite: false, side: THREE.DoubleSide });
const UNDRAWN = new THREE.MeshBasicMaterial({ visible: false });
// Glass lets all light through, whatever else the same thing consists of. So do things that glow, for lamps: their light
// begins inside.
function letLightThrough(mesh: THREE.Mesh): void {
  const drawn = (shadow: THREE.Material, isSolid: boolean) => { shadow.colorWrite = shadow.depthWrite = isSolid; };
  mesh.onBeforeShadow = (_renderer, _scene, _camera, from, _shape, shadow, group) => {
    const part = group as unknown as THREE.GeometryGroup | null;  // three.js' types take it for something else
    const looks = [mesh.material].flat(), isLamp = from instanceof THREE.PerspectiveCamera && looks.some(isGlowing);
    drawn(shadow, !isLamp && !isGlass(looks[part?.materialIndex ?? 0]));
  };
  mesh.onAfterShadow = (_renderer, _scene, _camera, _from, _shape, shadow) => drawn(shadow, true);
}
const isSolid = (look: THREE.Material): boolean =>
  look instanceof THREE.MeshStandardMaterial && !look.transparent && !look.alphaTest && look.depthWrite && look.depthTest;
const distanceBetween = ({ min, max }: THREE.Box3, other: THREE.Box3): number => {
  const x = Math.max(min.x - other.max.x, other.min.x - max.x, 0), y = Math.max(min.y - other.max.y, other.min.y - max.y, 0);
  const z = Math.max(min.z - other.max.z, other.min.z - max.z, 0);
  return Math.sqrt(x * x + y * y + z * z);
};
const WINDOWLESS = 0.32;  // how bright rooms without any light look, as a share of what would turn the picture white
const SMALLEST_GROUND = 60;  // metres; what is longer is ground or sky and casts no shadow that matters
const SMALLEST_SHELL = 1.5;  // metres, of what leaves a mark on the ground around a home
const LONGEST_SEARCH = 8;  // milliseconds of a picture in which new things are searched for walls

export class Surface {
  readonly mesh = new THREE.Mesh(NO_SHAPE);
  readonly bounds = new THREE.Box3();
  shape = 0;
  materials: number[] = [];
  casts = ShadowCasting.On;
  private knownWalls: Wall[] | undefined;
  private panes: Surface | undefined;
  constructor(readonly thing: Thing) {}

  // Walls that haven't been found by then hide nothing yet.
  wallsFoundBy(deadline: number): Wall[] {
    if (!this.knownWalls && performance.now() > deadline) return [];
    return this.knownWalls ??= wallsIn(this.mesh, isSolid);
  }
  lookChanged(): void { this.knownWalls = undefined; }

  // Its panes, without their frames.
  onlyGlass(): Surface {
    const { mesh, thing, bounds, materials } = this, panes = this.panes ??= new Surface(thing);
    panes.bounds.copy(bounds);
    panes.materials = materials;
    panes.mesh.geometry = mesh.geometry;
    panes.mesh.material = [mesh.material].flat().map((look) => isGlass(look) ? look : UNDRAWN);
    panes.mesh.matrixAutoUpdate = panes.mesh.matrixWorldAutoUpdate = false;
    panes.mesh.matrixWorld = thing.matrix;
    panes.mesh.layers.mask = mesh.layers.mask;
    panes.mesh.renderOrder = mesh.renderOrder;
    panes.mesh.receiveShadow = mesh.receiveShadow;
    return panes;
  }

  get uses(): number[] { return [this.shape, ...this.materials]; }
  get isGround(): boolean { return this.bounds.getSize(new THREE.Vector3()).length() > SMALLEST_GROUND; }
  get isShell(): boolean {
    const { x, z } = this.bounds.getSize(new THREE.Vector3());
    return Math.max(x, z) > SMALLEST_SHELL && !this.isGround;
  }
}

export class View {
  readonly camera: THREE.PerspectiveCamera | THREE.OrthographicCamera;
  readonly background = new THREE.Color();
  constructor(readonly thing: Thing, readonly told: Camera) {
    this.camera = told.orthographic ? new THREE.OrthographicCamera() : new THREE.PerspectiveCamera();
    this.camera.matrixAutoUpdate = false;
    this.camera.near = told.near;
    this.camera.far = told.far;
    this.camera.layers.mask = told.layers;
    toColor(told.background, this.background);
    this.told = { ...told, projection: told.projection.slice(), viewport: told.viewport.slice(), background: told.background.slice() };
    this.aim();
  }

  // `shift` moves the picture by a part of a pixel, in shares of half its size.
  aim(shift: [number, number] = [0, 0]): void {
    const { matrix, projectionMatrix, projectionMatrixInverse } = this.camera;
    // The engine's cameras look along +z, three.js's along -z: both ends of the matrix are mirrored.
    matrix.copy(this.thing.matrix);
    projectionMatrix.fromArray(this.told.projection);
    for (const i of [8, 9, 10, 11]) {
      matrix.elements[i] *= -1;
      projectionMatrix.elements[i] *= -1;
    }
    projectionMatrix.premultiply(new THREE.Matrix4().makeTranslation(shift[0], shift[1], 0));
    projectionMatrixInverse.copy(projectionMatrix).invert();
    this.camera.updateMatrixWorld(true);
  }

  // How many metres of the nearest that lies in a box, in a picture of so many lines.
  metresAPixel(box: THREE.Box3, lines: number): number {
    const distance = this.told.orthographic ? 1 : box.distanceToPoint(this.thing.position());
    return 2 * distance / (this.told.projection[5] * this.told.viewport[3] * lines);
  }
}

export interface ToldOutline { thing: Thing; surfaces: number[]; width: number; color: THREE.Color; opacity: number; hiddenBy: number }

export class SceneCopy implements Receiver {
  readonly scene = new THREE.Scene();
  readonly views = new Map<number, View>();
  readonly outlines = new Map<number, ToldOutline>();
  readonly surfaces = new Map<number, Surface>();
  readonly undrawn = new Set<Surface>();  // as they look now
  readonly rooms = new Rooms();
  readonly textures: Textures;
  readonly sky: Sky;
  readonly lights: Lights;
  film = Film.Room;
  exposure = 1;
  leastLight = 0;
  shadowsChanged = true;
  readonly casters = new THREE.Box3();  // encloses all that can cast a shadow

  private readonly things = new Map<number, Thing>();
  private readonly drawn = new Things();
  private readonly shapes = new Shapes();
  private readonly materials: Materials;
  private readonly palette: Palette;
  private readonly farRooms: FarRooms;
  private readonly lines = new Lines();
  private readonly labels = new Map<number, { told: Label; drawn: DrawnLabel }>();
  private readonly users = new Map<number, Set<Surface>>();  // by the shape, and by each material
  private readonly undressed = new Set<Surface>();  // have other materials now
  private readonly unsettled = new Set<Surface>();  // may be elsewhere, too, or other things
  private readonly relit: THREE.Box3[] = [];  // places whose things may be lit by another room now
  private readonly between = new Map<Surface, Room[]>();  // such as doors
  private readonly footprint: Footprint;
  private shellChanged = true;
  private ground: Surface | undefined;
  private viewedFrom: Room | undefined;
  private skyMaterial = 0;
  private skyChanged = true;

  constructor(
    renderer: THREE.WebGLRenderer, reflector: THREE.PMREMGenerator, tier: { shadows: Shadows; occlusion: boolean },
    onArrived: () => void) {
    this.scene.matrixWorldAutoUpdate = true;
    this.textures = new Textures(renderer, () => {
      this.skyChanged ||= !!this.skyPicture();
      this.rooms.allStale();
      onArrived();
    }, (number) => this.materials.textureChanged(number));
    const evenLight = new THREE.Scene();
    evenLight.background = new THREE.Color(1, 1, 1);
    this.palette = new Palette(renderer, this.textures);
    this.materials = new Materials(renderer, this.textures, this.palette, tier.occlusion, () => reflector.fromScene(evenLight).texture);
    this.farRooms = new FarRooms(renderer, this.materials);
    this.sky = new Sky(renderer, reflector);
    this.lights = new Lights(this.scene, this.sky, tier.shadows);
    this.footprint = new Footprint(renderer);
    this.scene.add(this.sky.dome, this.drawn);
    // Letters of a font that hadn't arrived yet stood in another one.
    document.fonts.addEventListener("loadingdone", () => {
      for (const { told } of [...this.labels.values()]) this.drawLabel(told);
      if (this.labels.size) onArrived();
    });
  }

  // --- What the engine tells ---
  textureFromFile(told: TextureFromFile): void { this.textures.fromFile(told); }
  textureFromPixels(told: TextureFromPixels): void { this.textures.fromPixels(told); }
  textureFromBlocks(told: TextureFromBlocks): void { this.textures.fromBlocks(told); }

  material(told: Material): void {
    const need = this.materials.set(told);
    if (need === Need.Settling) this.unsettleUsersOf(told.number);
    if (need === Need.Dressing) for (const surface of this.users.get(told.number) ?? []) this.undressed.add(surface);
    this.skyChanged ||= told.number === this.skyMaterial;
  }

  mesh(told: Mesh): void {
    this.shapes.mesh(told);
    this.unsettleUsersOf(told.number);
  }
  meshPart(told: MeshPart): void { this.shapes.meshPart(told); }

  place(told: Place): void {
    if (!this.thing(told.number).place(told)) return;
    this.lines.thingChanged(told.number);
    this.views.get(told.number)?.aim();
    const surface = this.surfaces.get(told.number);
    if (surface) this.unsettled.add(surface);
    if (this.lights.has(told.number)) this.lightChanged();
  }

  show(told: Show): void {
    const thing = this.thing(told.number), before = thing.shown;
    thing.show(told);
    this.lines.thingChanged(told.number);
    if (thing.shown === before) return;
    const surface = this.surfaces.get(told.number), room = this.rooms.get(told.number);
    if (surface) this.unsettled.add(surface);
    if (room) this.unsettleWhatIsIn(room.bounds);
    if (this.lights.has(told.number)) this.lightChanged();
  }

  surface(told: ToldSurface): void {
    let surface = this.surfaces.get(told.number);
    if (!surface) {
      surface = new Surface(this.thing(told.number));
      surface.thing.draw(surface.mesh);
      this.surfaces.set(told.number, surface);
    }
    this.endUses(surface);
    surface.shape = told.mesh;
    surface.materials = [...told.materials];
    for (const used of surface.uses) this.users.set(used, (this.users.get(used) ?? new Set()).add(surface));
    surface.casts = told.castsShadows;
    surface.mesh.receiveShadow = !!told.receivesShadows;
    this.unsettled.add(surface);
  }

  camera(told: Camera): void { this.views.set(told.number, new View(this.thing(told.number), told)); }

  light(told: Light): void {
    this.lights.set(this.thing(told.number), told);
    this.lightChanged();
  }

  probe(told: Probe): void {
    const bounds = this.rooms.get(told.number)?.bounds.clone() ?? new THREE.Box3(), before = bounds.clone();
    this.rooms.set(this.thing(told.number), told);
    const now = this.rooms.get(told.number)!.bounds;
    if (!now.equals(before)) this.unsettleWhatIsIn(bounds.union(now));
  }

  line(told: Line): void { this.lines.set(this.thing(told.number), told); }
  label(told: Label): void { this.drawLabel({ ...told, color: told.color.slice() }); }

  outline(told: Outline): void {
    this.outlines.set(told.number, {
      thing: this.thing(told.number), surfaces: [...told.surfaces], width: told.width, color: toColor(told.color), opacity: told.color[3],
      hiddenBy: told.hiddenBy,
    });
  }

  environment(told: Environment): void {
    this.film = told.film;
    this.exposure = told.exposure;
    this.leastLight = WINDOWLESS * told.ambient / told.exposure;
    this.materials.expose(told.exposure);
    this.shadowsChanged ||= this.lights.exposure !== told.exposure;
    this.lights.exposure = told.exposure;
    this.skyMaterial = told.sky;
    this.skyChanged = true;
    for (const [tint, light] of [
      [told.above, surroundings.lightAbove], [told.around, surroundings.lightAround], [told.below, surroundings.lightBelow],
    ] as const) toColor(tint, light.value).multiplyScalar(told.ambient);
    surroundings.reflectionStrength.value = told.reflections;
  }

  remove({ number, inUse }: Remove): void {
    if (this.textures.remove(number)) {
      if (inUse) this.materials.textureChanged(number);
      return;
    }
    if (this.shapes.remove(number) || this.materials.remove(number)) {
      if (inUse) this.unsettleUsersOf(number);
      return;
    }
    const surface = this.surfaces.get(number);
    if (surface) this.surfaceChanged(surface);
    this.lines.remove(number);
    this.dropLabel(number);
    if (this.lights.has(number)) this.lightChanged();
    this.lights.remove(number);
    const room = this.rooms.remove(number);
    if (room) {
      this.farRooms.forget(room);
      this.materials.forgetRoom(room);
      this.unsettleWhatIsIn(room.bounds);
    }
    if (surface) {
      this.farRooms.remove(surface);
      this.endUses(surface);
      for (const those of [this.undressed, this.unsettled, this.between, this.undrawn]) those.delete(surface);
    }
    if (surface === this.ground) this.ground = undefined;
    for (const kind of [this.things, this.surfaces, this.views, this.outlines]) kind.delete(number);
  }

  // --- For the picture ---

  // After each batch of commands: works out what follows from them.
  settle(): void {
    this.shapes.finish();
    this.lines.settle();
    for (const surface of this.relit.length ? this.surfaces.values() : []) {
      if (this.relit.some((place) => place.intersectsBox(surface.bounds))) this.unsettled.add(surface);
    }
    this.relit.length = 0;
    for (const surface of this.undressed) if (surface.thing.shown && !this.unsettled.has(surface)) this.dress(surface);
    this.undressed.clear();
    for (const surface of this.unsettled) this.settleSurface(surface);
    if (this.unsettled.size) this.measureCasters();
    this.unsettled.clear();
    this.palette.refresh();
    if (!this.skyChanged) return;
    this.skyChanged = false;
    this.sky.set(this.materials.told(this.skyMaterial), this.skyPicture());
    this.sky.catch();
    outdoors.reflections = this.sky.reflections;
    outdoors.caughtFor = this.exposure;
    this.materials.reflectionsChanged(outdoors);
    this.rooms.allStale();
    for (const room of this.rooms.unknown()) {
      room.assumeLight(this.sky.brightness * this.exposure);
      this.materials.reflectionsChanged(room);
    }
  }

  get groundColor(): THREE.Color { return toColor(this.materials.told(this.ground?.materials[0] ?? 0)?.color ?? [1, 1, 1]); }

  // A door between two rooms shows whom it is seen by the light of their room.
  viewFrom(room: Room | undefined): void {
    if (room === this.viewedFrom) return;
    const before = this.viewedFrom;
    this.viewedFrom = room;
    for (const [surface, rooms] of this.between) if (rooms.includes(room!) || rooms.includes(before!)) this.dress(surface);
  }

  reflectionsCaught(room: Room): void { this.materials.reflectionsChanged(room); }

  // All that was drawn for later use is lost.
  catchAllAgain(): void {
    this.skyChanged = this.shadowsChanged = this.shellChanged = true;
    this.rooms.allStale();
    this.palette.paintAllAgain();
    this.farRooms.gatherAllAgain();
  }

  useShadows(shadows: Shadows): void {
    this.lights.useShadows(shadows);
    this.shadowsChanged = true;
  }

  // Runs something that draws the scene from within, with a camera that knows nothing of the engine's layers.
  // It sees what the view sees, but nothing that lets light through, no bulbs, since their light is there without them,
  // none of the planning aids, and of other rooms only what looks large from this one.
  fromWithin(room: Room, view: View | undefined, draw: (things: THREE.Object3D[]) => void): void {
    const isLarge = (bounds: THREE.Box3) =>
      bounds.min.distanceTo(bounds.max) > 1.5 * distanceBetween(bounds, room.bounds);
    const { together, alone } = view ? this.farRooms.fromWithin(room, view, isLarge) : { together: [], alone: [...this.surfaces.values()] };
    const seen = alone.filter(({ mesh, bounds, thing, materials }) =>
      thing.shown && (!view || mesh.layers.test(view.camera.layers)) && isLarge(bounds) &&
        ![mesh.material].flat().some((material) => material.transparent) && !materials.some((number) => this.materials.glows(number)));
    for (const { mesh } of seen) mesh.layers.mask = 1;
    const batches = together.map(({ batch }) => batch), things = [...batches, ...seen.map(({ mesh }) => mesh)];
    for (const batch of batches) batch.showGlowing(false);
    this.withOnly(things, () => draw(things));
    for (const batch of batches) batch.showGlowing(true);
    for (const { mesh, thing } of seen) mesh.layers.set(thing.layer);
  }

  withOnly<T>(things: THREE.Object3D[], draw: () => T): T {
    const { children } = this.drawn;
    this.drawn.children = things;
    try {
      return draw();
    } finally {
      this.drawn.children = children;
    }
  }

  get isLarge(): boolean { return this.farRooms.isLargeHome; }
  get anyBatch(): THREE.Object3D | undefined { return this.farRooms.anyBatch; }
  isFar(room: Room): boolean { return this.farRooms.isFar(room); }
  nextStale(focus: THREE.Vector3): Room | undefined { return this.rooms.nextStale(focus, (room) => this.isFar(room)); }

  // Readies what is drawn together in a picture of so many lines, until the deadline. False while there is more to do.
  gather(view: View, lines: number, deadline: number, isAside = false): boolean {
    return this.farRooms.gather(view, lines, deadline, isAside);
  }
  get hasUnfitRooms(): boolean { return this.farRooms.areUnfit; }
  refitFarRooms(deadline: number): void { this.farRooms.refit(deadline); }

  prepareGround(...meshes: THREE.Mesh[]): void { this.footprint.prepare(...meshes); }
  // Draws the soft shadow of a home on the ground. False if it is what it was.
  shadeGround(view: View): boolean {
    if (!this.shellChanged) return false;
    this.shellChanged = false;
    const isSolid = ({ material, visible }: THREE.Mesh) => visible && [material].flat().some((one) => one instanceof THREE.MeshStandardMaterial);
    const { together, alone } = this.farRooms.all(view);
    const shell = alone.filter((surface) => surface.isShell && isSolid(surface.mesh)).map(({ mesh }) => mesh);
    this.footprint.draw([...together.map(({ batch }) => batch), ...shell], this.casters);
    return true;
  }

  // All that a camera may see: what lies in its picture and isn't hidden by walls.
  inSight(view: View): THREE.Object3D[] {
    const { projectionMatrix, projectionMatrixInverse, matrixWorld, matrixWorldInverse, layers } = view.camera;
    const picture = new THREE.Frustum().setFromProjectionMatrix(new THREE.Matrix4().multiplyMatrices(projectionMatrix, matrixWorldInverse));
    const { together, alone } = this.farRooms.inPicture(view, picture);
    const isShown = (thing: THREE.Object3D) => thing.visible && thing.layers.test(layers);
    const shown = alone.filter(({ mesh, bounds }) => isShown(mesh) && !bounds.isEmpty() && ![mesh.material].flat().every(isFadedAway));
    // Where all rays of the picture meet. Those of a plan don't.
    const { x, y, z, w } = new THREE.Vector4(0, 0, 1, 0).applyMatrix4(projectionMatrixInverse);
    const eye = new THREE.Vector3(x, y, z).divideScalar(w), corner = new THREE.Vector3(1, 1, -1).applyMatrix4(projectionMatrixInverse);
    const nearest = corner.distanceTo(eye);
    eye.applyMatrix4(matrixWorld);
    const around = Math.abs(w) > 1e-6 ? shown.filter(({ bounds: { min, max } }) => min.y < eye.y && eye.y < max.y) : [];
    const deadline = performance.now() + LONGEST_SEARCH;
    const sight = new Sight(eye, nearest, around.flatMap((surface) => surface.wallsFoundBy(deadline)));
    const isHidden = (bounds: THREE.Box3, looks: THREE.Material[] = []) =>
      !picture.intersectsBox(bounds) || looks.every(({ depthTest }) => depthTest) && sight.hides(bounds);
    return [
      ...together.filter(({ bounds }) => !isHidden(bounds)).map(({ batch }) => batch), ...this.lines.shownTo(layers),
      ...[...this.labels.values()].map(({ drawn }) => drawn).filter(isShown),
      ...shown.filter(({ mesh, bounds }) => !isHidden(bounds, [mesh.material].flat())).map(({ mesh }) => mesh),
    ];
  }

  // All that casts a shadow in what a camera sees, and more.
  castersFor(view: View): THREE.Object3D[] {
    const { together, alone } = this.farRooms.all(view);
    return [...together.map(({ batch }) => batch), ...alone.map(({ mesh }) => mesh)];
  }

  // What can't be seen through, on these layers.
  solids(layers: number): THREE.Mesh[] {
    if (!layers) return [];
    return [...this.surfaces.values()].filter(({ mesh, thing }) =>
      mesh.visible && layers >>> thing.layer & 1 && ![mesh.material].flat().some((one) => one.transparent || one === UNSEEN)).map(({ mesh }) => mesh);
  }

  // What takes no part in occlusion.
  *clearThings(): Iterable<THREE.Object3D> {
    yield this.sky.dome;
    for (const thing of this.drawn.children) {
      if ([(thing as THREE.Mesh).material].flat().some((one) => one.transparent || one === UNSEEN)) yield thing;
    }
  }

  private thing(number: number): Thing {
    const thing = this.things.get(number) ?? new Thing(number);
    this.things.set(number, thing);
    return thing;
  }

  private drawLabel(told: Label): void {
    this.dropLabel(told.number);
    const drawn = makeLabel(told);
    this.thing(told.number).draw(drawn);
    this.labels.set(told.number, { told, drawn });
  }
  private dropLabel(number: number): void {
    const label = this.labels.get(number);
    if (label) disposeLabel(label.drawn);
    this.labels.delete(number);
  }

  private unsettleUsersOf(number: number): void {
    for (const surface of this.users.get(number) ?? []) this.unsettled.add(surface);
  }
  private endUses(surface: Surface): void {
    for (const used of surface.uses) {
      const users = this.users.get(used);
      users?.delete(surface);
      if (!users?.size) this.users.delete(used);
    }
  }
  // Which room it is lit by has to be seen again. Of what stands between two rooms, the middle may lie outside.
  private unsettleWhatIsIn(bounds: THREE.Box3): void { this.relit.push(bounds.clone().expandByScalar(0.5)); }

  private settleSurface(surface: Surface): void {
    this.surfaceChanged(surface);
    const { mesh, thing, casts } = surface;
    if (!thing.shown) {  // all else has time until it is
      this.farRooms.remove(surface);
      this.between.delete(surface);
      return;
    }
    const shape = this.shapes.get(surface.shape) ?? NO_SHAPE;
    mesh.geometry = shape;
    surface.bounds.makeEmpty();
    if (shape.boundingBox) surface.bounds.copy(shape.boundingBox).applyMatrix4(thing.matrix);
    this.dress(surface);
    if ([mesh.material].flat().some((look) => isGlass(look) || isGlowing(look))) letLightThrough(mesh);
    mesh.renderOrder = this.materials.order(surface.materials[0]);
    mesh.castShadow = casts !== ShadowCasting.Off && !surface.isGround;
    if (surface.isGround) this.ground ??= surface;
    this.surfaceChanged(surface);
  }

  private dress(surface: Surface): void {
    const { mesh, casts } = surface, { geometry } = mesh;
    this.undrawn.add(surface);
    surface.lookChanged();
    if (casts === ShadowCasting.ShadowsOnly) {
      mesh.material = UNSEEN;
      this.farRooms.put(surface, outdoors);
      return;
    }
    const rooms = this.rooms.around(this.middleOf(surface));
    if (rooms.length > 1) this.between.set(surface, rooms);
    else this.between.delete(surface);
    const wish = {
      room: rooms.find((room) => room === this.viewedFrom) ?? rooms[0] ?? outdoors, hasColors: geometry.hasAttribute("color"),
      castsFromBothSides: casts === ShadowCasting.TwoSided, isGround: surface.isGround,
    };
    const materials = surface.materials.map((number) => this.materials.get(number, wish));
    mesh.material = geometry.groups.length ? materials : materials[0] ?? this.materials.get(0, wish);
    const isWhole = [mesh.material].flat().every(({ alphaTest }) => !alphaTest);
    mesh.customDepthMaterial = mesh.customDistanceMaterial = isWhole ? shadowOfThing : undefined;
    this.farRooms.put(surface, wish.room);
  }

  // An upright face between two rooms belongs to the one that it looks into.
  private middleOf({ bounds, mesh }: Surface): THREE.Vector3 {
    const middle = bounds.getCenter(new THREE.Vector3()), size = bounds.getSize(new THREE.Vector3());
    const normal = mesh.geometry.getAttribute("normal");
    if (!normal || Math.min(size.x, size.z) > 0.05) return middle;
    const facing = new THREE.Vector3().fromBufferAttribute(normal, 0)
      .applyNormalMatrix(new THREE.Matrix3().getNormalMatrix(mesh.matrixWorld));
    return middle.addScaledVector(facing, 0.2);
  }

  private surfaceChanged(surface: Surface): void {
    this.shadowsChanged = true;
    this.shellChanged ||= surface.isShell;
    if (!surface.bounds.isEmpty()) this.rooms.staleAround(surface.bounds);
  }
  private lightChanged(): void {
    this.shadowsChanged = true;
    this.rooms.allStale();
  }

  private measureCasters(): void {
    this.casters.makeEmpty();
    for (const { mesh, bounds } of this.surfaces.values()) if (mesh.castShadow && mesh.visible) this.casters.union(bounds);
    if (this.casters.isEmpty()) this.casters.set(new THREE.Vector3(-1, -1, -1), new THREE.Vector3(1, 1, 1));
  }

  private skyPicture(): THREE.Texture | null { return this.textures.get(this.materials.told(this.skyMaterial)?.colorMap ?? 0); }
}
