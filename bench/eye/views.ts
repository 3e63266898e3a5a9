// From where the demo home is looked at.
type Spot = [x: number, y: number];  // as shares of the picture, from its upper left corner
export interface Look { from: [number, number, number]; azimuth: number; down: number; angle: number }
export interface View {
  name: string;
  look?: Look;  // none: from above, as 3D shows the home first
  isPanorama?: boolean;
  isUnderAllSkies?: boolean;  // or only under the built-in one
  spots: Record<string, Spot>;
  evenWall?: [left: number, top: number, width: number, height: number];  // where no patch may be seen
}

export const VIEWS: View[] = [
  {
    name: "Salón", isUnderAllSkies: true, look: { from: [0.9, 1.5, -3.9], azimuth: -50, down: 8, angle: 58 },
    spots: { wall: [0.62, 0.2], floor: [0.15, 0.85] },
  },
  { name: "Cocina", look: { from: [-1.1, 1.5, 0.8], azimuth: -40, down: 8, angle: 62 }, spots: { wall: [0.13, 0.25], floor: [0.8, 0.92] } },
  { name: "Baño", look: { from: [1.6, 1.5, 0.8], azimuth: -28, down: 8, angle: 62 }, spots: { wall: [0.3, 0.15], rug: [0.5, 0.92] } },
  { name: "Dormitorio", look: { from: [6.8, 1.5, -0.8], azimuth: -45, down: 10, angle: 65 }, spots: { wall: [0.35, 0.4], floor: [0.85, 0.85] } },
  {
    name: "Techo", look: { from: [2.4, 1.5, -0.8], azimuth: 55, down: -8, angle: 65 },  // beside wardrobes that reach up to it
    spots: { wall: [0.04, 0.65], ceiling: [0.08, 0.2] },
  },
  {
    name: "Vestidor", isUnderAllSkies: true, look: { from: [5.8, 1.5, 2.3], azimuth: -70, down: 25, angle: 75 },  // which has no windows
    spots: { wall: [0.15, 0.3], wardrobe: [0.7, 0.4] },
  },
  { name: "Estudio", look: { from: [2.4, 1.5, -1.6], azimuth: 120, down: 8, angle: 62 }, spots: { wall: [0.62, 0.35], floor: [0.3, 0.83] } },
  {
    name: "Terraza", isUnderAllSkies: true, look: { from: [-6.9, 1.5, -4.2], azimuth: 30, down: 12, angle: 62 },
    spots: { wall: [0.52, 0.45], floor: [0.47, 0.8] },
  },
  { name: "3D", spots: { wall: [0.768, 0.41], floor: [0.44, 0.65], terrace: [0.275, 0.52], ground: [0.1, 0.8] } },
  {
    name: "Panorama", isPanorama: true, look: { from: [-1.6, 1.5, -2.9], azimuth: 0, down: 0, angle: 90 },
    spots: { wall: [0.76, 0.45], floor: [0.2, 0.85] },
  },
];
