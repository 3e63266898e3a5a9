// The drawing's own copy of the engine's scene. It receives what the engine tells, and settles what follows from that.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import {
  type Camera, type Environment, Film, type Label, type Light, type Line, type Material, type Mesh, type MeshPart, type Outline,
  type Place, type Probe, type Receiver, type Remove, ShadowCasting, type Show, type Surface as ToldSurface,
  type TextureFromBlocks, type TextureFromFile, type TextureFromPixels,
} from "./commands.ts";
import { leastLight } from "./eye.ts";
import { FarRooms } from "./far_rooms.ts";
import { disposeLabel, type DrawnLabel, makeLabel } from "./labels.ts";
import { Lights } from "./lights.ts";
import { Lines } from "./lines.ts";
import { Materials, Need } from "./materials.ts";
import { Palette } from "./palette.ts";
import type { Tier } from "./quality.ts";
import { outdoors, type Room, Rooms } from "./rooms.ts";
import { shadowOfThing } from "./shaders.ts";
import { Shapes } from "./shapes.ts";
import { Sky } from "./sky.ts";
import { looksOf, NO_SHAPE, Surface, UNSEEN } from "./surface.ts";
import { Textures } from "./textures.ts";
import { Thing, Things } from "./things.ts";
import { View } from "./view.ts";

export interface ToldOutline { thing: Thing; surfaces: number[]; width: number; color: THREE.Color; opacity: number; hiddenBy: number }

export class SceneCopy implements Receiver {
  readonly scene = new THREE.Scene();
  readonly views = new Map<number, View>();
  readonly outlines = new Map<number, ToldOutline>();
  readonly surfaces = new Map<number, Surface>();
  readonly redressed = new Set<Surface>();  // those that look different now: whoever prepares pictures empties it
  readonly rooms = new Rooms();
  readonly textures: Textures;
  readonly materials: Materials;
  readonly farRooms: FarRooms;
  readonly sky: Sky;
  readonly lights: Lights;
  readonly drawn = new Things();
  film = Film.Room;
  exposure = 1;
  readonly tints = { above: new THREE.Color(1, 1, 1), around: new THREE.Color(1, 1, 1), below: new THREE.Color(1, 1, 1) };
  reflections = 1;  // how strong they are
  readonly casters = new THREE.Box3();  // encloses all that can cast a shadow
  // How often something has changed that casts shadows or light, and how often what leaves its mark on the ground.
  readonly changes = { shadows: 0, shell: 0 };

  private readonly things = new Map<number, Thing>();
  private readonly shapes = new Shapes();
  private readonly palette: Palette;
  private readonly lines = new Lines();
  private readonly labels = new Map<number, { told: Label; drawn: DrawnLabel }>();
  private readonly users = new Map<number, Set<Surface>>();  // by the shape, and by each material
  private readonly undressed = new Set<Surface>();  // have other materials now
  private readonly unsettled = new Set<Surface>();  // may be elsewhere, too, or other things
  private readonly relit: THREE.Box3[] = [];  // places whose things may be lit by another room now
  private readonly between = new Map<Surface, Room[]>();  // such as doors
  private ground: Surface | undefined;
  private viewedFrom: Room | undefined;
  private skyMaterial = 0;
  private skyChanged = true;

