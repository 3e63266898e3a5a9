// Finds what nobody looks through in the shapes of things: walls, closed doors and wardrobes, which are flat and upright, and
// ceilings.
import * as THREE from "three";

const MOST_CORNERS = 4000;  // of a mesh that is searched for walls
const MOST_WALLS = 40;     // of a mesh; what has more is round
const MOST_TRIANGLES = 100;  // of a wall; what has more is an ornament, which takes long to look through
const FLAT = 1e-4;         // metres that corners may lie beside their wall
const NARROWEST = 0.005;   // metres of wall that are worth a thought
const DOORWAY = 0.4;       // metres that an opening has at least, which a wall goes on above
const SLIT = 0.012;        // metres between a door and its frame, which is deeper than that
const FRAME = 0.15;        // metres that a door lies behind the front of its frame at most
const MOST_OF_DOOR = 0.75;  // what is no frame

// A part of a wall that is closed from its bottom, which may be the top of a doorway, to its top. Doors are so together with
// their frames, and lie as deep behind them. Its ends are on the plan.
export interface Wall { ends: [THREE.Vector3, THREE.Vector3]; normal: THREE.Vector3; bottom: number; top: number; depth: number }

type Triangle = [THREE.Vector3, THREE.Vector3, THREE.Vector3];
interface Plane { origin: THREE.Vector3; normal: THREE.Vector3; triangles: Triangle[] }

// The walls that a mesh consists of, as far as nobody looks through its materials.
export function wallsIn({ geometry, matrixWorld, material }: THREE.Mesh, isSolid: (look: THREE.Material) => boolean): Wall[] {
  const position = geometry.getAttribute("position"), { index } = geometry;
  if (!position || !index || position.count > MOST_CORNERS) return [];
  const corners = Array.from({ length: position.count }, (_, i) => new THREE.Vector3().fromBufferAttribute(position, i).applyMatrix4(matrixWorld));
  const heights = corners.map(({ y }) => y), height = Math.max(...heights) - Math.min(...heights);
  const turned = Math.sign(matrixWorld.determinant());  // a mirror turns triangles round
  const upright: { triangle: Triangle; normal: THREE.Vector3 }[] = [], across = new THREE.Vector3();
  for (const { start, count, materialIndex = 0 } of geometry.groups.length ? geometry.groups : [{ start: 0, count: index.count }]) {
    if (!isSolid([material].flat()[materialIndex])) continue;
    for (let i = start; i < start + count; i += 3) {
      const triangle = [0, 1, 2].map((at) => corners[index.getX(i + at)]) as Triangle, [a, b, c] = triangle;
      const normal = b.clone().sub(a).cross(across.copy(c).sub(a)).multiplyScalar(turned);
      if (normal.length() > FLAT * FLAT && Math.abs(normal.normalize().y) < FLAT) upright.push({ triangle, normal });
    }
  }
  // The end of a wall is the side of a triangle.
  const planes: Plane[] = [];
  const planeOf = ([a, b, c]: Triangle, facing: THREE.Vector3) => planes.find(({ origin, normal }) =>
    facing.dot(normal) > 0.99 && [a, b, c].every((corner) => Math.abs(across.copy(corner).sub(origin).dot(normal)) < FLAT));
  for (const { triangle, normal } of upright) {
    const [a, b, c] = triangle, isTall = Math.max(a.y, b.y, c.y) - Math.min(a.y, b.y, c.y) > height / 2;
    if (isTall && !planeOf(triangle, normal)) planes.push({ origin: a, normal, triangles: [] });
    if (planes.length > MOST_WALLS) return [];
  }
  for (const { triangle, normal } of upright) planeOf(triangle, normal)?.triangles.push(triangle);
  const flat = planes.filter(({ triangles }) => triangles.length <= MOST_TRIANGLES);
  return flat.flatMap((plane) => {
    const parts = closedParts(plane);
    return [...parts, ...doorsWith(parts, plane, flat)];
  });
}

