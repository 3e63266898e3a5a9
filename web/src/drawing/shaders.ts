// What the looks of rooms need and three.js doesn't have, added to its shaders.
import * as THREE from "three";
import { EYE } from "./eye.ts";
import { LIGHT_FROM_ROOM_LAMPS, RoomLamps } from "./room_lamps.ts";

// Shared by every lit surface: the occlusion of the present picture, and the tints of the light around.
export const surroundings = {
  occlusion: { value: null as THREE.Texture | null },
  pictureArea: { value: new THREE.Vector4(0, 0, 1, 1) },  // its lower left corner and size on the canvas
  occluded: { value: 0 },
  lightAbove: { value: new THREE.Color(1, 1, 1) },
  lightAround: { value: new THREE.Color(1, 1, 1) },
  lightBelow: { value: new THREE.Color(1, 1, 1) },
  reflectionStrength: { value: 1 },
  sheen: { value: 0 },  // that windows leave on wood and cloth, where it has to come from reflections
  leastLight: { value: 0 },  // from all sides, where none falls in
  evenLight: { value: new THREE.Color(0, 0, 0) },  // in a home without ceilings: from everywhere, whatever its rooms caught
  slopes: { value: new THREE.Vector2(1, 0) },  // how much of it walls get, and how much more those that face along x
  corners: { value: 0 },  // how much less light reaches them
  fadedFloors: { value: 0 },  // how much white is in them
  balance: { value: new THREE.Color(1, 1, 1) },  // what eyes make of each channel
  grain: { value: 0 },  // of soft shadows
  behindWindows: { value: 0 },  // how bright the picture usually is there, before it is toned
  fullSun: { value: 1 },  // how many times as strong it is as in the viewer's room
};

// How much of the light from all sides things take from what they stand on, and the part of it that the picture shows: its
// middle and size.
const shadeFromAbove = () => ({ picture: { value: null as THREE.Texture | null }, area: { value: new THREE.Vector4(0, 0, 1, 1) } });
export type ShadeFromAbove = ReturnType<typeof shadeFromAbove>;
export const groundShade = shadeFromAbove(), floorShade = shadeFromAbove();

// The box that a surface's reflections come from, the point they were caught at, and the share of its light that eyes take. It is
// less than 1 where they are used to another, darker room, and negative as long as nobody knows how bright it is there.
export interface RoomBox { lowest: THREE.Vector3; highest: THREE.Vector3; eye: THREE.Vector3; share: { value: number }; lamps: RoomLamps }
const FAR = 1e4;
export const OUTDOORS: RoomBox = {
  lowest: new THREE.Vector3(-FAR, -FAR, -FAR), highest: new THREE.Vector3(FAR, FAR, FAR), eye: new THREE.Vector3(),
  share: { value: 1 }, lamps: new RoomLamps(),
};

// Eyes used to a room still see what stands in the sun behind its windows, where a film would only turn white. This is
// the share that they take of so much light.
export const AGAINST_GLARE = /* glsl */`
  float brightest( vec3 light ) { return max( light.r, max( light.g, light.b ) ); }
  float againstGlare( float light ) { return inversesqrt( max( toneMappingExposure * light / 0.4, 1.0 ) ); }`;

// Noise below one step of the screen's colours, against bands in soft shades. Pictures that are averaged have a grain each.
export const DITHERED = /* glsl */`
  vec3 dithered( vec3 color, float grain ) {
    return color + ( fract( 52.98 * fract( dot( gl_FragCoord.xy + 5.588238 * grain, vec2( 0.0671, 0.00584 ) ) ) ) - 0.5 ) / 255.0;
  }`;

function replaced(text: string, part: string | RegExp, by: string): string {
  const changed = text.replaceAll(part, by);
  if (changed === text) throw new Error(`three.js has another shader now; it lacks: ${part}`);
  return changed;
}

// Another grain in each of the pictures that are averaged leaves none.
THREE.ShaderChunk.shadowmap_pars_fragment = "uniform float grain;\n" + replaced(THREE.ShaderChunk.shadowmap_pars_fragment,
  "interleavedGradientNoise( gl_FragCoord.xy )", "interleavedGradientNoise( gl_FragCoord.xy + 5.588238 * grain )");

