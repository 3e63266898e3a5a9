// Shapes as they look from afar: corners that lie in the same small cube and face the same way become one, and triangles
// that lose a corner by that are gone. The simplifier of meshoptimizer leaves a fifth as many, but takes twice as long, and
// plants lose their leaves.
import * as THREE from "three";

const FEW = 100;  // triangles, of which none need to go

const known = new WeakMap<THREE.BufferGeometry, Map<number, THREE.BufferGeometry>>();

// With cubes of a size. It is kept for as long as the shape.
export function coarse(shape: THREE.BufferGeometry, size: number): THREE.BufferGeometry {
  if (shape.index!.count < FEW * 3) return shape;
  const made = known.get(shape) ?? new Map<number, THREE.BufferGeometry>(), one = made.get(size) ?? make(shape, size);
  if (!known.has(shape)) {
    known.set(shape, made);
    const forget = () => {
      shape.removeEventListener("dispose", forget);
      known.delete(shape);
      for (const other of made.values()) other.dispose();
    };
    shape.addEventListener("dispose", forget);
  }
  made.set(size, one);
  return one;
}

function make({ attributes, index, groups, boundingBox }: THREE.BufferGeometry, size: number): THREE.BufferGeometry {
  const { min, max } = boundingBox!, [positions, directions] = [attributes.position.array, attributes.normal.array];
  const up = Math.floor((max.y - min.y) / size) + 1, ahead = Math.floor((max.z - min.z) / size) + 1;
  const cornerIn = new Map<number, number>(), cornerOf = new Uint32Array(attributes.position.count), sums: number[] = [], counts: number[] = [];
  for (let i = 0; i < cornerOf.length; i++) {
    const at = i * 3, column = Math.floor((positions[at] - min.x) / size), row = Math.floor((positions[at + 1] - min.y) / size);
    const layer = Math.floor((positions[at + 2] - min.z) / size), key = ((column * up + row) * ahead + layer) * 6 + sideOf(directions, at);
    let corner = cornerIn.get(key);
    if (corner === undefined) {
      cornerIn.set(key, corner = counts.length);
      counts.push(0);
      sums.push(0, 0, 0, 0, 0, 0);
    }
    cornerOf[i] = corner;
    counts[corner]++;
    for (let axis = 0; axis < 3; axis++) {
      sums[corner * 6 + axis] += positions[at + axis];
      sums[corner * 6 + 3 + axis] += directions[at + axis];
    }
  }
  const shape = new THREE.BufferGeometry(), triangles: number[] = [], count = counts.length;
  for (const part of groups.length ? groups : [{ start: 0, count: index!.count, materialIndex: 0 }]) {
    const first = triangles.length, known = new Set<number>();
    for (let i = part.start; i < part.start + part.count; i += 3) {
      const a = cornerOf[index!.array[i]], b = cornerOf[index!.array[i + 1]], c = cornerOf[index!.array[i + 2]];
      if (a === b || b === c || c === a) continue;
      // From its lowest corner on, so that it is known again.
      const key = a < b && a < c ? (a * count + b) * count + c : b < c ? (b * count + c) * count + a : (c * count + a) * count + b;
      if (known.has(key)) continue;
      known.add(key);
      triangles.push(a, b, c);
    }
    shape.addGroup(first, triangles.length - first, part.materialIndex);
  }
  const places = new Float32Array(count * 3), normals = new Float32Array(count * 3);
  for (let corner = 0; corner < count; corner++) {
    const [x, y, z] = [3, 4, 5].map((i) => sums[corner * 6 + i]), length = Math.hypot(x, y, z) || 1;
    places.set([0, 1, 2].map((i) => sums[corner * 6 + i] / counts[corner]), corner * 3);
    normals.set([x / length, y / length, z / length], corner * 3);
  }
  shape.setAttribute("position", new THREE.BufferAttribute(places, 3));
  shape.setAttribute("normal", new THREE.BufferAttribute(normals, 3));
  shape.setIndex(triangles);
  return shape;
}

// One of six.
function sideOf(normals: ArrayLike<number>, at: number): number {
  const x = Math.abs(normals[at]), y = Math.abs(normals[at + 1]), z = Math.abs(normals[at + 2]);
  const axis = x > y && x > z ? 0 : y > z ? 1 : 2;
  return axis * 2 + Number(normals[at + axis] > 0);
}
