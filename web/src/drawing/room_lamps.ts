// The lamps of each room. Those without shadows light only what is in their room: nothing else would keep their light from going
// through walls.
import * as THREE from "three";

const MOST = 8;  // without shadows, in a room; those that matter most come first
const NUMBERS = 12;  // that shaders know of each
const SENT_BACK = 0.6;  // share of their light that floors and walls send back

// A point that shines to all sides, or into a cone around its way.
export interface Lamp {
  position: THREE.Vector3; range: number; light: THREE.Color; way: THREE.Vector3;
  cone: { edge: number; inside: number };  // cosines, where it begins and where it has its full light
  hasShadows: boolean;
}

export class RoomLamps {
  readonly told = { value: new Float32Array(MOST * NUMBERS) };
  readonly count = { value: 0 };
  readonly spread = { value: new THREE.Color(0, 0, 0) };  // what comes from all sides, once it went from wall to wall

  clear(): void {
    this.count.value = 0;
    this.spread.value.setScalar(0);
  }
  add({ position, range, light, way, cone, hasShadows }: Lamp, { x, y, z }: THREE.Vector3): void {
    const walls = 2 * (x * y + y * z + z * x);  // square metres, with floor and ceiling
    this.spread.value.add(light.clone().multiplyScalar(4 * SENT_BACK / (1 - SENT_BACK) / walls));
    if (hasShadows || this.count.value === MOST) return;
    this.told.value.set([...position, range, ...light, cone.edge, ...way, cone.inside], this.count.value++ * NUMBERS);
  }
}

// Treated as if it came from all sides: what keeps that from corners, and from under furniture, keeps theirs from there, too.
export const LIGHT_FROM_ROOM_LAMPS = /* glsl */`
  uniform vec4 lamps[ ${MOST * NUMBERS / 4} ];
  uniform int lampCount;
  vec3 lightFromRoomLamps( vec3 normal ) {
    vec3 sum = vec3( 0.0 ), facing = transformNormalByInverseViewMatrix( normal, viewMatrix );
    for ( int i = 0; i < 3 * lampCount; i += 3 ) {
      vec3 way = lamps[ i ].xyz - place;
      float metres = length( way ), slant = dot( facing, way ) / metres;
      if ( slant <= 0.0 ) continue;
      vec3 light = lamps[ i + 1 ].rgb * getDistanceAttenuation( metres, lamps[ i ].w, 2.0 )
        * getSpotAttenuation( lamps[ i + 1 ].w, lamps[ i + 2 ].w, - dot( way, lamps[ i + 2 ].xyz ) / metres );
      #ifdef TONE_MAPPING
        light = besideLamp( light, slant );
      #endif
      sum += slant * light;
    }
    return sum;
  }`;
