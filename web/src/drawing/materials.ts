// Looks, by the engine's numbers. Thousands of its materials look like a few hundred different ones, which are then drawn
// as one. A look has a variant for each room it is seen in, since each room has its own reflections; all variants share
// their GPU programs.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import { BlendMode, Look, type Material as Told } from "./commands.ts";
import type { Palette } from "./palette.ts";
import { outdoors, type Surroundings } from "./rooms.ts";
import { colorEachPart, fillFromBelow, lightLikeARoom, shadeLikeGround, tileTextures } from "./shaders.ts";
import type { Textures } from "./textures.ts";
import { shaderOf } from "./three_inside.ts";

// What a surface asks of its material besides the look.
export interface Wish { room: Surroundings; hasColors: boolean; castsFromBothSides: boolean; isGround: boolean; leadsOutdoors: boolean }

// Surfaces with this order or a higher one are drawn over whatever stands in front of them.
const OVER_EVERYTHING = 4000;
const USUAL_ORDER = { [BlendMode.Opaque]: 2000, [BlendMode.Cutout]: 2450, [BlendMode.Fade]: 3000, [BlendMode.Transparent]: 3000 };

interface Variant {
  entry: Entry;
  key: string;
  material: THREE.MeshStandardMaterial | THREE.MeshBasicMaterial;
  room: Surroundings;
}

class Entry {
  readonly variants = new Map<string, Variant>();
  readonly level = { value: 2 };
  readonly tiling = { value: new THREE.Matrix3() };
  users = 0;  // of the engine's materials
  // `key` is all that is seen of it. One that fades changes with every frame, so it stays by itself and has none.
  constructor(readonly told: Told, readonly key?: string) {}

  // Opaque and like most others, so that the mean colours are all there is to see from afar.
  get isPlain(): boolean {
    const { look, blend, writesDepth, doubleSided, order } = this.told;
    return (look === Look.Lit || look === Look.Unlit) && blend === BlendMode.Opaque && !!writesDepth && !doubleSided && order < 0;
  }
  get isGlass(): boolean { return this.told.look === Look.Lit && this.told.blend === BlendMode.Transparent; }
  get glows(): boolean { return this.told.emission.some((value, channel) => channel < 3 && value > 0); }
}

const PLAIN: Told = {
  number: 0, look: Look.Lit, blend: BlendMode.Opaque, writesDepth: 1, doubleSided: 0, order: -1, color: new Float32Array([1, 1, 1, 1]),
  emission: new Float32Array(4), roughness: 1, metallic: 0, bump: 0, cutoff: 0, fill: 0, colorMap: 0, roughnessMap: 0, normalMap: 0,
  emissionMap: 0, tiling: new Float32Array([1, 1]), offset: new Float32Array(2), rotation: 0, exposure: 1,
};
const SCALARS = (Object.keys(PLAIN) as (keyof Told)[]).filter((name) => typeof PLAIN[name] === "number" && name !== "number" && name !== "fill");
const keyOf = (told: Told): string =>
  [...SCALARS.map((name) => told[name]), told.fill, ...told.color, ...told.emission, ...told.tiling, ...told.offset].join();

const areSame = (some: Float32Array, others: Float32Array, count = some.length): boolean => {
  for (let i = 0; i < count; i++) if (some[i] !== others[i]) return false;
  return true;
};
// But for how far they have faded.
const lookAlike = (one: Told, other: Told): boolean => SCALARS.every((name) => one[name] === other[name]) &&
  areSame(one.color, other.color, 3) && areSame(one.emission, other.emission) && areSame(one.tiling, other.tiling) && areSame(one.offset, other.offset);

const opacityOf = ({ blend, color }: Told): number => blend === BlendMode.Opaque || blend === BlendMode.Cutout ? 1 : color[3];

// What a material's surfaces need after it has changed.
export enum Need { Nothing, Dressing, Settling }

export const isFadedAway = ({ transparent, opacity, blending }: THREE.Material): boolean =>
  transparent && opacity === 0 && blending === THREE.NormalBlending;

// Clear, however little it has faded.
export const isGlass = (material: THREE.Material): boolean => "CLEAR" in (material.defines ?? {});

export class Materials {
  private readonly entries = new Map<number, Entry>();
  private readonly looks = new Map<string, Entry>();  // those that others can share
  private readonly inRooms = new Map<Surroundings, Set<Variant>>();
  private readonly roomNumbers = new WeakMap<Surroundings, number>();
  private lastRoom = 0;
  private readonly ofMany = new Entry(PLAIN);  // of many things at once, which bring their own colours
  private readonly shaders = new WeakSet<object>();  // that stay
  private readonly missing = new THREE.MeshBasicMaterial({ visible: false });

