// The soft shadow beneath things that hide the light from all sides: of a home on the ground, of furniture on its floor. Whatever
// stands there is drawn from above, the darker the closer it is to what it stands on, and blurred.
import * as THREE from "three";
import { clear, drawWith, effect, fill, NOWHERE, prepareFill } from "./passes.ts";
import type { ShadeFromAbove } from "./shaders.ts";

const SUNK = 0.01;  // metres that things may stand in what they stand on
const TAPS = 4;  // on each side of a pixel, that are blurred into it
const APART = 2.5 / TAPS;  // they are, as a share of the softness

export class SoftShadow {
  private readonly camera = new THREE.OrthographicCamera();
  // What stands there, the same blurred along x, and along z, too. Each place that the blur looks at has to be the mean of all up to
  // the next one, or hard edges would leave as many steps.
  private readonly standing: THREE.WebGLRenderTarget;
  private readonly halfway: THREE.WebGLRenderTarget;
  private readonly blurred: THREE.WebGLRenderTarget;
  private readonly fromAbove = new THREE.ShaderMaterial({
    uniforms: { height: { value: 0 } }, side: THREE.DoubleSide, depthTest: false, depthWrite: false,
    blending: THREE.CustomBlending, blendEquation: THREE.MaxEquation, blendSrc: THREE.OneFactor, blendDst: THREE.OneFactor,
    vertexShader: /* glsl */`
      #include <common>
      #include <batching_pars_vertex>
      void main() {
        #include <batching_vertex>
        #include <begin_vertex>
        #include <project_vertex>
      }`,
    fragmentShader: /* glsl */`
      uniform float height;  // of all that is drawn, as a multiple of the one in which two thirds of the shadow are gone
      void main() { gl_FragColor = vec4( exp( - height * ( 1.0 - gl_FragCoord.z ) ) ); }`,
  });
  private readonly blur = effect({ picture: { value: null }, step: { value: new THREE.Vector2() }, halvings: { value: 0 } }, /* glsl */`
    uniform sampler2D picture;
    uniform vec2 step;
    uniform float halvings;
    void main() {
      float sum = 0.0, weights = 0.0;
      for ( int i = - ${TAPS}; i <= ${TAPS}; i ++ ) {
        float way = float( i ) * ${APART}, weight = exp( - 0.5 * way * way );
        sum += weight * textureLod( picture, at + way * step, halvings ).r;
        weights += weight;
      }
      gl_FragColor = vec4( sum / weights );
    }`);

  // In a picture with so many pixels a side. Over `softness` metres two thirds of it fade away, and as much if things stand
  // `reach` metres higher.
  constructor(
    private readonly renderer: THREE.WebGLRenderer, side: number, private readonly softness: number, private readonly reach: number,
    private readonly shade: ShadeFromAbove) {
    const picture = (options = {}) => new THREE.WebGLRenderTarget(side, side, { depthBuffer: false, ...options });
    this.standing = picture({ generateMipmaps: true, minFilter: THREE.LinearMipmapNearestFilter });
    this.halfway = picture();
    this.blurred = picture();
    shade.picture.value = this.blurred.texture;
  }

  // Has the shaders made that such meshes need, beside the main thread.
  prepare(...meshes: THREE.Mesh[]): void {
    this.renderer.setRenderTarget(this.standing);
    for (const mesh of meshes) {
      const { material } = mesh;
      mesh.material = this.fromAbove;
      this.renderer.compile(mesh, NOWHERE);
      mesh.material = material;
    }
    this.renderer.setRenderTarget(null);
    prepareFill(this.renderer, this.blur, this.blurred);
  }

  // Of things in a place; they stand at its bottom.
  draw(things: THREE.Object3D[], place: THREE.Box3): void {
    const { renderer, camera, softness, standing, halfway, blurred, blur: { uniforms } } = this;
    const middle = place.getCenter(new THREE.Vector3()), size = place.getSize(new THREE.Vector3()).addScalar(8 * softness);
    const height = place.max.y - place.min.y + SUNK;
    Object.assign(camera, { left: -size.x / 2, right: size.x / 2, top: size.z / 2, bottom: -size.z / 2, near: 0, far: height });
    camera.position.set(middle.x, place.max.y, middle.z);
    camera.rotation.x = -Math.PI / 2;
    camera.updateProjectionMatrix();
    this.fromAbove.uniforms.height.value = height / this.reach;
    clear(renderer, standing);
    drawWith(this.fromAbove, renderer, things, camera, standing);
    const halvings = Math.ceil(Math.log2(standing.width * APART * softness / Math.min(size.x, size.z)));
    for (const [from, to, step] of [[standing, halfway, [softness / size.x, 0]], [halfway, blurred, [0, softness / size.z]]] as const) {
      uniforms.picture.value = from.texture;
      uniforms.halvings.value = from === standing ? halvings : 0;
      uniforms.step.value.set(...step);
      fill(renderer, this.blur, to);
    }
    this.shade.area.value.set(middle.x, middle.z, size.x, size.z);
  }
}
