// What a picture goes through besides being drawn: occlusion before it, averaging and outlines after it.
import * as THREE from "three";
import { surroundings } from "./shaders.ts";
import { likeCanvas, OcclusionPass } from "./three_inside.ts";

const WHOLE_PICTURE = "varying vec2 at; void main() { at = uv; gl_Position = vec4( position.xy, 0.0, 1.0 ); }";
const sheet = new THREE.Mesh(new THREE.PlaneGeometry(2, 2));
sheet.frustumCulled = false;
const sheetScene = new THREE.Scene().add(sheet);
const sheetCamera = new THREE.OrthographicCamera(-1, 1, 1, -1, 0, 1);

export function fill(renderer: THREE.WebGLRenderer, material: THREE.Material, target: THREE.WebGLRenderTarget | null = null): void {
  const clears = renderer.autoClear;
  renderer.autoClear = false;
  sheet.material = material;
  renderer.setRenderTarget(target);
  renderer.render(sheetScene, sheetCamera);
  renderer.setRenderTarget(null);
  renderer.autoClear = clears;
}

// Has the shader made that this will need, beside the main thread.
export function prepareFill(renderer: THREE.WebGLRenderer, material: THREE.Material, target: THREE.WebGLRenderTarget): void {
  sheet.material = material;
  renderer.setRenderTarget(target);
  renderer.compile(sheetScene, sheetCamera);
  renderer.setRenderTarget(null);
}

const aside = likeCanvas(1, 1);

// Where nobody looks.
export function drawAside(renderer: THREE.WebGLRenderer, scene: THREE.Scene, camera: THREE.Camera): void {
  renderer.setRenderTarget(aside);
  renderer.render(scene, camera);
  renderer.setRenderTarget(null);
}

// Without anything in the picture.
export const NOWHERE = new THREE.OrthographicCamera();
NOWHERE.position.y = 1e6;
export function drawOnlyShadows(renderer: THREE.WebGLRenderer, scene: THREE.Scene, { layers }: THREE.Camera): void {
  NOWHERE.layers.mask = layers.mask;
  drawAside(renderer, scene, NOWHERE);
}

export const effect = (uniforms: Record<string, THREE.IUniform>, fragmentShader: string, transparent = false) =>
  new THREE.ShaderMaterial({
    uniforms, fragmentShader: `varying vec2 at;\n${fragmentShader}`, vertexShader: WHOLE_PICTURE, transparent,
    toneMapped: false, depthTest: false, depthWrite: false,
  });

// How open each point of the picture is to light from all sides. Surfaces multiply only that light by it.
export class Occlusion {
  private readonly pass: OcclusionPass;
  private readonly noise = new THREE.DataTexture(new Uint8Array(64 * 64 * 4), 64, 64);

  constructor(private readonly scene: THREE.Scene, camera: THREE.Camera, size: THREE.Vector2) {
    this.noise.wrapS = this.noise.wrapT = THREE.RepeatWrapping;
    this.pass = new OcclusionPass(scene, camera, size, this.noise);
    this.pass.updateGtaoMaterial({ radius: 0.5, distanceExponent: 1.6, thickness: 0.9, distanceFallOff: 1, scale: 1.15, samples: 16 });
    this.pass.updatePdMaterial({ lumaPhi: 10, depthPhi: 2, normalPhi: 3, radius: 5, rings: 2, samples: 12 });
  }

  fits(camera: THREE.Camera): boolean { return this.pass.camera.type === camera.type; }

  resize(size: THREE.Vector2): void {
    if (this.pass.width !== size.x || this.pass.height !== size.y) this.pass.setSize(size.x, size.y);
  }

  // `index` chooses the directions and neighbours that are tried: a still averages many.
  draw(renderer: THREE.WebGLRenderer, camera: THREE.Camera, index: number): void {
    const data = this.noise.image.data!;
    let seed = 9301 + index * 7919;
    for (let i = 0; i < data.length; i += 4) {
      seed = seed * 16807 % 2147483647;
      const angle = seed / 2147483647 * 2 * Math.PI;
      data[i] = 127.5 + 127 * Math.cos(angle);
      data[i + 1] = 127.5 + 127 * Math.sin(angle);
      data[i + 2] = 127;
      data[i + 3] = seed >> 8 & 255;
    }
    this.noise.needsUpdate = true;
    const background = this.scene.background;
    this.scene.background = null;
    this.pass.draw(renderer, camera);
    renderer.setRenderTarget(null);
    this.scene.background = background;
    surroundings.occlusion.value = this.pass.gtaoMap;
  }

