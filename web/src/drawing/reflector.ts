// Catches what is around a point, as light that falls on things there and as what they reflect.
import * as THREE from "three";

const ROUGHEST = 3;  // how often the smallest of its pictures could be halved
const SMOOTHEST = 0.2;  // roughness, in a picture with so few pixels

interface Inner { _renderCube(target: THREE.WebGLCubeRenderTarget, level: number, filter: THREE.ShaderMaterial): void }

const pictures = (size: number) => Array.from({ length: Math.log2(size) - ROUGHEST + 1 }, (_, i) => ({ width: size >> i, height: size >> i }));

// three.js catches at least 256 pixels a side: seconds for a processor, and a gigabyte for hundreds of rooms.
export class SmallReflector extends THREE.PMREMGenerator {
  // Shaders are made for the size that is usual; they find the pictures that this one lacks in its smallest.
  constructor(renderer: THREE.WebGLRenderer, private readonly size: number, private readonly usual = size) { super(renderer); }

  _setSize(): void { Object.assign(this, { _cubeSize: this.size }); }

  // The filter for small pictures, which has a source, divides by the roughness.
  _renderCube(target: THREE.WebGLCubeRenderTarget, level: number, filter: THREE.ShaderMaterial): void {
    const { sourceLod, roughness } = filter.uniforms;
    if (sourceLod) roughness.value = Math.max(roughness.value, SMOOTHEST);
    (THREE.PMREMGenerator.prototype as unknown as Inner)._renderCube.call(this, target, level, filter);
  }

  override fromScene(...how: Parameters<THREE.PMREMGenerator["fromScene"]>): THREE.WebGLCubeRenderTarget {
    const caught = super.fromScene(...how);
    caught.texture.mipmaps = pictures(this.usual) as typeof caught.texture.mipmaps;
    return caught;
  }
}
