// Lines and texts that help people to plan: drawn in their own colours, whatever the light.
import * as THREE from "three";
import type { Label, Line } from "./commands.ts";
import { toColor } from "./materials.ts";

const LINE_VERTEX = /* glsl */`
  attribute vec3 before, after;
  attribute float side;
  uniform float width;
  void main() {
    vec3 here = ( modelViewMatrix * vec4( position, 1.0 ) ).xyz;
    vec3 from = here - ( modelViewMatrix * vec4( before, 1.0 ) ).xyz, to = ( modelViewMatrix * vec4( after, 1.0 ) ).xyz - here;
    if ( dot( from, from ) < 1e-10 ) from = to;
    if ( dot( to, to ) < 1e-10 ) to = from;
    vec3 eye = projectionMatrix[ 2 ][ 3 ] == 0.0 ? vec3( 0.0, 0.0, 1.0 ) : normalize( - here );
    vec3 first = normalize( cross( from, eye ) ), last = normalize( cross( to, eye ) ), across = normalize( first + last );
    // Corners are mitred, sharp ones cut off at twice the width.
    here += across * side * width * 0.5 / max( dot( across, first ), 0.5 );
    gl_Position = projectionMatrix * vec4( here, 1.0 );
  }`;

export function makeLine(told: Line): THREE.Mesh {
  const count = told.points.length / 3, shape = new THREE.BufferGeometry();
  const position: number[] = [], before: number[] = [], after: number[] = [], side: number[] = [], triangles: number[] = [];
  const point = (index: number) => {
    const at = told.closed ? (index + count) % count : Math.min(Math.max(index, 0), count - 1);
    return told.points.subarray(at * 3, at * 3 + 3);
  };
  const last = told.closed && count > 2 ? count : count - 1;
  for (let i = 0; i <= last; i++) {
    for (const edge of [-1, 1]) {
      position.push(...point(i));
      before.push(...point(i - 1));
      after.push(...point(i + 1));
      side.push(edge);
    }
    if (i > 0) triangles.push(2 * i - 2, 2 * i, 2 * i + 1, 2 * i - 2, 2 * i + 1, 2 * i - 1);
  }
  for (const [name, values, each] of [["position", position, 3], ["before", before, 3], ["after", after, 3], ["side", side, 1]] as const) {
    shape.setAttribute(name, new THREE.Float32BufferAttribute(values, each));
  }
  shape.setIndex(triangles);
  const material = new THREE.ShaderMaterial({
    uniforms: { width: { value: told.width }, color: { value: toColor(told.color) }, opacity: { value: told.color[3] } },
    vertexShader: LINE_VERTEX,
    fragmentShader: `uniform vec3 color; uniform float opacity;
      void main() { gl_FragColor = vec4( color, opacity );
      #include <colorspace_fragment>
      }`,
    transparent: told.color[3] < 1, side: THREE.DoubleSide, toneMapped: false,
  });
  const line = new THREE.Mesh(shape, material);
  line.frustumCulled = false;  // its width isn't part of its bounds
  return line;
}

const LINE_PIXELS = 64, LINE_HEIGHT = 1.25;

export function makeLabel(told: Label): THREE.Mesh {
  const canvas = document.createElement("canvas"), pen = canvas.getContext("2d")!;
  const lines = told.text.split("\n"), font = `${told.weight} ${LINE_PIXELS}px "Hanken Grotesk", system-ui, sans-serif`;
  pen.font = font;
  canvas.width = Math.ceil(Math.max(...lines.map((line) => pen.measureText(line).width), 1)) + 8;
  canvas.height = Math.ceil(lines.length * LINE_PIXELS * LINE_HEIGHT);
  Object.assign(pen, { font, textAlign: "center", textBaseline: "middle", fillStyle: "#fff" });
  lines.forEach((line, i) => pen.fillText(line, canvas.width / 2, (i + 0.5) * LINE_PIXELS * LINE_HEIGHT));

  const picture = new THREE.CanvasTexture(canvas);
  picture.anisotropy = 8;
  const unit = told.size / LINE_PIXELS, shape = new THREE.PlaneGeometry(canvas.width * unit, canvas.height * unit);
  const material = new THREE.MeshBasicMaterial({
    alphaMap: null, map: picture, color: toColor(told.color), opacity: told.color[3], transparent: true, depthWrite: false,
    depthTest: !told.onTop, toneMapped: false, side: THREE.DoubleSide,
  });
  const label = new THREE.Mesh(shape, material);
  label.renderOrder = told.onTop ? 5000 : 3000;
  return label;
}

export function disposeAid(aid: THREE.Object3D): void {
  const { geometry, material } = aid as THREE.Mesh<THREE.BufferGeometry, THREE.Material>;
  geometry.dispose();
  (material as THREE.MeshBasicMaterial).map?.dispose();
  material.dispose();
}
