// Pictures on the GPU, by the engine's numbers.
import * as THREE from "three";
import { BlockFormat, type TextureFromBlocks, type TextureFromFile, type TextureFromPixels } from "./commands.ts";

// What the GPU can read as it is, and what three.js calls it.
const BLOCK_FORMATS: [BlockFormat, string, THREE.CompressedPixelFormat][] = [
  [BlockFormat.ETC1, "etc", THREE.RGB_ETC2_Format],
  [BlockFormat.ETC2_RGB, "etc", THREE.RGB_ETC2_Format],
  [BlockFormat.ETC2_RGBA, "etc", THREE.RGBA_ETC2_EAC_Format],
  [BlockFormat.DXT1, "s3tc", THREE.RGBA_S3TC_DXT1_Format],
  [BlockFormat.DXT5, "s3tc", THREE.RGBA_S3TC_DXT5_Format],
  [BlockFormat.BC7, "bptc", THREE.RGBA_BPTC_Format],
  [BlockFormat.PVRTC_RGB_2, "pvrtc", THREE.RGB_PVRTC_2BPPV1_Format],
  [BlockFormat.PVRTC_RGBA_2, "pvrtc", THREE.RGBA_PVRTC_2BPPV1_Format],
  [BlockFormat.PVRTC_RGB_4, "pvrtc", THREE.RGB_PVRTC_4BPPV1_Format],
  [BlockFormat.PVRTC_RGBA_4, "pvrtc", THREE.RGBA_PVRTC_4BPPV1_Format],
  [BlockFormat.ASTC_4x4, "astc", THREE.RGBA_ASTC_4x4_Format],
  [BlockFormat.ASTC_5x5, "astc", THREE.RGBA_ASTC_5x5_Format],
  [BlockFormat.ASTC_6x6, "astc", THREE.RGBA_ASTC_6x6_Format],
  [BlockFormat.ASTC_8x8, "astc", THREE.RGBA_ASTC_8x8_Format],
  [BlockFormat.ASTC_10x10, "astc", THREE.RGBA_ASTC_10x10_Format],
  [BlockFormat.ASTC_12x12, "astc", THREE.RGBA_ASTC_12x12_Format],
];
const BLOCK_SIZES: Record<number, [number, number, number]> = {
  [BlockFormat.DXT5]: [4, 4, 16], [BlockFormat.BC7]: [4, 4, 16], [BlockFormat.ETC2_RGBA]: [4, 4, 16],
  [BlockFormat.PVRTC_RGB_2]: [8, 4, 8], [BlockFormat.PVRTC_RGBA_2]: [8, 4, 8],
  [BlockFormat.ASTC_4x4]: [4, 4, 16], [BlockFormat.ASTC_5x5]: [5, 5, 16], [BlockFormat.ASTC_6x6]: [6, 6, 16],
  [BlockFormat.ASTC_8x8]: [8, 8, 16], [BlockFormat.ASTC_10x10]: [10, 10, 16], [BlockFormat.ASTC_12x12]: [12, 12, 16],
};

// In place of a picture: white, or a normal that changes nothing.
const blank = (linear: boolean, opacity = 255) =>
  new ImageData(new Uint8ClampedArray(linear ? [128, 128, 255, 255] : [255, 255, 255, opacity]), 1, 1);

export class Textures {
  // Bit n stands for BlockFormat n.
  readonly blockFormats: number;
  private readonly textures = new Map<number, THREE.Texture>();
  private readonly sharpness: number;
  private readonly blanks = new WeakSet<THREE.Texture>();  // in place of a picture that isn't unpacked yet, or can't be

  // `onArrived` hears of each picture that has been unpacked, `onReplaced` of each that is another object now.
  constructor(renderer: THREE.WebGLRenderer, private readonly onArrived: (number: number) => void,
    private readonly onReplaced: (number: number) => void) {
    this.sharpness = Math.min(8, renderer.capabilities.getMaxAnisotropy());
    this.blockFormats = BLOCK_FORMATS
      .filter(([, extension]) => ["WEBGL_compressed_texture_", "EXT_texture_compression_"]
        .some((prefix) => renderer.getContext().getExtension(prefix + extension)))
      .reduce((bits, [format]) => bits | 1 << format, 0);
  }

  get(number: number): THREE.Texture | null { return this.textures.get(number) ?? null; }
  unpacked(number: number): THREE.Texture | null {
    const texture = this.get(number);
    return texture && !this.blanks.has(texture) ? texture : null;
  }

  fromFile(told: TextureFromFile): void {
    // Until it is there, what isn't opaque isn't seen.
    const texture = new THREE.Texture<ImageData | ImageBitmap>(blank(!!told.linear, 0));
    texture.generateMipmaps = true;
    this.blanks.add(texture);
    this.put(told, texture);
    // Unpacked beside the main thread.
    createImageBitmap(new Blob([told.file.slice()]), {
      imageOrientation: "flipY", premultiplyAlpha: "none", colorSpaceConversion: "none",
    }).then((picture) => {
      if (this.get(told.number) !== texture) return picture.close();
      texture.dispose();  // the GPU can't change a texture's size
      texture.image = picture;
      texture.needsUpdate = true;
      this.blanks.delete(texture);
      this.onArrived(told.number);
    }, (error) => {
      console.warn(`A picture can't be shown: ${error}`);
      texture.image = blank(!!told.linear);
      texture.needsUpdate = true;
      this.onArrived(told.number);
    });
  }

  fromPixels(told: TextureFromPixels): void {
    const [width, height, pixels] = told.width ? [told.width, told.height, told.pixels.slice()]
      : [1, 1, new Uint8Array(blank(!!told.linear).data)];
    const texture = new THREE.DataTexture(pixels, width, height);
    texture.generateMipmaps = true;
    this.put(told, texture);
  }

  fromBlocks(told: TextureFromBlocks): void {
    const format = BLOCK_FORMATS.find(([one]) => one === told.format)![2];
    const [across, up, bytes] = BLOCK_SIZES[told.format] ?? [4, 4, 8];
    const leastBlocks = told.format >= BlockFormat.PVRTC_RGB_2 && told.format <= BlockFormat.PVRTC_RGBA_4 ? 2 : 1;
    const blocks = told.blocks.slice();
    let at = 0;
    const levels = Array.from({ length: told.levels }, (_, level) => {
      const width = Math.max(told.width >> level, 1), height = Math.max(told.height >> level, 1);
      const size = Math.max(Math.ceil(width / across), leastBlocks) * Math.max(Math.ceil(height / up), leastBlocks) * bytes;
      return { data: blocks.subarray(at, at += size), width, height };
    });
    this.put(told, new THREE.CompressedTexture(levels as unknown as ImageData[], told.width, told.height, format),
      told.levels > 1);
  }

  remove(number: number): boolean {
    this.textures.get(number)?.dispose();
    return this.textures.delete(number);
  }

  private put(told: { number: number; linear: number; repeats: number }, texture: THREE.Texture, hasLevels = true): void {
    texture.colorSpace = told.linear ? THREE.NoColorSpace : THREE.SRGBColorSpace;
    texture.wrapS = texture.wrapT = told.repeats ? THREE.RepeatWrapping : THREE.ClampToEdgeWrapping;
    texture.magFilter = THREE.LinearFilter;
    texture.minFilter = hasLevels ? THREE.LinearMipmapLinearFilter : THREE.LinearFilter;
    texture.anisotropy = this.sharpness;
    texture.needsUpdate = true;
    const replaces = this.remove(told.number);
    this.textures.set(told.number, texture);
    if (replaces) this.onReplaced(told.number);
  }
}
