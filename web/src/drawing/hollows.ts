// Little light reaches into the hollows of a shape: between the cushions of a sofa, or to where a door lies in its frame. Each of
// its corners learns once how much is missing there, which then costs pictures nothing and is the same in all of them.
import * as THREE from "three";

const CELLS = 40;    // along the longest side of a shape
const MARGIN = 3;    // cells around it
const BEFORE = 1.5;  // cells before a corner, where is looked for what stands in its light
const FEW = 100;     // triangles, of what has no hollows
const GOLDEN = 0.618034;  // steps of it fall evenly between 0 and 1, however many they are

// How much surface there is around a shape's places, as a multiple of what a flat one has that passes through them.
class Density {
  private readonly columns: number;
  private readonly layer: number;
  private readonly cells: Float32Array;
  private readonly near = new Uint32Array(8);
  private readonly shares = new Float32Array(8);
  constructor(private readonly first: THREE.Vector3, size: THREE.Vector3, private readonly cell: number) {
    const [columns, rows, layers] = size.toArray().map((side) => Math.ceil(side / cell) + 2 * MARGIN);
    this.columns = columns;
    this.layer = columns * rows;
    this.cells = new Float32Array(this.layer * layers);
  }

  at(place: THREE.Vector3): number {
    let sum = 0;
    this.spread(place);
    for (let i = 0; i < 8; i++) sum += this.cells[this.near[i]] * this.shares[i];
    return sum;
  }

  add(place: THREE.Vector3, area: number): void {
    this.spread(place);
    for (let i = 0; i < 8; i++) this.cells[this.near[i]] += area * this.shares[i];
  }

  // A place lies between eight cells, and belongs the more to each the nearer it is.
  private spread(place: THREE.Vector3): void {
    const { first, cell, columns, layer } = this;
    const x = (place.x - first.x) / cell + MARGIN, y = (place.y - first.y) / cell + MARGIN, z = (place.z - first.z) / cell + MARGIN;
    const column = Math.floor(x), row = Math.floor(y), depth = Math.floor(z);
    for (let i = 0; i < 8; i++) {
      const right = column + (i & 1), up = row + (i >> 1 & 1), ahead = depth + (i >> 2);
      this.near[i] = right + up * columns + ahead * layer;
      this.shares[i] = (1 - Math.abs(x - right)) * (1 - Math.abs(y - up)) * (1 - Math.abs(z - ahead));
    }
  }
}

function densityOf({ attributes, index, boundingBox }: THREE.BufferGeometry, cell: number): Density {
  const { min, max } = boundingBox!, density = new Density(min, max.clone().sub(min), cell);
  const corners = index!.array, places = attributes.position.array;
  const first = new THREE.Vector3(), one = new THREE.Vector3(), other = new THREE.Vector3(), place = new THREE.Vector3();
  for (let i = 0; i < corners.length; i += 3) {
    first.fromArray(places, 3 * corners[i]);
    one.fromArray(places, 3 * corners[i + 1]).sub(first);
    other.fromArray(places, 3 * corners[i + 2]).sub(first);
    const longest = Math.max(one.length(), other.length()) / cell, area = place.crossVectors(one, other).length() / 2 / cell ** 2;
    // Points all over the triangle stand for its area. Those beyond its third side are turned back into it.
    const points = Math.ceil(longest + 2 * area);
    for (let point = 0; point < points; point++) {
      const u = (point + 0.5) / points, v = point * GOLDEN % 1, isBeyond = u + v > 1;
      density.add(place.copy(first).addScaledVector(one, isBeyond ? 1 - u : u).addScaledVector(other, isBeyond ? 1 - v : v), area / points);
    }
  }
  return density;
}

// From 0, in the open, to 1 at each corner.
export function findHollows(shape: THREE.BufferGeometry): void {
  if (shape.index!.count < 3 * FEW) return;
  const size = shape.boundingBox!.getSize(new THREE.Vector3()), cell = Math.max(size.x, size.y, size.z) / CELLS;
  const density = densityOf(shape, cell), { position, normal } = shape.attributes;
  const before = new THREE.Vector3(), corner = new THREE.Vector3();
  const hollows = Float32Array.from({ length: position.count }, (_, i) => {
    before.fromArray(normal.array, 3 * i).multiplyScalar(BEFORE * cell).add(corner.fromArray(position.array, 3 * i));
    return Math.min(density.at(before), 1);
  });
  shape.setAttribute("hollow", new THREE.BufferAttribute(hollows, 1));
}
