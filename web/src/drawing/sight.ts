// What walls hide from somebody who stands among them, and what therefore needn't be drawn. Walls are flat and upright, so a
// look at the plan is enough: each part of a wall that has no openings takes some of the directions around the eye, and what
// lies behind such parts in all of its directions is hidden. Closed doors and wardrobes are as good as walls. What lies above a
// ceiling, such as the one that it hangs from, is hidden by that.
import * as THREE from "three";
import { BELOW, DOORWAY, type Wall } from "./walls.ts";

const FLAT = 1e-4;         // metres that corners may lie beside their wall
const NARROWEST = 0.005;   // metres between two ceilings
const SLIT = 0.003;        // metres between a door and the wall around it that nobody sees through
const STEEP = 0.3;         // metres down for each metre forward: whoever looks so doesn't see through below a door
const CORNER = 0.05;       // metres between two walls that meet
const GAP = 1e-4;          // radians between two walls that nobody sees through
const MARGIN = 2e-3;       // radians that things have to lie behind a wall's edge: pictures are as sharp as their pixels

// Directions in which a wall hides what is behind it; how far away it is, its plane, and the farthest of what closes it.
interface Part { from: number; to: number; wall: Wall; away: number; distance: number; behind: number }

const meet = (wall: Wall, other: Wall): boolean => wall.ends.some((end) => other.ends.some((place) => place.distanceTo(end) < CORNER));

export class Sight {
  private parts: Part[] = [];  // in their order, without overlaps

  // A camera looks through what is closer than `nearest`.
  constructor(private readonly eye: THREE.Vector3, private readonly nearest: number, walls: Iterable<Wall>, private readonly ceilings: THREE.Box3[]) {
    const place = eye.clone().setY(0), near: Part[] = [], above: Part[] = [];
    for (const wall of walls) {
      const distance = wall.normal.dot(place) - wall.normal.dot(wall.ends[0]);
      if (distance <= nearest || eye.y >= wall.top) continue;
      const [from, to] = wall.ends.map((end) => this.directionOf(end.x, end.z)).sort((a, b) => a - b);
      const away = new THREE.Line3(...wall.ends).closestPointToPoint(place, true, new THREE.Vector3()).distanceTo(place);
      const part = { wall, distance, behind: distance + wall.depth, away }, parts = eye.y > wall.bottom ? near : above;
      if (to - from < Math.PI) parts.push({ from, to, ...part });
      else parts.push({ from: -Math.PI, to: from, ...part }, { from: to, to: Math.PI, ...part });
    }
    const doors = near.filter(({ wall: { ends: [from, to] } }) => from.distanceTo(to) > DOORWAY);
    const closed = above.flatMap((part) => {
      const door = doors.find((other) => this.isClosedBy(other, part));
      return door ? [{ ...part, wall: { ...part.wall, bottom: door.wall.bottom }, behind: Math.max(part.behind, door.behind) }] : [];
    });
    const rise = ({ wall, away }: Part) => (wall.top - eye.y) / away;
    for (const part of [...near, ...closed].sort((a, b) => rise(b) - rise(a))) this.add(part);
  }

  // Whether a door leaves nothing open below a wall that goes on above it.
  private isClosedBy(door: Part, { wall: { normal, ends: [from, to], bottom }, distance }: Part): boolean {
    if (door.wall.normal.dot(normal) < 1 - 1e-6) return false;
    const { eye } = this, { top, ends: [left, right] } = door.wall, slit = SLIT / distance;
    const across = ({ x, z }: THREE.Vector3, away: number) => (normal.z * (eye.x - x) - normal.x * (eye.z - z)) / away;
    return (top - eye.y) / door.distance > (bottom - eye.y) / distance - slit &&
      across(left, door.distance) < across(from, distance) + slit && across(right, door.distance) > across(to, distance) - slit;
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

  // Takes the directions that higher walls have left.
  private add({ from, to, ...rest }: Part): void {
    const parts: Part[] = [];
    const take = (end: number) => { if (end - from > GAP) parts.push({ from, to: end, ...rest }); };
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
    const { parts } = this, [first, last] = [from + MARGIN, to - MARGIN];
    for (const [i, part] of parts.entries()) {
      if (from > to - GAP) break;
      if (part.to < from + GAP) continue;
      // What lies in a corner is only behind one of its walls.
      const corner = part.to < first ? parts[i + 1] : part.from > last ? parts[i - 1] : undefined;
      if (part.from > from + GAP || !(corner && meet(part.wall, corner.wall)) && !this.isBehind(min, max, part)) return false;
      from = part.to;
    }
    return from > to - GAP;
  }

  private isBehind(min: THREE.Vector3, max: THREE.Vector3, { wall, distance, behind }: Part): boolean {
    const { eye } = this, { normal, bottom, top } = wall;
    const nearest = normal.x * eye.x + normal.z * eye.z
      - Math.max(normal.x * min.x, normal.x * max.x) - Math.max(normal.z * min.z, normal.z * max.z);
    if (nearest < behind + FLAT) return false;
    // How high people would look past its top and its bottom.
    const above = distance / nearest * Math.max(max.y - eye.y, 0), below = behind / nearest * Math.max(eye.y - min.y, 0), margin = MARGIN * distance;
    const slit = eye.y - bottom > STEEP * distance ? BELOW : FLAT;
    return eye.y + above < top - margin && (min.y > bottom - slit || eye.y - below > bottom + margin);
  }
}
