// The showroom's room without the engine: the same things, light, size of the picture and passes, written for this one
// scene. Dragging turns the view.
import * as THREE from "three";
import { OrbitControls } from "three/addons/controls/OrbitControls.js";
import { CSS3DObject, CSS3DRenderer } from "three/addons/renderers/CSS3DRenderer.js";

const WIDTH = 5, DEPTH = 4, HEIGHT = 2.7, THICKNESS = 0.1;
const PANEL_WIDTH = 680;  // beside the room, for controls
const view = { width: innerWidth - PANEL_WIDTH, height: innerHeight };

const renderer = new THREE.WebGLRenderer({ antialias: true, powerPreference: "high-performance" });
renderer.setSize(innerWidth, innerHeight);
renderer.setScissor(0, 0, view.width, view.height);
renderer.toneMapping = THREE.AgXToneMapping;
renderer.toneMappingExposure = 0.17;
renderer.shadowMap.enabled = true;
renderer.shadowMap.type = THREE.PCFShadowMap;
renderer.shadowMap.autoUpdate = false;
renderer.shadowMap.needsUpdate = true;
renderer.autoClear = false;
document.body.append(renderer.domElement);

const scene = new THREE.Scene();
const camera = new THREE.PerspectiveCamera(40, view.width / view.height, 0.3, 1000);
camera.position.setFromSphericalCoords(11.5, (90 - 24) * Math.PI / 180, -28 * Math.PI / 180).add(new THREE.Vector3(0, 1, 0));

// --- Things ---

const paint = (color: string, roughness = 0.9, metalness = 0) => new THREE.MeshStandardMaterial({ color, roughness, metalness });
const white = paint("#F2EFE8"), oak = paint("#B5794A"), blue = paint("#2F4763"), black = paint("#2B3038");

function add(shape: THREE.BufferGeometry, material: THREE.Material, [x, y, z]: number[], parent: THREE.Object3D = scene): THREE.Mesh {
  const mesh = new THREE.Mesh(shape, material);
  mesh.position.set(x, y, z);
  mesh.castShadow = mesh.receiveShadow = true;
  parent.add(mesh);
  return mesh;
}

// A plate in the xy plane with a rectangular hole, from its front backwards.
function slab(width: number, height: number, hole?: [left: number, bottom: number, right: number, top: number]): THREE.BufferGeometry {
  const rectangle = (left: number, bottom: number, right: number, top: number) =>
    [[left, bottom], [right, bottom], [right, top], [left, top]].map(([x, y]) => new THREE.Vector2(x, y));
  const outline = new THREE.Shape(rectangle(-width / 2, 0, width / 2, height));
  if (hole) outline.holes.push(new THREE.Path(rectangle(...hole)));
  return new THREE.ExtrudeGeometry(outline, { depth: THICKNESS, bevelEnabled: false }).translate(0, 0, -THICKNESS);
}

add(slab(WIDTH, DEPTH, [1.4, 0.4, 2.1, 1.1]), paint("#C9A77C", 0.5), [0, 0, DEPTH / 2]).rotation.x = -Math.PI / 2;
add(slab(WIDTH, HEIGHT, [-1, 0.9, 1, 2.2]), white, [0, 0, -DEPTH / 2]);
add(slab(DEPTH, HEIGHT), white, [-WIDTH / 2, 0, 0]).rotation.y = Math.PI / 2;

const leg = new THREE.BoxGeometry(0.04, 0.43, 0.04);
const chair = new THREE.Group();
add(new THREE.BoxGeometry(0.46, 0.05, 0.44), blue, [0, 0.45, 0], chair);
add(new THREE.BoxGeometry(0.46, 0.42, 0.04), blue, [0, 0.72, -0.2], chair);
add(new THREE.BoxGeometry(0.05, 0.05, 0.4), oak, [0.25, 0.66, 0], chair);
for (const x of [-0.2, 0.2]) for (const z of [-0.18, 0.18]) add(leg, oak, [x, 0.215, z], chair);
chair.position.set(-0.7, 0, -0.2);
const mirrored = chair.clone();
mirrored.position.x = 0.5;
mirrored.scale.x = -1;
scene.add(chair, mirrored);

