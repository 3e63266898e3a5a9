// Lines around things, such as the chosen one: their silhouette, widened by a few pixels, without itself.
import * as THREE from "three";
import { Film } from "./commands.ts";
import type { Culling } from "./culling.ts";
import { clear, drawWith, effect, fill, tryFill } from "./passes.ts";
import type { SceneCopy } from "./scene_copy.ts";
import type { View } from "./view.ts";

const flat = (color: string) => new THREE.MeshBasicMaterial({ color, toneMapped: false, side: THREE.DoubleSide });
const WHITE = flat("#fff"), BLACK = flat("#000");

export class Outlines {
  private readonly mask = new THREE.WebGLRenderTarget(1, 1, { samples: 4 });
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

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly copy: SceneCopy, private readonly culling: Culling) {}

  // Whoever selects the first thing would wait for the shader. Browsers make it beside the main thread.
  prepare(): void {
    if (this.isPrepared) return;
    this.isPrepared = true;
    void tryFill(this.renderer, this.line).catch((error) => console.warn("Outlines will take longer:", error));
  }

  // Over the picture on the canvas.
  draw(views: View[]): void {
    const { copy, culling } = this;
    for (const { thing, surfaces, width, color, opacity, hiddenBy } of copy.outlines.values()) {
      if (!thing.shown) continue;
      const meshes = surfaces.flatMap((number) => copy.surfaces.get(number)?.mesh ?? []).filter(({ visible }) => visible);
      // From above nothing stands before a floor but what is on its walls.
      const before = copy.film === Film.Plan ? [] : culling.solids(hiddenBy);
      for (const view of views) {
        const seen = meshes.filter(({ layers }) => layers.test(view.camera.layers));
        if (seen.length) this.drawOne(seen, before, color, opacity, width * this.renderer.getPixelRatio(), view);
      }
    }
  }

  private drawOne(meshes: THREE.Mesh[], before: THREE.Mesh[], color: THREE.Color, opacity: number, width: number, { camera, told: { viewport } }: View): void {
    const size = this.renderer.getDrawingBufferSize(new THREE.Vector2());
    const picture = new THREE.Vector4(viewport[0] * size.x, viewport[1] * size.y, viewport[2] * size.x, viewport[3] * size.y);
    this.mask.setSize(size.x, size.y);
    this.mask.viewport.copy(picture);
    clear(this.renderer, this.mask);
    drawWith(WHITE, this.renderer, meshes, camera, this.mask);
    drawWith(BLACK, this.renderer, before, camera, this.mask);  // as far as others hide them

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