  private evenLight: THREE.Texture | undefined;
  private exposure = 1;

  // `catchEvenLight` makes the reflections of light that comes from all sides alike. Without occlusion nobody waits for it.
  constructor(
    private readonly renderer: THREE.WebGLRenderer, private readonly textures: Textures, private readonly palette: Palette, private readonly hasOcclusion: boolean,
    private readonly catchEvenLight: () => THREE.Texture) {}

  told(number: number): Told | undefined { return this.entries.get(number)?.told; }
  order(number: number): number {
    const told = this.told(number);
    return !told ? 0 : told.order >= 0 ? told.order : USUAL_ORDER[told.blend as BlendMode];
  }

  isGlass(number: number): boolean { return !!this.entries.get(number)?.isGlass; }
  glows(number: number): boolean { return !!this.entries.get(number)?.glows; }

  set(told: Told): Need {
    const before = this.entries.get(told.number), isFading = !!before && lookAlike(before.told, told);
    if (isFading && before.key === undefined) {
      this.fade(before, told);
      return Need.Nothing;
    }
    const key = keyOf(told);
    let entry = this.looks.get(key);
    if (!entry) {
      const own = { ...told, color: told.color.slice(), emission: told.emission.slice(), tiling: told.tiling.slice(), offset: told.offset.slice() };
      entry = new Entry(own, isFading ? undefined : key);
      if (!isFading) this.looks.set(key, entry);
    }
    if (entry === before) return Need.Nothing;
    entry.users++;
    if (before) this.leave(before);
    this.entries.set(told.number, entry);
    const isSameKind = before?.told.look === told.look && before.told.blend === told.blend && before.told.order === told.order;
    return isSameKind && before.glows === entry.glows ? Need.Dressing : Need.Settling;
  }

  get(number: number, wish: Wish): THREE.Material {
    const entry = this.entries.get(number);
    return !entry || entry.told.look === Look.Sky ? this.missing : this.variantOf(entry, wish);
  }

  // Where the palette has a look's colours, if nothing else of it matters from afar.
  colorsOf(number: number): { place: number; isPatterned: boolean; glows: boolean } | undefined {
    const entry = this.entries.get(number);
    if (!entry?.isPlain) return undefined;
    return { place: this.palette.placeOf(entry), isPatterned: entry.told.colorMap > 0, glows: entry.glows };
  }
  // For many things of a room, each in the palette's colours.
  forMany(room: Surroundings): THREE.Material {
    return this.variantOf(this.ofMany, { room, hasColors: false, castsFromBothSides: true, isGround: false, leadsOutdoors: false });
  }

  private variantOf(entry: Entry, wish: Wish): THREE.Material {
    const isLit = entry.told.look === Look.Lit, isGround = wish.isGround && !isLit;
    const isWindow = wish.leadsOutdoors && entry.isGlass;
    const key = `${isLit ? this.numberOf(wish.room) : ""} ${wish.hasColors} ${wish.castsFromBothSides} ${isGround} ${isWindow}`;
    let variant = entry.variants.get(key);
    if (!variant) {
      const material = isLit ? new THREE.MeshStandardMaterial() : new THREE.MeshBasicMaterial({ toneMapped: false });
      const look = entry.told.look, isOfMany = entry === this.ofMany;
      material.onBeforeCompile = (shader) => {
        tileTextures(shader, entry.tiling);
        if (look === Look.Lit) lightLikeARoom(shader, wish.room.box, isWindow);
        if (look === Look.Dissolve) fillFromBelow(shader, entry.level);
        if (isGround) shadeLikeGround(shader);
        if (isOfMany) colorEachPart(shader, this.palette.texture);
      };
      material.customProgramCacheKey = () => `${Look[look]} ${isGround} ${isOfMany}`;
      material.vertexColors = wish.hasColors;
      if (wish.castsFromBothSides) material.shadowSide = THREE.DoubleSide;
      const room = isLit ? wish.room : outdoors;  // the others look the same everywhere
      variant = { entry, key, material, room };
      entry.variants.set(key, variant);
      this.inRooms.set(room, (this.inRooms.get(room) ?? new Set()).add(variant));
      this.apply(entry, material);
      this.reflect(variant);
    }
    return variant.material;
  }

  // A texture is another object now, or gone.
  textureChanged(number: number): void {
    for (const entry of new Set(this.entries.values())) {
      const { colorMap, roughnessMap, normalMap, emissionMap } = entry.told;
      if (![colorMap, roughnessMap, normalMap, emissionMap].includes(number)) continue;
      for (const { material } of entry.variants.values()) this.apply(entry, material);
    }
  }