add(new THREE.CylinderGeometry(0.16, 0.16, 0.03), black, [-2, 0.015, -1.4]);
add(new THREE.CylinderGeometry(0.015, 0.015, 1.5), black, [-2, 0.75, -1.4]);
const shade = new THREE.MeshStandardMaterial({ color: "#F6E7C8", roughness: 0.9, emissive: "#806640" });
add(new THREE.CylinderGeometry(0.2, 0.2, 0.28), shade, [-2, 1.6, -1.4]).castShadow = false;
add(new THREE.SphereGeometry(0.25), paint("#E8E8E8", 0.05, 1), [1.6, 0.25, -0.9]);

// --- Measure and board ---

const ink = new THREE.MeshBasicMaterial({ color: "#1463E6", toneMapped: false, side: THREE.DoubleSide });
const front = DEPTH / 2 + 0.3;
const flat = (width: number, length: number) => new THREE.PlaneGeometry(width, length).rotateX(-Math.PI / 2);
scene.add(new THREE.Mesh(flat(WIDTH, 0.02), ink).translateY(0.02).translateZ(front));
for (const x of [-WIDTH / 2, WIDTH / 2]) scene.add(new THREE.Mesh(flat(0.02, 0.2), ink).translateX(x).translateY(0.02).translateZ(front));

const letters = document.createElement("canvas"), pen = letters.getContext("2d")!;
[letters.width, letters.height] = [208, 80];
Object.assign(pen, { font: "600 64px system-ui", textAlign: "center", textBaseline: "middle", fillStyle: "#1463E6" });
pen.fillText("5,00 m", 104, 40);
const picture = new THREE.CanvasTexture(letters);
picture.colorSpace = THREE.SRGBColorSpace;
picture.anisotropy = 8;
const length = new THREE.MeshBasicMaterial({ map: picture, transparent: true, depthWrite: false, toneMapped: false });
scene.add(new THREE.Mesh(flat(0.65, 0.25), length).translateY(0.02).translateZ(front + 0.2));

const board = document.createElement("div");
board.innerHTML = "<b>Sin pulsaciones</b><br><button>Pulsar</button>";
board.style.cssText = "box-sizing: border-box; width: 220px; height: 96px; padding: 12px; background: #fff; border-radius: 12px";
const boards = new CSS3DRenderer(), boardScene = new THREE.Scene(), boardInScene = new CSS3DObject(board);
boards.setSize(view.width, view.height);
boards.domElement.style.cssText += "; position: fixed; left: 0; top: 0; pointer-events: none";
boardInScene.position.set(1.7, 1.7, -DEPTH / 2 + 0.02);
boardInScene.scale.setScalar(0.006);
boardScene.add(boardInScene);
document.body.append(boards.domElement);

// --- Light ---

const sky = new THREE.Mesh(new THREE.SphereGeometry(500), new THREE.ShaderMaterial({
  side: THREE.BackSide, depthWrite: false,
  vertexShader: "varying vec3 way; void main() { way = position; gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 ); }",
  fragmentShader: /* glsl */`
    varying vec3 way;
    void main() {
      float height = normalize( way ).y;
      vec3 above = mix( vec3( 4.6, 5.2, 5.9 ), vec3( 1.1, 2.0, 4.2 ), pow( max( height, 0.0 ), 0.55 ) );
      gl_FragColor = vec4( mix( above, vec3( 2.6, 2.5, 2.3 ), smoothstep( 0.0, - 0.16, height ) ), 1.0 );
      #include <tonemapping_fragment>
      #include <colorspace_fragment>
    }`,
}));
sky.renderOrder = 1;  // after the room, which hides most of it
const sun = new THREE.DirectionalLight("#fff", 38);
sun.position.setFromSphericalCoords(6, (90 - 38) * Math.PI / 180, 200 * Math.PI / 180);
sun.castShadow = true;
sun.shadow.mapSize.set(1024, 1024);
Object.assign(sun.shadow, { bias: -0.0002, normalBias: 0.012, radius: 2.5 });
Object.assign(sun.shadow.camera, { left: -4, right: 4, top: 4, bottom: -4, near: 0.1, far: 12 });
// The lamp is too faint to be seen by day, so it lights nothing.
scene.add(sky, sun, new THREE.HemisphereLight("#f2f6ff", "#d8c8b4", 1.1 / renderer.toneMappingExposure));
// What the room reflects.
scene.environment = new THREE.PMREMGenerator(renderer).fromScene(scene, 0, 0.05, 600, { position: new THREE.Vector3(0, HEIGHT / 2, 0) }).texture;

