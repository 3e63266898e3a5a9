// The textures that images show, as addresses that the page can draw.

interface Texture { width: number; height: number; address: string; users: Set<() => void> }

const LONGEST = 8;  // milliseconds in which files get their addresses before the page goes on

export class Pictures {
  private readonly textures = new Map<number, Texture>();
  private readonly waiting = new Map<Texture, Uint8Array<ArrayBuffer>>();  // files without an address

  set(number: number, isFile: boolean, width: number, height: number, bytes: Uint8Array<ArrayBuffer>): void {
    const texture = this.textures.get(number) ?? { width, height, address: "", users: new Set() };
    this.textures.set(number, texture);
    Object.assign(texture, { width, height });
    if (isFile) {
      this.waiting.set(texture, bytes);
      if (this.waiting.size === 1) setTimeout(() => this.showWaiting());
    } else if (width * height > 0 && bytes.length === width * height * 4) {
      void pictureFile(width, height, bytes).then((file) => {
        if (this.textures.get(number) === texture) this.show(texture, file);
      });
    }
  }

  drop(number: number): void {
    const texture = this.textures.get(number);
    if (!texture) return;
    URL.revokeObjectURL(texture.address);
    this.waiting.delete(texture);
    this.textures.delete(number);
  }

  // Calls back now and whenever the texture becomes another picture, until the returned function is called.
  use(number: number, show: (texture: { width: number; height: number; address: string }) => void): () => void {
    const texture = this.textures.get(number);
    if (!texture) return () => {};
    const user = () => show(texture);
    texture.users.add(user);
    if (texture.address) user();
    return () => texture.users.delete(user);
  }

  // The browser takes a moment for each address, and the pictures of a turning product come all at once.
  private showWaiting(): void {
    const deadline = performance.now() + LONGEST;
    for (const [texture, file] of this.waiting) {
      this.waiting.delete(texture);
      this.show(texture, new Blob([file]));
      if (performance.now() > deadline) break;
    }
    if (this.waiting.size) setTimeout(() => this.showWaiting());
  }

  private show(texture: Texture, file: Blob): void {
    const before = texture.address;
    texture.address = URL.createObjectURL(file);
    texture.users.forEach((user) => user());
    if (before) URL.revokeObjectURL(before);
  }
}

// The engine's first row of pixels is the lowest, the page's the highest.
async function pictureFile(width: number, height: number, pixels: Uint8Array<ArrayBuffer>): Promise<Blob> {
  const picture = new ImageData(width, height);
  const row = width * 4;
  for (let y = 0; y < height; y++) picture.data.set(pixels.subarray(y * row, (y + 1) * row), (height - 1 - y) * row);
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")!.putImageData(picture, 0, 0);
  return canvas.convertToBlob();
}
