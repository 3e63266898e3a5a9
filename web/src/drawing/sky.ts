// The picture around the scene: seen behind everything, reflected outdoors, and the light that windows hand on.
import * as THREE from "three";
import { brightest, toColor } from "./colors.ts";
import type { Material } from "./commands.ts";
import { CLEAR_SKY } from "./eye.ts";
import { AGAINST_GLARE, DITHERED, surroundings } from "./shaders.ts";

const DIRECTION = /* glsl */`
  ${CLEAR_SKY}
  // Directions of the drawing look back along z, those of the engine forward.
  float turnOf( vec3 way ) { return atan( way.x, - way.z ) + rotation; }
  float heightOf( vec3 way ) { return clamp( way.y / length( way ), - 1.0, 1.0 ); }
  vec3 chosen( vec3 way ) {
    return textureLod( picture, vec2( turnOf( way ) / 6.2831853 + 0.5, asin( heightOf( way ) ) / 3.1415927 + 0.5 ), 0.0 ).rgb;
  }
  vec3 skyLight( vec3 way ) {
    if ( hasPicture > 0.5 ) return Mild( chosen( way ), EYE_ROOM_COLOR ) * EYE_PICTURE_WHITE * brightness;
    float height = heightOf( way ), turn = turnOf( way );
    if ( fromRoom < 0.5 ) return Mild( mix( Air( height ), Ground(), ShareOfGround( height ) ), EYE_ROOM_COLOR ) * brightness;
    return mix( Mild( Air( height ), EYE_ROOM_COLOR ), Park( height, turn ), ShareOfPark( height, turn ) ) * brightness;
  }`;

export class Sky {
  readonly dome: THREE.Mesh;
  reflections: THREE.Texture | null = null;

  private readonly uniforms = {
    picture: { value: null as THREE.Texture | null }, hasPicture: { value: 0 }, rotation: { value: 0 }, fromRoom: { value: 0 },
    ground: { value: new THREE.Color() },
    brightness: { value: new THREE.Color(1, 1, 1) }, balance: surroundings.balance,
  };
  private readonly alone = new THREE.Scene();
  private target: THREE.WebGLRenderTarget | undefined;
  private samples: Float32Array | undefined;

  constructor(private readonly renderer: THREE.WebGLRenderer, private readonly reflector: THREE.PMREMGenerator) {
    const material = new THREE.ShaderMaterial({
      uniforms: this.uniforms, side: THREE.DoubleSide, depthWrite: false,
      vertexShader: /* glsl */`
        varying vec3 way;
        void main() {
          gl_Position = vec4( position.xy, 1.0, 1.0 );
          vec4 seen = inverse( projectionMatrix ) * gl_Position;
          way = ( vec4( seen.xyz / seen.w, 0.0 ) * viewMatrix ).xyz;
        }`,
      fragmentShader: /* glsl */`
        varying vec3 way;
        uniform sampler2D picture;
        uniform float hasPicture, rotation, fromRoom;
        uniform vec3 brightness, ground;
        ${DIRECTION}
        ${DITHERED}
        #ifdef TONE_MAPPING
          ${AGAINST_GLARE}
        #endif
        void main() {
          gl_FragColor = vec4( skyLight( way ), 1.0 );
          #ifdef TONE_MAPPING
            if ( fromRoom > 0.5 ) gl_FragColor.rgb *= againstGlare( brightest( gl_FragColor.rgb ) );
            gl_FragColor.rgb = toneMapping( gl_FragColor.rgb );
            if ( fromRoom > 0.5 && hasPicture > 0.5 ) {
              vec3 mean = textureLod( picture, vec2( 0.5, 0.75 ), 16.0 ).rgb;
              gl_FragColor.rgb = chosen( way ) * ChosenSky( toneMappingExposure * EYE_PICTURE_WHITE * brightest( brightness ), brightest( mean ) );
            }
            gl_FragColor.rgb = mix( ground, gl_FragColor.rgb, max( fromRoom, 0.5 * smoothstep( 0.0, 0.6, way.y / length( way ) ) ) );
          #endif
          #include <colorspace_fragment>
          #ifdef TONE_MAPPING
            gl_FragColor.rgb = dithered( gl_FragColor.rgb, 0.0 );  // a night that is caught would be nothing but noise
          #endif
        }`,
    });
    this.dome = new THREE.Mesh(new THREE.PlaneGeometry(2, 2), material);
    this.dome.frustumCulled = false;
    this.dome.renderOrder = 1e9;  // behind all solid things, where none of them is
    this.dome.layers.enableAll();
  }

