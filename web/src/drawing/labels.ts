// Texts that help people to plan: drawn in their own colours, whatever the light.
import * as THREE from "three";
import { LETTERS } from "../interface/letters.ts";
import { toColor } from "./colors.ts";
import type { Label } from "./commands.ts";

const LINE_PIXELS = 64, LINE_HEIGHT = 1.25;

export type DrawnLabel = THREE.Mesh<THREE.PlaneGeometry, THREE.MeshBasicMaterial>;

export function makeLabel(told: Label): DrawnLabel {
  const canvas = document.createElement("canvas"), pen = canvas.getContext("2d")!;
  const lines = told.text.split("\n"), font = `${told.weight} ${LINE_PIXELS}px ${LETTERS}`;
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

export function disposeLabel({ geometry, material }: DrawnLabel): void {
  geometry.dispose();
  material.map?.dispose();
  material.dispose();
}