  expose(exposure: number): void {
    if (exposure === this.exposure) return;
    this.exposure = exposure;
    this.allReflectionsChanged();
  }

  // The room has caught other ones.
  reflectionsChanged(room: Surroundings): void {
    for (const variant of this.inRooms.get(room) ?? []) this.reflect(variant);
  }
  allReflectionsChanged(): void { for (const room of this.inRooms.keys()) this.reflectionsChanged(room); }

  forgetRoom(room: Surroundings): void {
    for (const variant of this.inRooms.get(room) ?? []) {
      this.drop(variant.material);
      variant.entry.variants.delete(variant.key);
    }
    this.inRooms.delete(room);
  }

  remove(number: number): boolean {
    const entry = this.entries.get(number);
    if (entry) this.leave(entry);
    return this.entries.delete(number);
  }

  private numberOf(room: Surroundings): number {
    if (!this.roomNumbers.has(room)) this.roomNumbers.set(room, ++this.lastRoom);
    return this.roomNumbers.get(room)!;
  }

  private leave(entry: Entry): void {
    if (--entry.users > 0) return;
    for (const variant of entry.variants.values()) {
      this.drop(variant.material);
      this.inRooms.get(variant.room)?.delete(variant);
    }
    if (entry.key !== undefined) this.looks.delete(entry.key);
    this.palette.forget(entry);
  }

  // The last material of a shader takes it along, and making that anew takes long. So one for each of them stays.
  private drop(material: Variant["material"]): void {
    const shader = shaderOf(this.renderer, material);
    if (!shader || this.shaders.has(shader)) material.dispose();
    else this.shaders.add(shader);
  }

  private reflect({ material, room }: Variant): void {
    if (!(material instanceof THREE.MeshStandardMaterial)) return;
    material.envMap = room.reflections ?? (this.evenLight ??= this.catchEvenLight());
    material.envMapIntensity = room.caughtFor / this.exposure;
  }

  private fade(entry: Entry, { color, fill }: Told): void {
    entry.told.color[3] = color[3];
    entry.told.fill = entry.level.value = fill;
    for (const { material } of entry.variants.values()) material.opacity = opacityOf(entry.told);
  }

  private apply(entry: Entry, material: Variant["material"]): void {
    const { told } = entry;
    const before = [material.map, material.alphaTest > 0, material.side];
    toColor(told.color, material.color);
    material.opacity = opacityOf(told);
    material.alphaTest = told.blend === BlendMode.Cutout ? told.cutoff : 0;
    material.side = told.doubleSided ? THREE.DoubleSide : THREE.FrontSide;
    material.transparent = told.blend === BlendMode.Fade || told.blend === BlendMode.Transparent;
    material.depthWrite = !!told.writesDepth;
    material.depthTest = told.order < OVER_EVERYTHING;
    material.map = this.textures.get(told.colorMap);
    entry.level.value = told.fill;
    entry.tiling.value.setUvTransform(told.offset[0], told.offset[1], told.tiling[0], told.tiling[1], 0, 0, 0);
    if (told.blend === BlendMode.Transparent) {
      material.blending = THREE.CustomBlending;
      material.blendSrc = THREE.OneFactor;
      material.blendDst = THREE.OneMinusSrcAlphaFactor;
    }
    if (material instanceof THREE.MeshStandardMaterial) {
      before.push(material.normalMap, material.roughnessMap, material.emissiveMap);
      material.roughness = told.roughness;
      material.metalness = told.metallic;
      toColor(told.emission, material.emissive);
      material.normalScale.setScalar(told.bump);
      material.normalMap = this.textures.get(told.normalMap);
      material.roughnessMap = this.textures.get(told.roughnessMap);
      material.emissiveMap = this.textures.get(told.emissionMap);
      const mirrors = told.metallic > 0 || entry === this.ofMany;
      material.defines = { STANDARD: "", ...(entry.isGlass && { CLEAR: "" }), ...(mirrors && { MIRRORS: "" }), ...(this.hasOcclusion && { OCCLUDED: "" }) };
    }
    const after = [material.map, material.alphaTest > 0, material.side];
    if (material instanceof THREE.MeshStandardMaterial) {
      after.push(material.normalMap, material.roughnessMap, material.emissiveMap);
    }
    // Only these ask for another GPU program.
    if (after.some((value, i) => !!value !== !!before[i] || i === 2 && value !== before[i])) material.needsUpdate = true;
  }
}
