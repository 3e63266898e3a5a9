// Files for as long as the page is open. Large ones lie where the browser keeps its own, not in the page's memory.

const LARGE = 32 << 10, MOST = 512 << 20;  // bytes

interface File { size: number; content: Uint8Array | string }  // a large one's address

// The program reads within a call, so this is the one kind of request that waits. It never leaves the device.
function fetchNow(address: string): Uint8Array | undefined {
  const request = new XMLHttpRequest();
  request.open("GET", address, false);
  request.overrideMimeType("text/plain; charset=x-user-defined");  // a letter for each byte
  try {
    request.send();
  } catch {
    return undefined;  // the browser has lost it
  }
  const letters = request.responseText, bytes = new Uint8Array(letters.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = letters.charCodeAt(i);
  return bytes;
}

// When there are too many, the oldest make room: whoever doesn't find one gets it from where it came from.
export class TemporaryFiles {
  private readonly files = new Map<string, File>();
  private size = 0;

  has(name: string): boolean { return this.files.has(name); }
  keys(): Iterable<string> { return this.files.keys(); }

  get(name: string): Uint8Array | undefined {
    const content = this.files.get(name)?.content;
    return typeof content === "string" ? fetchNow(content) : content;
  }

  set(name: string, bytes: Uint8Array<ArrayBuffer>): void {
    this.delete(name);
    const size = bytes.length;
    this.files.set(name, { size, content: size < LARGE ? bytes : URL.createObjectURL(new Blob([bytes])) });
    this.size += size;
    for (const oldest of this.files.keys()) {
      if (this.size <= MOST) break;
      this.delete(oldest);
    }
  }

  delete(name: string): void {
    const file = this.files.get(name);
    if (!file) return;
    if (typeof file.content === "string") URL.revokeObjectURL(file.content);
    this.size -= file.size;
    this.files.delete(name);
  }
}