  dispose(): void {
    this.pass.dispose();
    this.noise.dispose();
  }
}

// Each picture of a still is toned before it is added, so bright edges stay smooth.
const adding = effect({ sum: { value: null }, picture: { value: null }, share: { value: 1 } }, /* glsl */`
  uniform sampler2D sum, picture;
  uniform float share;
  void main() {
    vec3 color = texture2D( picture, at ).rgb;
    color = mix( color / 12.92, pow( ( color + 0.055 ) / 1.055, vec3( 2.4 ) ), step( 0.04045, color ) );
    gl_FragColor = vec4( mix( texture2D( sum, at ).rgb, color, share ), 1.0 );
  }`);
const showing = effect({ sum: { value: null } }, /* glsl */`
  uniform sampler2D sum;
  void main() {
    gl_FragColor = vec4( texture2D( sum, at ).rgb, 1.0 );
    #include <colorspace_fragment>
    // Noise below one step of the screen's colours, against bands in soft shades.
    gl_FragColor.rgb += ( fract( 52.98 * fract( dot( gl_FragCoord.xy, vec2( 0.0671, 0.00584 ) ) ) ) - 0.5 ) / 255.0;
  }`);

// The average of many pictures. Its shaders outlive it: the next one comes with the next change.
export class Still {
  count = 0;
  private readonly picture: THREE.FramebufferTexture;
  private readonly sums: THREE.WebGLRenderTarget[];

  constructor(private readonly renderer: THREE.WebGLRenderer, readonly size: THREE.Vector2) {
    const options = { minFilter: THREE.NearestFilter, magFilter: THREE.NearestFilter } as const;
    this.picture = new THREE.FramebufferTexture(size.x, size.y);
    Object.assign(this.picture, options);
    this.sums = [0, 1].map(() =>
      new THREE.WebGLRenderTarget(size.x, size.y, { ...options, type: THREE.FloatType, depthBuffer: false }));
  }

  add(): void {
    const [from, to] = this.count % 2 ? [this.sums[1], this.sums[0]] : this.sums;
    this.renderer.copyFramebufferToTexture(this.picture);
    adding.uniforms.sum.value = from.texture;
    adding.uniforms.picture.value = this.picture;
    adding.uniforms.share.value = 1 / ++this.count;
    fill(this.renderer, adding, to);
  }
  show(): void {
    showing.uniforms.sum.value = this.sums[this.count % 2].texture;
    fill(this.renderer, showing);
  }

  dispose(): void {
    this.picture.dispose();
    for (const target of this.sums) target.dispose();
  }
}

// Things in white on black, as far as others don't hide them.
export class Silhouette {
  private readonly scene = new THREE.Scene();
  private readonly white = new THREE.MeshBasicMaterial({ color: "#fff", toneMapped: false, side: THREE.DoubleSide });
  private readonly black = new THREE.MeshBasicMaterial({ color: "#000", toneMapped: false, side: THREE.DoubleSide });

  constructor() { this.scene.matrixWorldAutoUpdate = false; }

  // Has the shader made that such a mesh needs, beside the main thread.
  prepare(renderer: THREE.WebGLRenderer, mesh: THREE.Mesh, target: THREE.WebGLRenderTarget): void {
    const { material } = mesh;
    mesh.material = this.white;
    renderer.setRenderTarget(target);
    renderer.compile(mesh, NOWHERE);
    renderer.setRenderTarget(null);
    mesh.material = material;
  }

  draw(renderer: THREE.WebGLRenderer, meshes: THREE.Mesh[], camera: THREE.Camera, target: THREE.WebGLRenderTarget,
    before: THREE.Mesh[] = []): void {
    const clearColor = renderer.getClearColor(new THREE.Color()), clearAlpha = renderer.getClearAlpha(), { mask } = camera.layers;
    camera.layers.enableAll();
    renderer.setClearColor(0, 1);
    renderer.setRenderTarget(target);
    renderer.clear();
    for (const [things, material] of [[meshes, this.white], [before, this.black]] as const) {
      this.scene.children = things;  // which stay where they are
      this.scene.overrideMaterial = material;
      renderer.render(this.scene, camera);
    }
    renderer.setRenderTarget(null);
    renderer.setClearColor(clearColor, clearAlpha);
    camera.layers.mask = mask;
  }
}

