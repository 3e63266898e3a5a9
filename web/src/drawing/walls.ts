// Finds what nobody looks through in the shapes of things: walls, closed doors and wardrobes, which are flat and upright, and
// ceilings.
import * as THREE from "three";

const MOST_CORNERS = 4000;  // of a mesh that is searched for walls
const MOST_WALLS = 40;     // of a mesh; what has more is round
const MOST_TRIANGLES = 100;  // of a wall; what has more is an ornament, which takes long to look through
const MOST_OF_DOOR = 500;  // triangles; what has more is one, too
const FLAT = 1e-4;         // metres that corners may lie beside their wall
const NARROWEST = 0.02;    // metres of wall that are worth a thought
export const DOORWAY = 0.4;  // metres that an opening has at least, which a wall goes on above
const FRAME = 0.15;        // metres that a door lies behind the front of its frame at most
const ROUND = 0.005;       // metres that the rounded edges of a frame take
const SLIT = 0.002;        // metres between a door and its frame that nobody sees through
export const BELOW = 0.012;  // metres between a door and the floor

// A part of a wall that is closed from its bottom, which may be the top of a doorway, to its top. Doors are so together with
// their frames, and lie as deep behind them. Its ends are on the plan.
export interface Wall { ends: [THREE.Vector3, THREE.Vector3]; normal: THREE.Vector3; bottom: number; top: number; depth: number }

type Triangle = [THREE.Vector3, THREE.Vector3, THREE.Vector3];
interface Face { triangle: Triangle; normal: THREE.Vector3 }
interface Plane { origin: THREE.Vector3; normal: THREE.Vector3; triangles: Triangle[] }

// The walls that a mesh consists of, as far as nobody looks through its materials.
export function wallsIn({ geometry, matrixWorld, material }: THREE.Mesh, isSolid: (look: THREE.Material) => boolean): Wall[] {
  const position = geometry.getAttribute("position"), { index } = geometry;
  if (!position || !index || position.count > MOST_CORNERS) return [];
  const corners = Array.from({ length: position.count }, (_, i) => new THREE.Vector3().fromBufferAttribute(position, i).applyMatrix4(matrixWorld));
  const heights = corners.map(({ y }) => y), height = Math.max(...heights) - Math.min(...heights);
  const turned = Math.sign(matrixWorld.determinant());  // a mirror turns triangles round
  const faces: Face[] = [], across = new THREE.Vector3();
  for (const { start, count, materialIndex = 0 } of geometry.groups.length ? geometry.groups : [{ start: 0, count: index.count }]) {
    if (!isSolid([material].flat()[materialIndex])) continue;
    for (let i = start; i < start + count; i += 3) {
      const triangle = [0, 1, 2].map((at) => corners[index.getX(i + at)]) as Triangle, [a, b, c] = triangle;
      const normal = b.clone().sub(a).cross(across.copy(c).sub(a)).multiplyScalar(turned);
      if (normal.length() > FLAT * FLAT) faces.push({ triangle, normal: normal.normalize() });
    }
  }
  const upright = faces.filter(({ normal }) => Math.abs(normal.y) < FLAT);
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
  const walls = planes.filter(({ triangles }) => triangles.length <= MOST_TRIANGLES).map((plane) => closedParts(plane)), all = walls.flat();
  return [...all, ...walls.flatMap((frame) => doorIn(frame, all, faces))];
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

// The closed door in a frame, which has a post on each side, as deep as the leaves lie, and goes on above them.
function doorIn(frame: Wall[], walls: Wall[], faces: Face[]): Wall[] {
  const [first] = frame, last = frame.at(-1), lowest = Math.min(...frame.map(({ bottom }) => bottom));
  if (!last || frame.length < 3 || Math.max(first.bottom, last.bottom) > lowest + ROUND) return [];
  if (frame.some(({ ends: [from] }, i) => i && from.distanceTo(frame[i - 1].ends[1]) > ROUND)) return [];

  const { normal, ends: [origin] } = first, way = new THREE.Vector3();
  const depthOf = (place: THREE.Vector3) => way.copy(origin).sub(place).dot(normal);
  const leaves = walls.filter((wall) => wall.normal.dot(normal) > 0.99 && wall.ends[0].distanceTo(wall.ends[1]) > DOORWAY)
    .map((wall) => depthOf(wall.ends[0])).filter((depth) => depth > FLAT && depth < FRAME);
  if (!leaves.length) return [];
  const depth = Math.max(...leaves);
  const isDeepAt = (edge: THREE.Vector3) => walls.some((side) => Math.abs(side.normal.dot(normal)) < 0.01 &&
    side.ends.some((near) => near.distanceTo(edge) < ROUND) && side.ends.some((far) => far.distanceTo(edge) > depth));
  if (![...first.ends, ...last.ends].every(isDeepAt)) return [];

  // Who stands right before it sees nothing but the frame and the leaves.
  const lies = ({ triangle }: Face, at: number) => triangle.every((corner) => Math.abs(depthOf(corner) - at) < ROUND);
  const seen = faces.filter((face) => face.normal.dot(normal) > FLAT && (lies(face, 0) || lies(face, depth))).map(({ triangle }) => triangle);
  if (seen.length > MOST_OF_DOOR) return [];
  return closedParts({ origin, normal, triangles: seen }, SLIT)
    .filter(({ ends: [from, to] }) => from.distanceTo(origin) < ROUND && to.distanceTo(last.ends[1]) < ROUND)
    .map((door) => ({ ...door, depth: depth + ROUND }));
}

function closedParts({ origin, normal, triangles }: Plane, slit = FLAT): Wall[] {
  const along = new THREE.Vector3(-normal.z, 0, normal.x), way = new THREE.Vector3();
  const flat = triangles.map((corners) => corners.map((corner): [number, number] => [way.copy(corner).sub(origin).dot(along), corner.y]));
  const heights = flat.flat().map(([, y]) => y), lowest = Math.min(...heights), top = Math.max(...heights);
  const steps = [...new Set(flat.flat().map(([x]) => x))].sort((a, b) => a - b), parts: { from: number; to: number; bottom: number }[] = [];
  steps.slice(1).forEach((to, i) => {
    const from = steps[i], last = parts.at(-1);
    if (to - from < FLAT) return;
    // No corner lies between two steps, so what holds at their ends holds for all of it.
    const there = flat.filter((corners) => corners.some(([x]) => x <= from) && corners.some(([x]) => x >= to));
    const bottom = Math.max(...[0.01, 0.99].map((share) => closedDownTo(from + (to - from) * share, there, top, slit)));
    if (bottom >= top - BELOW) return;
    if (last && from - last.to <= slit && Math.abs(bottom - last.bottom) <= BELOW) Object.assign(last, { to, bottom: Math.max(bottom, last.bottom) });
    else parts.push({ from, to, bottom });
  });
  const at = (x: number) => origin.clone().addScaledVector(along, x).setY(0);
  return parts.filter(({ from, to, bottom }) => to - from > (bottom > lowest + BELOW ? DOORWAY : NARROWEST))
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
