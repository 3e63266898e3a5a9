// Lines that help people to plan: drawn in their own colours, whatever the light. Each wall has one, so those of a layer are
// drawn together, as one sheet.
import * as THREE from "three";
import { toColor } from "./colors.ts";
import type { Line as Told } from "./commands.ts";
import type { Thing } from "./things.ts";

const VERTEX = /* glsl */`
  attribute vec3 before, after;
  attribute vec4 look;
  attribute float side;
  varying vec4 lineColor;
  void main() {
    vec3 here = ( modelViewMatrix * vec4( position, 1.0 ) ).xyz;
    vec3 from = here - ( modelViewMatrix * vec4( before, 1.0 ) ).xyz, to = ( modelViewMatrix * vec4( after, 1.0 ) ).xyz - here;
    if ( dot( from, from ) < 1e-10 ) from = to;
    if ( dot( to, to ) < 1e-10 ) to = from;
    vec3 eye = projectionMatrix[ 2 ][ 3 ] == 0.0 ? vec3( 0.0, 0.0, 1.0 ) : normalize( - here );
    vec3 first = normalize( cross( from, eye ) ), last = normalize( cross( to, eye ) ), across = normalize( first + last );
    // Corners are mitred, sharp ones cut off at twice the width.
    here += across * side / max( dot( across, first ), 0.5 );
    gl_Position = projectionMatrix * vec4( here, 1.0 );
    lineColor = look;
  }`;
const FRAGMENT = /* glsl */`
  varying vec4 lineColor;
  void main() {
    gl_FragColor = lineColor;
    #include <colorspace_fragment>
  }`;
const EACH = { position: 3, before: 3, after: 3, look: 4, side: 1 };  // numbers of a corner

interface Line { told: Told; thing: Thing; sheet?: Sheet }

// How many pairs of corners it takes.
const pairsOf = ({ points, closed }: Told): number => points.length / 3 + Number(closed && points.length > 6);

class Sheet {
  readonly lines = new Set<Line>();
  isStale = true;
  readonly mesh: THREE.Mesh;

  constructor(readonly layer: number, isClear: boolean) {
    const material = new THREE.ShaderMaterial({
      vertexShader: VERTEX, fragmentShader: FRAGMENT, transparent: isClear, side: THREE.DoubleSide, toneMapped: false,
    });
    this.mesh = new THREE.Mesh(new THREE.BufferGeometry(), material);
    this.mesh.layers.set(layer);
    this.mesh.frustumCulled = false;  // widths aren't part of its bounds
  }

  draw(): void {
    this.isStale = false;
    const { geometry } = this.mesh, pairs = [...this.lines].reduce((sum, { told }) => sum + pairsOf(told), 0);
    const corners = Object.fromEntries(Object.entries(EACH).map(([name, each]) => [name, new Float32Array(pairs * 2 * each)]));
    const triangles: number[] = [], color = new THREE.Color(), point = new THREE.Vector3();
    let corner = 0;
    for (const { told, thing: { matrix } } of this.lines) {
      const count = told.points.length / 3, all = pairsOf(told), half = told.width / 2;
      const write = (to: Float32Array, index: number) => {
        const at = told.closed ? (index + count) % count : THREE.MathUtils.clamp(index, 0, count - 1);
        point.fromArray(told.points, at * 3).applyMatrix4(matrix).toArray(to, corner * 3);
      };
      toColor(told.color, color);
      for (let i = 0; i < all; i++) {
        for (const side of [-half, half]) {
          write(corners.position, i);
          write(corners.before, i - 1);
          write(corners.after, i + 1);
          corners.look.set([color.r, color.g, color.b, told.color[3]], corner * 4);
          corners.side[corner++] = side;
        }
        if (i > 0) triangles.push(corner - 4, corner - 2, corner - 1, corner - 4, corner - 1, corner - 3);
      }
    }
    geometry.dispose();
    for (const [name, values] of Object.entries(corners)) geometry.setAttribute(name, new THREE.BufferAttribute(values, EACH[name as keyof typeof EACH]));
    geometry.setIndex(triangles);
  }
}

export class Lines {
  private readonly lines = new Map<number, Line>();
  private readonly sheets = new Map<string, Sheet>();

  set(thing: Thing, told: Told): void {
    this.remove(thing.number);
    this.lines.set(thing.number, { thing, told: { ...told, points: told.points.slice(), color: told.color.slice() } });
    this.thingChanged(thing.number);
  }

  // The line is elsewhere, or on another layer, or hidden or shown.
  thingChanged(number: number): void {
    const line = this.lines.get(number);
    if (!line) return;
    const { thing, told } = line, isClear = told.color[3] < 1, key = `${thing.layer} ${isClear}`;
    this.leaveSheet(line);
    if (!thing.shown) return;
    const sheet = this.sheets.get(key) ?? new Sheet(thing.layer, isClear);
    this.sheets.set(key, sheet);
    sheet.lines.add(line);
    sheet.isStale = true;
    line.sheet = sheet;
  }

  remove(number: number): void {
    const line = this.lines.get(number);
    if (line) this.leaveSheet(line);
    this.lines.delete(number);
  }

  private leaveSheet(line: Line): void {
    line.sheet?.lines.delete(line);
    if (line.sheet) line.sheet.isStale = true;
    line.sheet = undefined;
  }

  settle(): void { for (const sheet of this.sheets.values()) if (sheet.isStale) sheet.draw(); }

  shownTo(layers: THREE.Layers): THREE.Object3D[] {
    return [...this.sheets.values()].filter(({ mesh, lines }) => lines.size && mesh.layers.test(layers)).map(({ mesh }) => mesh);
  }
}