// Of each light's shadow a surface looks at five places around a pixel, each pixel in a circle that is turned another way. Only that
// turn is reckoned there, not the five ways.
const GOLDEN_ANGLE = 2.399963229728653, TAPS = 5;
const tap = (i: number) => [Math.cos, Math.sin].map((part) => (part(i * GOLDEN_ANGLE) * Math.sqrt((i + 0.5) / TAPS)).toFixed(7));
const SHADOWS = /* glsl */`
  const vec2 TAPS[ ${TAPS} ] = vec2[ ${TAPS} ]( ${Array.from({ length: TAPS }, (_, i) => `vec2( ${tap(i)} )`)} );
  mat2 turnedBy( float angle ) {
    float along = cos( angle ), across = sin( angle );
    return mat2( along, across, - across, along );
  }
  ${replaced(replaced(THREE.ShaderChunk.shadowmap_pars_fragment,
    /float phi = (.*);/g, "mat2 turn = turnedBy( $1 );"), /vogelDiskSample\( (\w), 5, phi \)/g, "turn * TAPS[ $1 ]")}`;

// What is no metal at all, as most things are, reflects nothing as metals do.
const SCATTERING = replaced(THREE.ShaderChunk.lights_physical_pars_fragment,
  /computeMultiscattering\( material\.dfg, material\.diffuseColor, .*;/g, "#ifdef MIRRORS\n$&\n#endif");

// The film that photographs are taken on, too, and what eyes make of the colour of the room's light.
THREE.ShaderChunk.tonemapping_pars_fragment = replaced(THREE.ShaderChunk.tonemapping_pars_fragment,
  "vec3 CustomToneMapping( vec3 color ) { return color; }", /* glsl */`
  uniform vec3 balance;
  ${EYE}
  vec3 CustomToneMapping( vec3 color ) { return clamp( Film( toneMappingExposure * balance * color ), 0.0, 1.0 ); }`);

// The light from all sides depends only on the way a surface faces, so most ask for it at their corners, not at each pixel.
// The others' pixels face other ways than their corners do. `caught` is what the room's reflections say of it.
const FROM_ALL_SIDES = /* glsl */`
  varying vec3 place;
  varying float inHollow;
  #if ! defined( USE_NORMALMAP ) && ! defined( DOUBLE_SIDED )
    #define FACES_ONE_WAY
    varying vec3 lightAtCorners;
  #endif
  uniform float leastLight;
  uniform vec3 lightAbove, lightAround, lightBelow, evenLight, fromLamps;
  uniform vec2 slopes;
  vec3 lightOn( vec3 facing, vec3 caught ) {
    if ( evenLight.g > 0.0 ) return PI * ( evenLight + fromLamps ) * ( mix( slopes.x, 1.0, max( facing.y, 0.0 ) ) + slopes.y * facing.x );
    vec3 light = caught * mix( lightAround, facing.y > 0.0 ? lightAbove : lightBelow, abs( facing.y ) );
    // Not quite the same from all sides, or walls without windows would run into one another.
    float least = PI * leastLight * ( 1.0 + 0.1 * facing.x + 0.1 * facing.y );
    return sqrt( light * light + least * least );
  }`;
const CORNERS = /* glsl */`
  #include <common>
  attribute float hollow;
  uniform samplerCube envMap;
  uniform float envMapIntensity;
  ${FROM_ALL_SIDES}`;
const LIGHT_AT_CORNERS = /* glsl */`
  #include <defaultnormal_vertex>
  inHollow = hollow;
  #ifdef FACES_ONE_WAY
    const float ROUGHEST = 16.0;
    vec3 facing = transformNormalByInverseViewMatrix( normalize( transformedNormal ), viewMatrix );
    lightAtCorners = lightOn( facing, PI * envMapIntensity * textureLod( envMap, facing, ROUGHEST ).rgb );
  #endif`;

const BESIDE_LAMPS = /* glsl */`
  vec3 besideLamp( vec3 light, float slant ) {
    return light * BesideLamp( toneMappingExposure * RECIPROCAL_PI * slant * brightest( light ) );
  }`;

const REFLECTIONS = /* glsl */`
  ${FROM_ALL_SIDES}
  uniform sampler2D occlusion, floorShade;
  uniform vec4 floorArea;
  uniform vec4 pictureArea;
  uniform float occluded, reflectionStrength, sheen, corners, fadedFloors, behindGlass, fullSun, share;
  uniform vec3 roomLowest, roomHighest, roomEye;
  #ifdef TONE_MAPPING
    ${AGAINST_GLARE}
    ${BESIDE_LAMPS}
    ${DITHERED}
  #endif
  // Follows a reflected ray to the room's box, then looks there from where the reflections were caught.
  vec3 roomRay( vec3 ray ) {
    vec3 metres = 1.0 / ray, way = max( ( roomHighest - place ) * metres, ( roomLowest - place ) * metres );
    return place + ray * max( min( min( way.x, way.y ), way.z ), 0.0 ) - roomEye;
  }
  ${replaced(THREE.ShaderChunk.envmap_physical_pars_fragment, "envMapRotation * reflectVec", "roomRay( reflectVec )")}
  // Less light reaches the corners of a room than the middle of its walls, which gives them form.
  float openness( vec3 normal ) {
    vec3 near = min( place - roomLowest, roomHighest - place ) + 9.0 * abs( transformNormalByInverseViewMatrix( normal, viewMatrix ) );
    vec3 share = 1.0 - corners / ( 1.0 + 6.0 * near * near );
    return share.x * share.y * share.z;
  }
  // Without a picture of the occlusion, what stands on a floor still darkens it, and its own foot.
  float openAboveFloor() {
    vec2 at = ( place.xz - floorArea.xy ) / floorArea.zw * vec2( 1.0, - 1.0 ) + 0.5;
    return 1.0 - 0.85 * textureLod( floorShade, at, 0.0 ).r * exp( - 9.0 * max( place.y - roomLowest.y, 0.0 ) );
  }
  vec3 lightFromAround( vec3 normal ) {
    #ifdef FACES_ONE_WAY
      return lightAtCorners;
    #else
      return lightOn( transformNormalByInverseViewMatrix( normal, viewMatrix ), getIBLIrradiance( normal ) );
    #endif
  }`;

const LIGHT_FROM_ALL_SIDES = `${replaced(THREE.ShaderChunk.lights_fragment_maps,
  "iblIrradiance += getIBLIrradiance( geometryNormal );", "iblIrradiance += lightFromAround( geometryNormal );")}
  // Rooms are caught without the light that eyes add to dim ones. A mirror has it, too, by how light the things in it are; windows
  // are as bright as before.
  #ifdef MIRRORS
    if ( metalnessFactor > 0.5 && leastLight > 0.0 ) {
      const float DARK = 1e-4;  // where nothing tells how light things are
      vec3 lightness = min( ( PI * radiance + 0.5 * DARK ) / ( getIBLIrradiance( geometryNormal ) + DARK ), 1.0 );
      radiance = sqrt( radiance * radiance + leastLight * leastLight * lightness * lightness );
    }
  #endif
  #ifdef TONE_MAPPING
    // As behind a polariser: windows shine in what is polished and don't wash out wood and cloth.
    radiance /= 1.0 + 2.0 * ( 1.0 - sheen ) * material.roughness * max( toneMappingExposure * brightest( radiance ) - 0.8, 0.0 );
  #endif
  if ( evenLight.g > 0.0 ) radiance = evenLight + fromLamps;
  iblIrradiance *= openness( geometryNormal );
  // Some lamps have shadows wherever others have none.
  #if NUM_SPOT_LIGHTS + NUM_POINT_LIGHTS > 0
    iblIrradiance += lightFromRoomLamps( geometryNormal );
  #endif`;

// What faces away from a light or lies in its shadow needs no further thought.
const LIGHT_FROM_LAMPS = replaced(replaced(replaced(replaced(THREE.ShaderChunk.lights_fragment_begin,
  "getPointLightInfo( pointLight, geometryPosition, directLight );", `getPointLightInfo( pointLight, geometryPosition, directLight );
    #ifdef TONE_MAPPING
      directLight.color = besideLamp( directLight.color, saturate( dot( geometryNormal, directLight.direction ) ) );
    #endif`),
  "getDirectionalLightInfo( directionalLight, directLight );", `getDirectionalLightInfo( directionalLight, directLight );
    directLight.color *= max( min( fullSun, 1.0 / share ), 1.0 );`),
  "( directLight.visible && receiveShadow )", "( directLight.visible && receiveShadow && dot( geometryNormal, directLight.direction ) > 0.0 )"),
  "RE_Direct( directLight,", "if ( directLight.color != vec3( 0.0 ) && dot( geometryNormal, directLight.direction ) > 0.0 ) RE_Direct( directLight,");

// All light without a place of its own comes with what rooms have caught: three.js's ambient light is none here.
const LIGHT_SENT_BACK = replaced(THREE.ShaderChunk.lights_fragment_end, /RE_IndirectDiffuse\( irradiance,.*;/g, "");

const OCCLUSION = /* glsl */`
  reflectedLight.indirectSpecular *= mix( reflectionStrength * ( 1.0 + sheen * material.roughness ), 1.0, metalnessFactor );  // all that mirrors and metals have
  #ifdef CLEAR
    reflectedLight.directSpecular = vec3( 0.0 );  // a window's light stands in its own pane, as a dot
  #endif
  float open;
  #ifdef OCCLUDED
    if ( occluded > 0.5 ) open = texture2D( occlusion, ( gl_FragCoord.xy - pictureArea.xy ) / pictureArea.zw ).r;
    else
  #endif
  open = openAboveFloor() * ( 1.0 - 0.5 * saturate( inHollow ) );  // beyond the edges of things it may be anything
  // What hides the light sends some back: pale corners don't go grey.
  reflectedLight.indirectDiffuse *= open / ( 1.0 - 0.6 * diffuseColor.rgb * ( 1.0 - open ) );
  reflectedLight.indirectSpecular *= computeSpecularOcclusion( saturate( dot( normal, normalize( vViewPosition ) ) ), open, material.roughness );`;

// A surface that lets light through still reflects all it did before: only its own colour fades.
const CLEAR = /* glsl */`
  #include <alphatest_fragment>
  if ( place.y < roomLowest.y + 0.005 ) diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 1.0 ), fadedFloors );
  #ifdef CLEAR
    diffuseColor.rgb *= diffuseColor.a;
  #endif`;

// Only what has faded away altogether reflects no more. The light that a room catches is spread over all of it and kept: one pixel
// that is no number, as of a normal without a length, would turn it black for good.
const SEEN = /* glsl */`
  #ifdef TONE_MAPPING
    outgoingLight *= share > 0.0 ? share : againstGlare( brightest( outgoingLight ) / max( brightest( diffuseColor.rgb ), 0.1 ) );
  #else
    if ( any( isnan( outgoingLight ) ) ) outgoingLight = vec3( 0.0 );
  #endif
  #ifdef CLEAR
    outgoingLight *= min( diffuseColor.a * 12.0, 1.0 );
  #endif
  #include <opaque_fragment>`;

// Glass is added to a picture that is toned already, where light no longer adds up: it brings the difference that it makes.
const TONED = /* glsl */`
  #if defined( CLEAR ) && defined( TONE_MAPPING )
    vec3 behind = vec3( behindGlass * ( 1.0 - diffuseColor.a ) / toneMappingExposure );
    gl_FragColor.rgb = toneMapping( gl_FragColor.rgb + behind );
    gl_FragColor = linearToOutputTexel( gl_FragColor );
    gl_FragColor.rgb -= linearToOutputTexel( vec4( toneMapping( behind ), 1.0 ) ).rgb;
  #else
    #include <tonemapping_fragment>
    #include <colorspace_fragment>
    #ifdef TONE_MAPPING
      gl_FragColor.rgb = dithered( gl_FragColor.rgb, grain );
    #endif
  #endif`;

type Shader = THREE.WebGLProgramParametersWithUniforms;

// Every material of every room has the same few shaders changed, so each is only written once.
function once(change: (text: string) => string): (text: string) => string {
  const known = new Map<string, string>();
  return (text) => {
    const changed = known.get(text) ?? change(text);
    known.set(text, changed);
    return changed;
  };
}

const ROOM_PARTS = {
  "#include <envmap_physical_pars_fragment>": REFLECTIONS,
  "#include <shadowmap_pars_fragment>": SHADOWS,
  "#include <lights_physical_pars_fragment>": `${SCATTERING}\n${LIGHT_FROM_ROOM_LAMPS}`,
  "#include <lights_fragment_begin>": LIGHT_FROM_LAMPS,
  "#include <lights_fragment_maps>": LIGHT_FROM_ALL_SIDES,
  "#include <lights_fragment_end>": LIGHT_SENT_BACK,
  "#include <aomap_fragment>": OCCLUSION,
  "#include <alphatest_fragment>": CLEAR,
  "#include <opaque_fragment>": SEEN,
  "#include <colorspace_fragment>": "",
  "#include <tonemapping_fragment>": TONED,
};
const litLikeARoom = once((text) =>
  Object.entries(ROOM_PARTS).reduce((changed, [part, by]) => replaced(changed, part, by), text));
const litAtCorners = once((text) =>
  [["common", CORNERS], ["defaultnormal_vertex", LIGHT_AT_CORNERS], ["worldpos_vertex", "#include <worldpos_vertex>\n  place = worldPosition.xyz;"]]
    .reduce((changed, [part, by]) => replaced(changed, `#include <${part}>`, by), text));

// How bright the picture usually is where it is lit, and behind glass within a room.
export const USUAL = 0.35;

export function lightLikeARoom(shader: Shader, room: RoomBox, isWindow: boolean): void {
  Object.assign(shader.uniforms, surroundings, {
    roomLowest: { value: room.lowest }, roomHighest: { value: room.highest }, roomEye: { value: room.eye },
    behindGlass: isWindow ? surroundings.behindWindows : { value: USUAL },
    share: room.share, lamps: room.lamps.told, lampCount: room.lamps.count, fromLamps: room.lamps.spread, floorShade: floorShade.picture, floorArea: floorShade.area,
  });
  shader.vertexShader = litAtCorners(shader.vertexShader);
  shader.fragmentShader = litLikeARoom(shader.fragmentShader);
}

const tiled = once((text) => "uniform mat3 tiling;\n" + replaced(text, "#include <uv_vertex>",
  replaced(THREE.ShaderChunk.uv_vertex, /\w+Transform \*/g, "tiling *")));

// Tiling belongs to the material here, while three.js gives it to each texture.
export function tileTextures(shader: Shader, tiling: { value: THREE.Matrix3 }): void {
  shader.uniforms.tiling = tiling;
  shader.vertexShader = tiled(shader.vertexShader);
}

export function shadeLikeGround(shader: Shader): void {
  Object.assign(shader.uniforms, { shade: groundShade.picture, shadeArea: groundShade.area });
  shader.vertexShader = "uniform vec4 shadeArea;\nvarying vec2 atShade;\n" + replaced(shader.vertexShader, "#include <project_vertex>",
    `#include <project_vertex>
    atShade = ( ( modelMatrix * vec4( transformed, 1.0 ) ).xz - shadeArea.xy ) / shadeArea.zw * vec2( 1.0, - 1.0 ) + 0.5;`);
  shader.fragmentShader = `uniform sampler2D shade;\nvarying vec2 atShade;\n${DITHERED}\n` + replaced(replaced(shader.fragmentShader,
    "#include <opaque_fragment>", `outgoingLight *= mix( vec3( 1.0 ), vec3( 0.5, 0.53, 0.58 ), texture2D( shade, atShade ).r );
    #include <opaque_fragment>`), "#include <colorspace_fragment>", `#include <colorspace_fragment>
    gl_FragColor.rgb = dithered( gl_FragColor.rgb, 0.0 );`);
}

// In three.js's batches each part has a matrix, whose last row says nothing. So the first number there is where the palette
// has the part's colours. All parts are drawn, one after the other: in place of a list they only have a first one.
THREE.ShaderChunk.batching_pars_vertex = [
  ["uniform highp usampler2D batchingIdTexture;", "float atColors;"],
  ["return mat4( v1, v2, v3, v4 );", "atColors = v1.w;\n    return mat4( vec4( v1.xyz, 0.0 ), v2, v3, v4 );"],
  ["textureSize( batchingIdTexture, 0 ).x", "1"],
  ["return float( texelFetch( batchingIdTexture, ivec2( x, y ), 0 ).r );", "return float( i );"],
].reduce((text, [part, by]) => replaced(text, part, by), THREE.ShaderChunk.batching_pars_vertex);

// What a thing hides from the light, and what the parts of a batch do. three.js's own shaders would be made anew for each
// number of lights.
const shadow = (head: string, matrix: string, extensions = {}) => new THREE.RawShaderMaterial({
  glslVersion: THREE.GLSL3, extensions: { clipCullDistance: false, multiDraw: false, ...extensions },
  vertexShader: /* glsl */`${head}
    uniform mat4 projectionMatrix, modelViewMatrix;
    in vec3 position;
    void main() { gl_Position = projectionMatrix * ${matrix} * vec4( position, 1.0 ); }`,
  fragmentShader: /* glsl */`
    out lowp vec4 color;
    void main() { color = vec4( 1.0 ); }`,
});
export const shadowOfThing = shadow("", "modelViewMatrix");
export const shadowOfParts = shadow(/* glsl */`
    #ifdef GL_ANGLE_multi_draw
    #extension GL_ANGLE_multi_draw : require
    #endif
    #define USE_BATCHING
    #include <batching_pars_vertex>`, "modelViewMatrix * getBatchingMatrix( float( gl_DrawID ) )", { multiDraw: true });

const PARTS_COLORS = "flat varying vec4 partColor, partGlow;\n";
const coloredAtCorners = once((text) => `uniform sampler2D palette;\n${PARTS_COLORS}` + replaced(text, "#include <batching_vertex>", /* glsl */`
  #include <batching_vertex>
  int across = textureSize( palette, 0 ).x, first = 2 * int( atColors );
  partColor = texelFetch( palette, ivec2( first % across, first / across ), 0 );
  partGlow = texelFetch( palette, ivec2( first % across + 1, first / across ), 0 );`));
const coloredByPart = once((text) => PARTS_COLORS + [
  ["color", "diffuseColor.rgb = partColor.rgb;"],
  ["roughnessmap", "float roughnessFactor = partColor.a;"],
  ["metalnessmap", "float metalnessFactor = max( partGlow.a, 0.0 );"],
  ["emissivemap", "totalEmissiveRadiance = partGlow.rgb;"],
  ["colorspace", "if ( partGlow.a < 0.0 ) gl_FragColor.rgb = partColor.rgb;\n#include <colorspace_fragment>"],
].reduce((changed, [part, by]) => replaced(changed, `#include <${part}_fragment>`, by), text));

export function colorEachPart(shader: Shader, palette: { value: THREE.Texture }): void {
  shader.uniforms.palette = palette;
  shader.vertexShader = coloredAtCorners(shader.vertexShader);
  shader.fragmentShader = coloredByPart(shader.fragmentShader);
}

// Builds a thing up from below: what stands higher than the level isn't there yet. The level goes from -2 at its
// origin to 2 a metre above.
export function fillFromBelow(shader: Shader, level: { value: number }): void {
  shader.uniforms.level = level;
  shader.vertexShader = "varying float height;\n" + replaced(shader.vertexShader, "#include <begin_vertex>",
    "#include <begin_vertex>\n  height = position.y * 4.0 - 2.0;");
  shader.fragmentShader = "varying float height;\nuniform float level;\n" + replaced(shader.fragmentShader,
    "#include <clipping_planes_fragment>", "if ( height > level + 0.001 ) discard;");
}
