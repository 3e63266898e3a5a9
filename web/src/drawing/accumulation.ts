// The average of many pictures, each with another jitter.
import * as THREE from "three";
import { effect, fill } from "./passes.ts";
import { DITHERED } from "./shaders.ts";

// Each picture is toned before it is added, so bright edges stay smooth.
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
  ${DITHERED}
  void main() {
    gl_FragColor = vec4( texture2D( sum, at ).rgb, 1.0 );
    #include <colorspace_fragment>
    gl_FragColor.rgb = dithered( gl_FragColor.rgb, 0.0 );
  }`);

// Its shaders outlive it: the next one comes with the next change.
export class Accumulation {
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
