// The soft shadow around a home: where its walls and floors hide the sky from the ground.
import * as THREE from "three";
import { effect, fill, prepareFill } from "./passes.ts";
import { groundShade } from "./shaders.ts";
import { Silhouette } from "./silhouette.ts";

const SIDE = 256;       // pixels of its picture
const SOFTNESS = 0.8;   // metres in which two thirds of it fade away
const TAPS = 12;        // on each side of a pixel

export class Footprint {
  private readonly silhouette = new Silhouette();
  private readonly camera = new THREE.OrthographicCamera();
  private readonly pictures = [0, 1].map(() => new THREE.WebGLRenderTarget(SIDE, SIDE, { depthBuffer: false }));
  private readonly blur = effect({ picture: { value: null }, step: { value: new THREE.Vector2() } }, /* glsl */`
    uniform sampler2D picture;
    uniform vec2 step;
    void main() {
      float sum = 0.0, weights = 0.0;
      for ( int i = - ${TAPS}; i <= ${TAPS}; i ++ ) {
        float way = float( i ) * ${(3 / TAPS).toFixed(3)}, weight = exp( - 0.5 * way * way );
        sum += weight * texture2D( picture, at + way * step ).r;
        weights += weight;
      }
      gl_FragColor = vec4( sum / weights );
    }`);

  constructor(private readonly renderer: THREE.WebGLRenderer) { groundShade.picture.value = this.pictures[0].texture; }

  // Has the shaders made that such meshes need, beside the main thread.
  prepare(...meshes: THREE.Mesh[]): void {
    for (const mesh of meshes) this.silhouette.prepare(this.renderer, mesh, this.pictures[0]);
    prepareFill(this.renderer, this.blur, this.pictures[0]);
  }

  // Looks at the meshes from above; `bounds` encloses them.
  draw(meshes: THREE.Mesh[], bounds: THREE.Box3): void {
    const { camera, pictures: [picture, other], blur: { uniforms } } = this;
    const middle = bounds.getCenter(new THREE.Vector3()), size = bounds.getSize(new THREE.Vector3()).addScalar(8 * SOFTNESS);
    Object.assign(camera, { left: -size.x / 2, right: size.x / 2, top: size.z / 2, bottom: -size.z / 2, near: 0, far: size.y });
    camera.position.set(middle.x, middle.y + size.y / 2, middle.z);
    camera.rotation.x = -Math.PI / 2;
    camera.updateProjectionMatrix();
    this.silhouette.draw(this.renderer, meshes, camera, picture);
    for (const [from, to, step] of [[picture, other, [SOFTNESS / size.x, 0]], [other, picture, [0, SOFTNESS / size.z]]] as const) {
      uniforms.picture.value = from.texture;
      uniforms.step.value.set(...step);
      fill(this.renderer, this.blur, to);
    }
    groundShade.area.value.set(middle.x, middle.z, size.x, size.z);
  }
}