  set(told: Material | undefined, picture: THREE.Texture | null): void {
    this.uniforms.picture.value = picture;
    this.uniforms.hasPicture.value = picture ? 1 : 0;
    this.uniforms.rotation.value = (told?.rotation ?? 0) * Math.PI / 180;
    this.uniforms.brightness.value.setScalar(1);
    if (told) toColor(told.color, this.uniforms.brightness.value).multiplyScalar(told.exposure);
  }

  // Before a picture. Whoever is in a room sees the sky with other eyes, and trees before it; out in the open it rises
  // from the colour of the ground.
  show(shown: boolean, ground?: THREE.Color): void {
    this.dome.visible = shown;
    this.uniforms.fromRoom.value = ground ? 0 : 1;
    if (ground) this.uniforms.ground.value.copy(ground);
  }

  // Of a clear sky above, in thousands of candela a square metre; about what falls in where a roof is cut away.
  get brightness(): number { return 3 * brightest(this.uniforms.brightness.value); }
  // Eyes hardly see the colour of light that everything stands in.
  get tint(): THREE.Color {
    const { value } = this.uniforms.brightness;
    return value.clone().multiplyScalar(1 / Math.max(brightest(value), 1e-6)).lerp(new THREE.Color(1, 1, 1), 0.7);
  }

  // Catches its light anew, for what stands outdoors and for windows.
  catch(): void {
    const before = this.target;
    this.withSkyAlone(() => { this.target = this.reflector.fromScene(this.alone, 0, 0.1, 10); });
    this.reflections = this.target!.texture;
    before?.dispose();
    this.samples = undefined;
  }

  // The mean light that a window facing this way sees.
  seenFrom(facing: THREE.Vector3): THREE.Color {
    const samples = this.samples ??= this.readSides(), sum = new THREE.Color(0, 0, 0), way = new THREE.Vector3();
    let weights = 0;
    for (let face = 0, at = 0; face < 6; face++) {
      for (let row = 0; row < SIDE; row++) {
        for (let column = 0; column < SIDE; column++, at += 4) {
          const u = (column + 0.5) / SIDE * 2 - 1, v = 1 - (row + 0.5) / SIDE * 2;
          way.fromArray(FACES[face](u, v));
          const weight = Math.max(way.dot(facing), 0) / way.lengthSq() ** 2;
          sum.r += samples[at] * weight;
          sum.g += samples[at + 1] * weight;
          sum.b += samples[at + 2] * weight;
          weights += weight;
        }
      }
    }
    return sum.multiplyScalar(1 / Math.max(weights, 1e-6));
  }

  // Six small faces: enough to know how bright each side is. Reading them waits for the GPU, so nobody does before the
  // first window needs them.
  private readSides(): Float32Array {
    const samples = new Float32Array(6 * SIDE * SIDE * 4);
    const faces = new THREE.WebGLCubeRenderTarget(SIDE, { type: THREE.FloatType, generateMipmaps: false });
    this.withSkyAlone(() => new THREE.CubeCamera(0.1, 10, faces).update(this.renderer, this.alone));
    for (let face = 0; face < 6; face++) {
      this.renderer.readRenderTargetPixels(faces, 0, 0, SIDE, SIDE, samples.subarray(face * SIDE * SIDE * 4), face);
    }
    faces.dispose();
    return samples;
  }

  // Also in the middle of a picture, which needs it as it was.
  private withSkyAlone(draw: () => void): void {
    const { dome, uniforms: { fromRoom } } = this, before = { parent: dome.parent!, visible: dome.visible, fromRoom: fromRoom.value };
    dome.visible = true;
    fromRoom.value = 0;
    this.alone.add(dome);
    draw();
    before.parent.add(dome);
    dome.visible = before.visible;
    fromRoom.value = before.fromRoom;
  }
}

const SIDE = 8;
// The direction of a texel on each face of a cube map.
const FACES: ((u: number, v: number) => [number, number, number])[] = [
  (u, v) => [1, v, -u], (u, v) => [-1, v, u], (u, v) => [u, 1, -v], (u, v) => [u, -1, v], (u, v) => [u, v, 1], (u, v) => [-u, v, -1],
];
