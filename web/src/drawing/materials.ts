// Looks, by the engine's numbers. A material has a variant for each room it is seen in, since each room has its own
// reflections; all variants share their GPU programs.
import * as THREE from "three";
import { BlendMode, Look, type Material as Told } from "./commands.ts";
import { fillFromBelow, lightLikeARoom, OUTDOORS, type RoomBox, shadeLikeGround, tileTextures } from "./shaders.ts";
import type { Textures } from "./textures.ts";

// Reflections and the light of walls were caught for some exposure. Until they are caught anew, they stay as bright in
// the picture.
export interface Surroundings { box: RoomBox; reflections: THREE.Texture | null; caughtFor: number; wallsCaughtFor: number }
// Even light, of rooms that haven't caught any yet.
export const ASSUMED_LIGHT = 0.3;

// What a surface asks of its material besides the look.
export interface Wish { room: Surroundings; hasColors: boolean; castsFromBothSides: boolean; isGround: boolean }

// Surfaces with this order or a higher one are drawn over whatever stands in front of them.
const OVER_EVERYTHING = 4000;
const USUAL_ORDER = { [BlendMode.Opaque]: 2000, [BlendMode.Cutout]: 2450, [BlendMode.Fade]: 3000, [BlendMode.Transparent]: 3000 };

interface Variant {
  entry: Entry;
  key: string;
  material: THREE.MeshStandardMaterial | THREE.MeshBasicMaterial;
  room: Surroundings;
  wallLight: { value: number };
}

class Entry {
  readonly variants = new Map<string, Variant>();
  readonly level = { value: 2 };
  readonly tiling = { value: new THREE.Matrix3() };
  constructor(public told: Told) {}
}

export const toColor = (channels: ArrayLike<number>, color = new THREE.Color()): THREE.Color =>
  color.setRGB(channels[0], channels[1], channels[2], THREE.SRGBColorSpace);

// Clear, however little it has faded.
export const isGlass = (material: THREE.Material): boolean => "CLEAR" in (material.defines ?? {});

export const isGlowing = (material: THREE.Material): boolean =>
  material instanceof THREE.MeshStandardMaterial && Math.max(...material.emissive.toArray()) > 0;

export class Materials {
  private readonly entries = new Map<number, Entry>();
  private readonly inRooms = new Map<Surroundings, Set<Variant>>();
  private readonly roomNumbers = new WeakMap<Surroundings, number>();
  private lastRoom = 0;
  private readonly missing = new THREE.MeshBasicMaterial({ visible: false });

  private exposure = 1;

  // `evenLight` comes from all sides alike.
  constructor(private readonly textures: Textures, private readonly evenLight: THREE.Texture) {}

  told(number: number): Told | undefined { return this.entries.get(number)?.told; }
  order(number: number): number {
    const told = this.told(number);
    return !told ? 0 : told.order >= 0 ? told.order : USUAL_ORDER[told.blend as BlendMode];
  }

  glows(number: number): boolean { return !!this.told(number)?.emission.some((value, channel) => channel < 3 && value > 0); }

  // Whether its surfaces must be looked at again.
  set(told: Told): boolean {
    const own = { ...told, color: told.color.slice(), emission: told.emission.slice(), tiling: told.tiling.slice(), offset: told.offset.slice() };
    const entry = this.entries.get(told.number);
    if (!entry) {
      this.entries.set(told.number, new Entry(own));
      return true;
    }
    const glowed = this.glows(told.number), sameKind = entry.told.look === told.look && entry.told.blend === told.blend && entry.told.order === told.order;
    entry.told = own;
    if (!sameKind) this.dropVariants(entry);
    for (const { material } of entry.variants.values()) this.apply(entry, material);
    return !sameKind || glowed !== this.glows(told.number);
  }

  get(number: number, wish: Wish): THREE.Material {
    const entry = this.entries.get(number);
    if (!entry || entry.told.look === Look.Sky) return this.missing;
    const isLit = entry.told.look === Look.Lit, isGround = wish.isGround && !isLit;
    const key = `${isLit ? this.numberOf(wish.room) : ""} ${wish.hasColors} ${wish.castsFromBothSides} ${isGround}`;
    let variant = entry.variants.get(key);
    if (!variant) {
      const material = isLit ? new THREE.MeshStandardMaterial() : new THREE.MeshBasicMaterial({ toneMapped: false });
      const look = entry.told.look, wallLight = { value: 1 };
      material.onBeforeCompile = (shader) => {
        tileTextures(shader, entry.tiling);
        if (look === Look.Lit) lightLikeARoom(shader, wish.room.box, wallLight);
        if (look === Look.Dissolve) fillFromBelow(shader, entry.level);
        if (isGround) shadeLikeGround(shader);
      };
      material.customProgramCacheKey = () => `${Look[look]} ${isGround}`;
      material.vertexColors = wish.hasColors;
      if (wish.castsFromBothSides) material.shadowSide = THREE.DoubleSide;
      const room = isLit ? wish.room : outdoors;  // the others look the same everywhere
      variant = { entry, key, material, room, wallLight };
      entry.variants.set(key, variant);
      this.inRooms.set(room, (this.inRooms.get(room) ?? new Set()).add(variant));
      this.apply(entry, material);
      this.reflect(variant);
    }
    return variant.material;
  }

  // A texture is another object now, or gone.
  textureChanged(number: number): void {
    for (const entry of this.entries.values()) {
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
      variant.material.dispose();
      variant.entry.variants.delete(variant.key);
    }
    this.inRooms.delete(room);
  }

  remove(number: number): boolean {
    const entry = this.entries.get(number);
    if (entry) this.dropVariants(entry);
    return this.entries.delete(number);
  }

  private numberOf(room: Surroundings): number {
    if (!this.roomNumbers.has(room)) this.roomNumbers.set(room, ++this.lastRoom);
    return this.roomNumbers.get(room)!;
  }

  private dropVariants(entry: Entry): void {
    for (const variant of entry.variants.values()) {
      variant.material.dispose();
      this.inRooms.get(variant.room)?.delete(variant);
    }
    entry.variants.clear();
  }

  private reflect({ material, room, wallLight }: Variant): void {
    if (!(material instanceof THREE.MeshStandardMaterial)) return;
    material.envMap = room.reflections ?? this.evenLight;
    material.envMapIntensity = room.caughtFor / this.exposure;
    wallLight.value = room.wallsCaughtFor / this.exposure;
  }

  private apply(entry: Entry, material: Variant["material"]): void {
    const { told } = entry;
    const before = [material.map, material.alphaTest > 0, material.side];
    toColor(told.color, material.color);
    material.opacity = told.blend === BlendMode.Opaque || told.blend === BlendMode.Cutout ? 1 : told.color[3];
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
      material.defines = { STANDARD: "", ...(told.blend === BlendMode.Transparent && { CLEAR: "" }) };
    }
    const after = [material.map, material.alphaTest > 0, material.side];
    if (material instanceof THREE.MeshStandardMaterial) {
      after.push(material.normalMap, material.roughnessMap, material.emissiveMap);
    }
    // Only these ask for another GPU program.
    if (after.some((value, i) => !!value !== !!before[i] || i === 2 && value !== before[i])) material.needsUpdate = true;
  }
}

export const outdoors: Surroundings = { box: OUTDOORS, reflections: null, caughtFor: 0, wallsCaughtFor: 0 };
