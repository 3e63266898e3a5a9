// What walls hide from somebody who stands among them, and what therefore needn't be drawn. Walls are flat and upright, so a
// look at the plan is enough: each part of a wall that has no openings takes some of the directions around the eye, and what
// lies behind such parts in all of its directions is hidden. Closed doors and wardrobes are as good as walls. What lies above a
// ceiling, such as the one that it hangs from, is hidden by that.
import * as THREE from "three";

const MOST_CORNERS = 4000;  // of a mesh that is searched for walls
const MOST_WALLS = 40;     // of a mesh; what has more is round
const MOST_TRIANGLES = 100;  // of a wall; what has more is an ornament, which takes long to look through
const FLAT = 1e-4;         // metres that corners may lie beside their wall
const NARROWEST = 0.005;   // metres of wall that are worth a thought
const GAP = 1e-4;          // radians between two walls that nobody sees through
const MARGIN = 2e-3;       // radians that things have to lie behind a wall's edge: pictures are as sharp as their pixels

// A part of a wall that is closed from its bottom to its top.
export interface Wall { ends: [THREE.Vector3, THREE.Vector3]; normal: THREE.Vector3; bottom: number; top: number }

type Triangle = [THREE.Vector3, THREE.Vector3, THREE.Vector3];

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
  const planes: { origin: THREE.Vector3; normal: THREE.Vector3; triangles: Triangle[] }[] = [];
  const planeOf = ([a, b, c]: Triangle, facing: THREE.Vector3) => planes.find(({ origin, normal }) =>
    facing.dot(normal) > 0.99 && [a, b, c].every((corner) => Math.abs(across.copy(corner).sub(origin).dot(normal)) < FLAT));
  for (const { triangle, normal } of upright) {
    const [a, b, c] = triangle, isTall = Math.max(a.y, b.y, c.y) - Math.min(a.y, b.y, c.y) > height / 2;
    if (isTall && !planeOf(triangle, normal)) planes.push({ origin: a, normal, triangles: [] });
    if (planes.length > MOST_WALLS) return [];
  }
  for (const { triangle, normal } of upright) planeOf(triangle, normal)?.triangles.push(triangle);
  return planes.flatMap(({ origin, normal, triangles }) => triangles.length > MOST_TRIANGLES ? [] : closedParts(origin, normal, triangles));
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

function closedParts(origin: THREE.Vector3, normal: THREE.Vector3, triangles: Triangle[]): Wall[] {
  const along = new THREE.Vector3(-normal.z, 0, normal.x), way = new THREE.Vector3();
  const flat = triangles.map((corners) => corners.map((corner): [number, number] => [way.copy(corner).sub(origin).dot(along), corner.y]));
  const heights = flat.flat().map(([, y]) => y), bottom = Math.min(...heights), top = Math.max(...heights);
  const steps = [...new Set(flat.flat().map(([x]) => x))].sort((a, b) => a - b), walls: Wall[] = [];
  const at = (x: number) => origin.clone().addScaledVector(along, x).setY(bottom);
  let begin: number | undefined;
  steps.forEach((x, i) => {
    // No corner lies between two steps, so what holds at their ends holds for all of it.
    const isClosed = i + 1 < steps.length &&
      [0.01, 0.99].every((share) => coveredAt(x + (steps[i + 1] - x) * share, flat) > top - bottom - FLAT);
    if (isClosed) begin ??= x;
    else if (begin !== undefined) {
      if (x - begin > NARROWEST) walls.push({ ends: [at(begin), at(x)], normal, bottom, top });
      begin = undefined;
    }
  });
  return walls;
}

// How much of an upright line the triangles cover.
function coveredAt(x: number, triangles: [number, number][][]): number {
  const spans = triangles.flatMap((corners) => {
    const crossings = corners.flatMap(([x0, y0], i) => {
      const [x1, y1] = corners[(i + 1) % 3];
      return (x0 < x) === (x1 < x) ? [] : [y0 + (y1 - y0) * (x - x0) / (x1 - x0)];
    });
    return crossings.length ? [crossings.sort((a, b) => a - b)] : [];
  });
  let covered = 0, reached = -Infinity;
  for (const [low, high] of spans.sort((a, b) => a[0] - b[0])) {
    covered += Math.max(high - Math.max(low, reached), 0);
    reached = Math.max(reached, high);
  }
  return covered;
}

// Directions in which a wall hides what is behind it, and how far its plane is from the eye.
interface Part { from: number; to: number; wall: Wall; distance: number }

export class Sight {
  private parts: Part[] = [];  // in their order, without overlaps

