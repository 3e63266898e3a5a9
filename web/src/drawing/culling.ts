// Which things a picture takes: those that a camera sees, those that cast shadows in it, and those that light a room.
import * as THREE from "three";
import type { Batch } from "./batch.ts";
import { isFadedAway } from "./materials.ts";
import type { Room } from "./rooms.ts";
import type { SceneCopy } from "./scene_copy.ts";
import { Sight } from "./sight.ts";
import { looksOf, type Surface, UNSEEN } from "./surface.ts";
import type { View } from "./view.ts";

const FLAT = 0.03;  // metres, of what belongs to the floor, such as carpets
const LONGEST_SEARCH = 8;  // milliseconds of a picture in which new things are searched for walls

export class Culling {
  constructor(private readonly copy: SceneCopy) {}

  // What lies in a camera's picture and isn't hidden by walls.
  inSight({ camera }: View): THREE.Object3D[] {
    const { copy } = this, { projectionMatrix, projectionMatrixInverse, matrixWorld, matrixWorldInverse, layers } = camera;
    const picture = new THREE.Frustum().setFromProjectionMatrix(new THREE.Matrix4().multiplyMatrices(projectionMatrix, matrixWorldInverse));
    const { together, alone } = copy.farRooms.inPicture(layers, picture);
    const shown = alone.filter(({ mesh, bounds }) =>
      mesh.visible && mesh.layers.test(layers) && !bounds.isEmpty() && !looksOf(mesh).every(isFadedAway));
    // Where all rays of the picture meet. Those of a plan don't.
    const { x, y, z, w } = new THREE.Vector4(0, 0, 1, 0).applyMatrix4(projectionMatrixInverse);
    const eye = new THREE.Vector3(x, y, z).divideScalar(w), corner = new THREE.Vector3(1, 1, -1).applyMatrix4(projectionMatrixInverse);
    const nearest = corner.distanceTo(eye);
    eye.applyMatrix4(matrixWorld);
    const hiding = Math.abs(w) > 1e-6 ? shown : [], around = hiding.filter(({ bounds: { min, max } }) => min.y < eye.y && eye.y < max.y);
    const ceilings = hiding.filter((surface) => surface.bounds.min.y > eye.y && surface.isCeiling).map(({ bounds }) => bounds);
    const deadline = performance.now() + LONGEST_SEARCH;
    const sight = new Sight(eye, nearest, around.flatMap((surface) => surface.wallsFoundBy(deadline)), ceilings);
    const isHidden = (bounds: THREE.Box3, looks: THREE.Material[] = []) =>
      !picture.intersectsBox(bounds) || looks.every(({ depthTest }) => depthTest) && sight.hides(bounds);
    return [
      ...together.filter(({ bounds }) => !isHidden(bounds)).map(({ batch }) => batch), ...copy.aidsFor(layers),
      ...shown.filter(({ mesh, bounds }) => !isHidden(bounds, looksOf(mesh))).map(({ mesh }) => mesh),
    ];
  }

  // Whatever casts a shadow, seen or not.
  casting({ camera }: View): THREE.Object3D[] {
    const { together, alone } = this.copy.farRooms.all(camera.layers);
    return [...together.map(({ batch }) => batch), ...alone.map(({ mesh }) => mesh)];
  }

  // What leaves its mark on the ground.
  onGround({ camera }: View): THREE.Object3D[] {
    const { together, alone } = this.copy.farRooms.all(camera.layers);
    return [...together.map(({ batch }) => batch), ...alone.filter((surface) => surface.isShell && isSolid(surface)).map(({ mesh }) => mesh)];
  }

  // What leaves one on the floor, in a place that begins there. Nobody sees those of far things.
  onFloor({ camera }: View, place: THREE.Box3): THREE.Object3D[] {
    const isStanding = (surface: Surface) => surface.mesh.castShadow && place.intersectsBox(surface.bounds) && isSolid(surface) &&
      surface.bounds.max.y > place.min.y + FLAT;
    return this.copy.farRooms.near(camera.layers).filter(isStanding).map(({ mesh }) => mesh);
  }

  // Draws what lights a room, with a camera that knows nothing of the engine's layers: all that the view shows, but nothing
  // that lets light through, no bulbs, since their light is there without them, none of the planning aids, and of other rooms
  // only what looks large from this one.
  fromWithin<T>(room: Room, { camera: { layers } }: View, draw: (things: THREE.Object3D[]) => T): T {
    const { farRooms, materials, drawn } = this.copy;
    const isLarge = (bounds: THREE.Box3) => bounds.min.distanceTo(bounds.max) > 1.5 * distanceBetween(bounds, room.bounds);
    const { together, alone } = farRooms.fromWithin(room, layers, isLarge), batches: Batch[] = together.map(({ batch }) => batch);
    const seen = alone.filter(({ mesh, bounds, thing, materials: looks }) => thing.shown && mesh.layers.test(layers) && isLarge(bounds) &&
      !looksOf(mesh).some(({ transparent }) => transparent) && !looks.some((number) => materials.glows(number)));
    for (const { mesh } of seen) mesh.layers.mask = 1;
    for (const batch of batches) batch.showGlowing(false);
    const things = [...batches, ...seen.map(({ mesh }) => mesh)];
    try {
      return drawn.only(things, () => draw(things));
    } finally {
      for (const batch of batches) batch.showGlowing(true);
      for (const { mesh, thing } of seen) mesh.layers.set(thing.layer);
    }
  }

  // What can't be seen through, on these layers.
  solids(layers: number): THREE.Mesh[] {
    if (!layers) return [];
    return [...this.copy.surfaces.values()].filter(({ mesh, thing }) =>
      mesh.visible && layers >>> thing.layer & 1 && !looksOf(mesh).some(isClear)).map(({ mesh }) => mesh);
  }

  // Draws without what takes no part in occlusion.
  withoutClear(draw: () => void): void {
    const { sky, drawn } = this.copy;
    const hidden = [sky.dome, ...drawn.children].filter((thing) => thing.visible && (thing === sky.dome || looksOf(thing as THREE.Mesh).some(isClear)));
    for (const thing of hidden) thing.visible = false;
    draw();
    for (const thing of hidden) thing.visible = true;
  }
}

const isSolid = ({ mesh }: Surface) => mesh.visible && looksOf(mesh).some((one) => one instanceof THREE.MeshStandardMaterial);
const isClear = (look: THREE.Material): boolean => look.transparent || look === UNSEEN;

function distanceBetween({ min, max }: THREE.Box3, other: THREE.Box3): number {
  const x = Math.max(min.x - other.max.x, other.min.x - max.x, 0), y = Math.max(min.y - other.max.y, other.min.y - max.y, 0);
  const z = Math.max(min.z - other.max.z, other.min.z - max.z, 0);
  return Math.hypot(x, y, z);
}