  constructor(renderer: THREE.WebGLRenderer, reflector: THREE.PMREMGenerator, tier: Tier, onArrived: () => void) {
    this.scene.matrixWorldAutoUpdate = true;
    this.textures = new Textures(renderer, (number) => {
      this.skyChanged ||= number === this.skyPicture;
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
    this.materials.expose(told.exposure);
    if (this.lights.exposure !== told.exposure) this.changes.shadows++;  // others may matter
    this.lights.exposure = told.exposure;
    this.skyMaterial = told.sky;
    this.skyChanged = true;
    for (const side of ["above", "around", "below"] as const) toColor(told[side], this.tints[side]).multiplyScalar(told.ambient);
    this.reflections = told.reflections;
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
      for (const those of [this.undressed, this.unsettled, this.between, this.redressed]) those.delete(surface);
    }
    if (surface === this.ground) this.ground = undefined;
    for (const kind of [this.things, this.surfaces, this.views, this.outlines]) kind.delete(number);
  }

  // --- What follows from it ---

  // After each batch of commands, and for whoever looks from another room: a door between two shows itself in the light of the
  // one that it is seen from.
  settle(eye: THREE.Vector3): void {
    this.shapes.finish();
    this.lines.settle();
    for (const surface of this.relit.length ? this.surfaces.values() : []) {
      if (this.relit.some((place) => place.intersectsBox(surface.bounds))) this.unsettled.add(surface);
    }
    this.relit.length = 0;
    const before = this.viewedFrom, room = this.viewedFrom = this.rooms.at(eye);
    if (room !== before) for (const [surface, rooms] of this.between) if (rooms.includes(room!) || rooms.includes(before!)) this.undressed.add(surface);
    for (const surface of this.undressed) if (surface.thing.shown && !this.unsettled.has(surface)) this.dress(surface);
    this.undressed.clear();
    for (const surface of this.unsettled) this.settleSurface(surface);
    if (this.unsettled.size) this.measureCasters();
    this.unsettled.clear();
    this.palette.refresh();
    if (this.skyChanged) this.settleSky();
  }

  private settleSky(): void {
    this.skyChanged = false;
    const before = { sky: this.sky.brightness, exposure: outdoors.caughtFor };
    this.sky.set(this.materials.told(this.skyMaterial), this.textures.unpacked(this.skyPicture));
    this.sky.catch();
    outdoors.reflections = this.sky.reflections;
    outdoors.caughtFor = this.exposure;
    this.materials.reflectionsChanged(outdoors);
    this.rooms.allStale();
    for (const room of this.rooms.all()) {
      if (room.reflections && this.sky.brightness === before.sky) continue;
      room.assumeLight(this.sky.brightness * this.exposure, before.sky * before.exposure);
      this.materials.reflectionsChanged(room);
    }
  }

  // What the GPU was given comes back by itself, but not what it has drawn.
  drawAllAgain(): void {
    this.skyChanged = true;
    this.changes.shadows++;
    this.changes.shell++;
    this.rooms.allStale();
    this.palette.paintAllAgain();
    this.farRooms.gatherAllAgain();
  }

  // Where lights matter: around the eye, and for who looks at a home from outside in its middle.
  focusFrom(eye: THREE.Vector3): THREE.Vector3 {
    return this.casters.containsPoint(eye) ? eye : this.casters.getCenter(new THREE.Vector3());
  }

  get leastLight(): number { return leastLight(this.sky.brightness, this.lights.evening); }

  get groundColor(): THREE.Color { return toColor(this.materials.told(this.ground?.materials[0] ?? 0)?.color ?? [1, 1, 1]); }

  // Lines and texts that help people to plan.
  aidsFor(layers: THREE.Layers): THREE.Object3D[] {
    const labels = [...this.labels.values()].map(({ drawn }) => drawn);
    return [...this.lines.shownTo(layers), ...labels.filter((label) => label.visible && label.layers.test(layers))];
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
    surface.letLightThrough();
    mesh.renderOrder = this.materials.order(surface.materials[0]);
    mesh.castShadow = casts !== ShadowCasting.Off && !surface.isGround;
    if (surface.isGround) this.ground ??= surface;
    this.surfaceChanged(surface);
  }

  private dress(surface: Surface): void {
    const { mesh, casts } = surface, { geometry } = mesh;
    this.redressed.add(surface);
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
      leadsOutdoors: surface.materials.some((number) => this.materials.isGlass(number)) && this.leadsOutdoors(surface),
    };
    const materials = surface.materials.map((number) => this.materials.get(number, wish));
    mesh.material = geometry.groups.length ? materials : materials[0] ?? this.materials.get(0, wish);
    const isWhole = looksOf(mesh).every(({ alphaTest }) => !alphaTest);
    mesh.customDepthMaterial = mesh.customDistanceMaterial = isWhole ? shadowOfThing : undefined;
    this.farRooms.put(surface, wish.room);
  }

  // There is a room on one side of it only. Terraces are as high as their parapets.
  private leadsOutdoors({ bounds, mesh }: Surface): boolean {
    const BESIDE = 0.3, way = new THREE.Vector3().setFromMatrixColumn(mesh.matrixWorld, 2).setLength(BESIDE);
    const top = bounds.getCenter(new THREE.Vector3()).setY(bounds.max.y);
    return !!this.rooms.at(top.clone().add(way)) !== !!this.rooms.at(top.sub(way));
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
    this.changes.shadows++;
    if (surface.isShell) this.changes.shell++;
    if (!surface.bounds.isEmpty()) this.rooms.staleAround(surface.bounds);
  }
  private lightChanged(): void {
    this.changes.shadows++;
    this.rooms.allStale();
  }

  private measureCasters(): void {
    this.casters.makeEmpty();
    for (const { mesh, bounds } of this.surfaces.values()) if (mesh.castShadow && mesh.visible) this.casters.union(bounds);
    if (this.casters.isEmpty()) this.casters.set(new THREE.Vector3(-1, -1, -1), new THREE.Vector3(1, 1, 1));
  }

  private get skyPicture(): number { return this.materials.told(this.skyMaterial)?.colorMap ?? 0; }
}