// Lines around things: their silhouette, widened by a few pixels, without itself.
export class Outlines {
  private readonly mask = new THREE.WebGLRenderTarget(1, 1, { samples: 4 });
  private readonly silhouette = new Silhouette();
  private readonly line = effect({
    mask: { value: this.mask.texture }, reach: { value: new THREE.Vector2() }, color: { value: new THREE.Color() }, opacity: { value: 1 },
  }, /* glsl */`
    uniform sampler2D mask;
    uniform vec2 reach;
    uniform vec3 color;
    uniform float opacity;
    void main() {
      float own = texture2D( mask, at ).r, near = 0.0;
      for ( int i = 0; i < 24; i ++ ) {
        vec2 way = reach * vec2( cos( float( i ) * 0.2618 ), sin( float( i ) * 0.2618 ) );
        near = max( near, max( texture2D( mask, at + way ).r, texture2D( mask, at + way * 0.5 ).r ) );
      }
      gl_FragColor = vec4( color, opacity * near * ( 1.0 - own ) );
      #include <colorspace_fragment>
    }`, true);

  private isPrepared = false;

  constructor(private readonly renderer: THREE.WebGLRenderer) {}

  // Whoever selects the first thing would wait for the shader. Browsers make it beside the main thread.
  prepare(): void {
    if (this.isPrepared) return;
    this.isPrepared = true;
    sheet.material = this.line;
    void this.renderer.compileAsync(sheetScene, sheetCamera).then(() => fill(this.renderer, this.line, aside))
      .catch((error) => console.warn("Outlines will take longer:", error));
  }

  // `viewport` is the part of the canvas that the camera draws to, in shares.
  draw(things: THREE.Object3D[], before: THREE.Mesh[], color: THREE.Color, opacity: number, width: number, camera: THREE.Camera,
    viewport: ArrayLike<number>): void {
    const meshes = things.filter((thing): thing is THREE.Mesh =>
      (thing as THREE.Mesh).isMesh && thing.visible && thing.layers.test(camera.layers));
    if (!meshes.length) return;
    const size = this.renderer.getDrawingBufferSize(new THREE.Vector2());
    const picture = new THREE.Vector4(viewport[0] * size.x, viewport[1] * size.y, viewport[2] * size.x, viewport[3] * size.y);
    this.mask.setSize(size.x, size.y);
    this.mask.viewport.copy(picture);
    this.silhouette.draw(this.renderer, meshes, camera, this.mask, before);

    const { uniforms } = this.line;
    uniforms.reach.value.set(width / size.x, width / size.y);
    uniforms.color.value.copy(color);
    uniforms.opacity.value = opacity;
    // Looking around each point is dear, so only where there can be a line.
    const area = areaOf(meshes, camera, picture, width + 1);
    const [corner, extent] = [area.min, area.getSize(new THREE.Vector2())].map((one) => one.divideScalar(this.renderer.getPixelRatio()));
    this.renderer.setScissor(corner.x, corner.y, extent.x, extent.y);
    this.renderer.setScissorTest(true);
    fill(this.renderer, this.line);
    this.renderer.setScissorTest(false);
  }
}

// The pixels within which things and a margin are seen, in a picture that takes this part of the canvas.
function areaOf(meshes: THREE.Mesh[], camera: THREE.Camera, picture: THREE.Vector4, margin: number): THREE.Box2 {
  const whole = new THREE.Box2(new THREE.Vector2(picture.x, picture.y), new THREE.Vector2(picture.x + picture.z, picture.y + picture.w));
  const area = new THREE.Box2(), corner = new THREE.Vector4(), toPicture = new THREE.Matrix4();
  for (const { geometry: { boundingBox }, matrixWorld } of meshes) {
    if (!boundingBox) continue;
    const { min, max } = boundingBox;
    toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(matrixWorld);
    for (let i = 0; i < 8; i++) {
      corner.set(i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z, 1).applyMatrix4(toPicture);
      if (corner.w <= 0) return whole;  // it reaches behind the camera
      area.expandByPoint(new THREE.Vector2(
        picture.x + (corner.x / corner.w + 1) / 2 * picture.z, picture.y + (corner.y / corner.w + 1) / 2 * picture.w));
    }
  }
  return area.expandByScalar(margin).intersect(whole);
}