// Whether it is nothing but a rectangle that is seen from below.
export function isCeiling({ geometry, matrixWorld, material }: THREE.Mesh, { min, max }: THREE.Box3, isSolid: (look: THREE.Material) => boolean): boolean {
  const position = geometry.getAttribute("position"), { index } = geometry;
  if (max.y - min.y > FLAT || index?.count !== 6 || position?.count !== 4 || ![material].flat().every(isSolid)) return false;
  const [first, second] = [0, 3].map((begin) => {
    const [a, b, c] = [0, 1, 2].map((at) => new THREE.Vector3().fromBufferAttribute(position, index.getX(begin + at)).applyMatrix4(matrixWorld));
    return b.sub(a).cross(c.sub(a)).y * Math.sign(matrixWorld.determinant());
  });
  const whole = -(max.x - min.x) * (max.z - min.z);  // each triangle is half of it, and can't be more
  return Math.max(first, second) < whole * (1 - FLAT);
}

const widthOf = ({ ends: [from, to] }: Wall): number => from.distanceTo(to);
const areaOf = (walls: Wall[]): number => walls.reduce((sum, wall) => sum + widthOf(wall) * (wall.top - wall.bottom), 0);

// Doors whose leaves lie in a plane, together with the frames before it.
function doorsWith(leaves: Wall[], { origin, normal, triangles }: Plane, planes: Plane[]): Wall[] {
  if (!leaves.some((leaf) => widthOf(leaf) > DOORWAY)) return [];
  const depthIn = (frame: Plane) => frame.normal.dot(normal) > 0.99 ? normal.dot(frame.origin) - normal.dot(origin) : 0;
  const frames = planes.filter((plane) => depthIn(plane) > FLAT && depthIn(plane) < FRAME);
  if (!frames.length) return [];
  const doors = closedParts({ origin, normal, triangles: [...triangles, ...frames.flatMap((frame) => frame.triangles)] }, SLIT);
  if (areaOf(leaves) < MOST_OF_DOOR * areaOf(doors)) return [];
  const depth = Math.max(...frames.map(depthIn)), forward = normal.clone().multiplyScalar(depth);
  return doors.map((door) => ({ ...door, ends: [door.ends[0].add(forward), door.ends[1].add(forward)], depth }));
}

function closedParts({ origin, normal, triangles }: Plane, slit = FLAT): Wall[] {
  const along = new THREE.Vector3(-normal.z, 0, normal.x), way = new THREE.Vector3();
  const flat = triangles.map((corners) => corners.map((corner): [number, number] => [way.copy(corner).sub(origin).dot(along), corner.y]));
  const heights = flat.flat().map(([, y]) => y), lowest = Math.min(...heights), top = Math.max(...heights);
  const steps = [...new Set(flat.flat().map(([x]) => x))].sort((a, b) => a - b), parts: { from: number; to: number; bottom: number }[] = [];
  steps.slice(1).forEach((to, i) => {
    // No corner lies between two steps, so what holds at their ends holds for all of it.
    const from = steps[i], bottom = Math.max(...[0.01, 0.99].map((share) => closedDownTo(from + (to - from) * share, flat, top, slit)));
    const last = parts.at(-1);
    if (to - from <= slit || bottom >= top - slit) return;
    if (last && from - last.to <= slit && Math.abs(bottom - last.bottom) <= slit) Object.assign(last, { to, bottom: Math.max(bottom, last.bottom) });
    else parts.push({ from, to, bottom });
  });
  const at = (x: number) => origin.clone().addScaledVector(along, x).setY(0);
  return parts.filter(({ from, to, bottom }) => to - from > (bottom > lowest + slit ? DOORWAY : NARROWEST))
    .map(({ from, to, bottom }) => ({ ends: [at(from), at(to)], normal, bottom, top, depth: 0 }));
}

// How far down the triangles cover an upright line from its top.
function closedDownTo(x: number, triangles: [number, number][][], top: number, slit: number): number {
  const spans = triangles.flatMap((corners) => {
    const crossings = corners.flatMap(([x0, y0], i) => {
      const [x1, y1] = corners[(i + 1) % 3];
      return (x0 < x) === (x1 < x) ? [] : [y0 + (y1 - y0) * (x - x0) / (x1 - x0)];
    });
    return crossings.length ? [crossings.sort((a, b) => a - b)] : [];
  });
  let reached = top;
  for (const [low, high] of spans.sort((a, b) => b[1] - a[1])) {
    if (high < reached - slit) break;
    reached = Math.min(reached, low);
  }
  return reached;
}
