// A shape in its place, dressed in materials.
import * as THREE from "three";
import { ShadowCasting } from "./commands.ts";
import { isGlass } from "./materials.ts";
import type { Thing } from "./things.ts";
import { isCeiling, type Wall, wallsIn } from "./walls.ts";

export const NO_SHAPE = new THREE.BufferGeometry();
// Casts its shadow and isn't seen.
export const UNSEEN = new THREE.MeshBasicMaterial({ colorWrite: false, depthWrite: false, side: THREE.DoubleSide });
const UNDRAWN = new THREE.MeshBasicMaterial({ visible: false });
const SMALLEST_GROUND = 60;  // metres; what is longer is ground or sky and casts no shadow that matters
const SMALLEST_SHELL = 1.5;  // metres, of what leaves a mark on the ground around a home

export const looksOf = ({ material }: THREE.Mesh): THREE.Material[] => [material].flat();

const isSolid = (look: THREE.Material): boolean =>
  look instanceof THREE.MeshStandardMaterial && !look.transparent && !look.alphaTest && look.depthWrite && look.depthTest;

export class Surface {
  readonly mesh = new THREE.Mesh(NO_SHAPE);
  readonly bounds = new THREE.Box3();
  shape = 0;
  materials: number[] = [];
  casts = ShadowCasting.On;
  private knownWalls: Wall[] | undefined;
  private knownAsCeiling: boolean | undefined;
  private panes: Surface | undefined;
  constructor(readonly thing: Thing) {}

  // Walls that haven't been found by then hide nothing yet.
  wallsFoundBy(deadline: number): Wall[] {
    if (!this.knownWalls && performance.now() > deadline) return [];
    return this.knownWalls ??= wallsIn(this.mesh, isSolid);
  }
  get isCeiling(): boolean { return this.knownAsCeiling ??= isCeiling(this.mesh, this.bounds, isSolid); }
  lookChanged(): void { this.knownWalls = this.knownAsCeiling = undefined; }

  // Its panes, without their frames.
  onlyGlass(): Surface {
    const { mesh, thing, bounds, materials } = this, panes = this.panes ??= new Surface(thing);
    panes.bounds.copy(bounds);
    panes.materials = materials;
    panes.mesh.geometry = mesh.geometry;
    panes.mesh.material = looksOf(mesh).map((look) => isGlass(look) ? look : UNDRAWN);
    panes.mesh.matrixAutoUpdate = panes.mesh.matrixWorldAutoUpdate = false;
    panes.mesh.matrixWorld = thing.matrix;
    panes.mesh.layers.mask = mesh.layers.mask;
    panes.mesh.renderOrder = mesh.renderOrder;
    panes.mesh.receiveShadow = mesh.receiveShadow;
    return panes;
  }

  // Glass lets all light through, whatever else the same thing consists of. So does a lamp for lamps: their light begins inside.
  letLightThrough(): void {
    const { mesh } = this, drawn = (shadow: THREE.Material, isSolid: boolean) => { shadow.colorWrite = shadow.depthWrite = isSolid; };
    if (this.casts !== ShadowCasting.OfSunOnly && !looksOf(mesh).some(isGlass)) return;
    mesh.onBeforeShadow = (_renderer, _scene, _camera, from, _shape, shadow, group) => {
      const part = group as unknown as THREE.GeometryGroup | null;  // three.js' types take it for something else
      const isThrough = this.casts === ShadowCasting.OfSunOnly && from instanceof THREE.PerspectiveCamera;
      drawn(shadow, !isThrough && !isGlass(looksOf(mesh)[part?.materialIndex ?? 0]));
    };
    mesh.onAfterShadow = (_renderer, _scene, _camera, _from, _shape, shadow) => drawn(shadow, true);
  }

  get uses(): number[] { return [this.shape, ...this.materials]; }
  get isGround(): boolean { return this.bounds.getSize(new THREE.Vector3()).length() > SMALLEST_GROUND; }
  get isShell(): boolean {
    const { x, z } = this.bounds.getSize(new THREE.Vector3());
    return Math.max(x, z) > SMALLEST_SHELL && !this.isGround;
  }
}