// --- The outline of the chosen chair: its silhouette, then a line around that ---

const CHOSEN = 1, LINE_WIDTH = 3;
chair.traverse((part) => part.layers.enable(CHOSEN));
const silhouette = new THREE.WebGLRenderTarget(innerWidth, innerHeight, { samples: 4 });
silhouette.viewport.set(0, 0, view.width, view.height);
const plain = new THREE.MeshBasicMaterial({ toneMapped: false });
const line = new THREE.Mesh(new THREE.PlaneGeometry(2, 2), new THREE.ShaderMaterial({
  uniforms: { silhouette: { value: silhouette.texture }, reach: { value: new THREE.Vector2(LINE_WIDTH / innerWidth, LINE_WIDTH / innerHeight) } },
  vertexShader: "varying vec2 at; void main() { at = uv; gl_Position = vec4( position.xy, 0.0, 1.0 ); }",
  fragmentShader: /* glsl */`
    varying vec2 at;
    uniform sampler2D silhouette;
    uniform vec2 reach;
    void main() {
      float near = 0.0;
      for ( int i = 0; i < 24; i ++ ) {
        vec2 way = reach * vec2( cos( float( i ) * 0.2618 ), sin( float( i ) * 0.2618 ) );
        near = max( near, max( texture2D( silhouette, at + way ).r, texture2D( silhouette, at + way * 0.5 ).r ) );
      }
      gl_FragColor = vec4( 0.08, 0.39, 0.9, near * ( 1.0 - texture2D( silhouette, at ).r ) );
    }`,
  transparent: true, depthTest: false, depthWrite: false,
}));
line.frustumCulled = false;

const chairBox = new THREE.Box3().setFromObject(chair);
const chairCorners = [0, 1, 2, 3, 4, 5, 6, 7].map((i) => new THREE.Vector3(
  i & 1 ? chairBox.max.x : chairBox.min.x, i & 2 ? chairBox.max.y : chairBox.min.y, i & 4 ? chairBox.max.z : chairBox.min.z));
const corner = new THREE.Vector3(), chairArea = new THREE.Box2(), chairSize = new THREE.Vector2();

function drawOutline(): void {
  scene.overrideMaterial = plain;
  camera.layers.set(CHOSEN);
  renderer.setRenderTarget(silhouette);
  renderer.clear();
  renderer.render(scene, camera);
  renderer.setRenderTarget(null);
  camera.layers.set(0);
  scene.overrideMaterial = null;

  chairArea.makeEmpty();
  for (const one of chairCorners) {
    corner.copy(one).project(camera);
    chairArea.expandByPoint(chairSize.set((corner.x + 1) / 2 * view.width, (corner.y + 1) / 2 * view.height));
  }
  chairArea.expandByScalar(LINE_WIDTH + 1).getSize(chairSize);
  renderer.setViewport(0, 0, innerWidth, innerHeight);
  renderer.setScissor(chairArea.min.x, chairArea.min.y, chairSize.x, chairSize.y);
  renderer.setScissorTest(true);
  renderer.render(line, camera);
  renderer.setScissorTest(false);
}

// --- Drawing, when something has changed ---

function draw(): void {
  renderer.setViewport(0, 0, view.width, view.height);
  renderer.clear();
  renderer.render(scene, camera);
  drawOutline();
  boards.render(boardScene, camera);
}

const controls = new OrbitControls(camera, renderer.domElement);
controls.target.set(0, 1, 0);
controls.rotateSpeed = 0.3 * innerHeight / 360;  // degrees a pixel, in its unit: a whole turn for the height of the page
controls.update();
controls.addEventListener("change", () => requestAnimationFrame(draw));
requestAnimationFrame(draw);