  // A camera looks through what is closer than `nearest`.
  constructor(private readonly eye: THREE.Vector3, private readonly nearest: number, walls: Iterable<Wall>, private readonly ceilings: THREE.Box3[]) {
    const near: (Part & { away: number })[] = [];
    for (const wall of walls) {
      const distance = wall.normal.dot(eye) - wall.normal.dot(wall.ends[0]);
      if (distance <= nearest || eye.y <= wall.bottom || eye.y >= wall.top) continue;
      const [from, to] = wall.ends.map((end) => this.directionOf(end.x, end.z)).sort((a, b) => a - b);
      const away = new THREE.Line3(...wall.ends).closestPointToPoint(eye, true, new THREE.Vector3()).distanceTo(eye);
      if (to - from < Math.PI) near.push({ from, to, wall, distance, away });
      else near.push({ from: -Math.PI, to: from, wall, distance, away }, { from: to, to: Math.PI, wall, distance, away });
    }
    for (const part of near.sort((a, b) => a.away - b.away)) this.add(part);
  }

  hides(bounds: THREE.Box3): boolean { return this.isBehindWalls(bounds) || this.ceilings.some((ceiling) => this.isAbove(bounds, ceiling)); }

  // All ways from the eye to it go through the ceiling.
  private isAbove({ min, max }: THREE.Box3, { min: from, max: to }: THREE.Box3): boolean {
    const { eye } = this, height = to.y - eye.y;
    if (height <= this.nearest || min.y < to.y + NARROWEST) return false;
    const margin = MARGIN * Math.max(to.x - from.x, to.z - from.z, height);
    return [min.y, max.y].every((y) => (["x", "z"] as const).every((side) => [min, max].every((corner) => {
      const place = eye[side] + (corner[side] - eye[side]) * height / (y - eye.y);
      return place > from[side] + margin && place < to[side] - margin;
    })));
  }

  private isBehindWalls({ min, max }: THREE.Box3): boolean {
    const { eye } = this;
    if (!this.parts.length || eye.x >= min.x && eye.x <= max.x && eye.z >= min.z && eye.z <= max.z) return false;
    const middle = this.directionOf((min.x + max.x) / 2, (min.z + max.z) / 2);
    let from = middle, to = middle;
    for (const x of [min.x, max.x]) {
      for (const z of [min.z, max.z]) {
        let direction = this.directionOf(x, z);
        if (direction - middle > Math.PI) direction -= 2 * Math.PI;
        if (middle - direction > Math.PI) direction += 2 * Math.PI;
        from = Math.min(from, direction - MARGIN);
        to = Math.max(to, direction + MARGIN);
      }
    }
    const isHidden = (from: number, to: number) => this.isHidden(min, max, from, to);
    if (from < -Math.PI) return isHidden(from + 2 * Math.PI, Math.PI) && isHidden(-Math.PI, to);
    if (to > Math.PI) return isHidden(from, Math.PI) && isHidden(-Math.PI, to - 2 * Math.PI);
    return isHidden(from, to);
  }

  private directionOf(x: number, z: number): number { return Math.atan2(z - this.eye.z, x - this.eye.x); }

  // Takes the directions that nearer walls have left.
  private add({ from, to, wall, distance }: Part): void {
    const parts: Part[] = [];
    const take = (end: number) => { if (end - from > GAP) parts.push({ from, to: end, wall, distance }); };
    for (const part of this.parts) {
      take(Math.min(part.from, to));
      parts.push(part);
      from = Math.max(from, part.to);
    }
    take(to);
    this.parts = parts;
  }

  // Between two directions.
  private isHidden(min: THREE.Vector3, max: THREE.Vector3, from: number, to: number): boolean {
    for (const part of this.parts) {
      if (from > to - GAP) break;
      if (part.to < from + GAP) continue;
      if (part.from > from + GAP || !this.isBehind(min, max, part)) return false;
      from = part.to;
    }
    return from > to - GAP;
  }

  private isBehind(min: THREE.Vector3, max: THREE.Vector3, { wall, distance }: Part): boolean {
    const { eye } = this, { normal, bottom, top } = wall;
    const nearest = normal.x * eye.x + normal.z * eye.z
      - Math.max(normal.x * min.x, normal.x * max.x) - Math.max(normal.z * min.z, normal.z * max.z);
    if (nearest < distance + FLAT) return false;
    // How high the wall is where people would look at its top and its bottom.
    const share = distance / nearest, margin = MARGIN * distance;
    return eye.y + share * Math.max(max.y - eye.y, 0) < top - margin && eye.y - share * Math.max(eye.y - min.y, 0) > bottom + margin;
  }
}
