// Files for as long as the page is open. The latest used lie in the page's memory, from where they are quickly read; the
// others where the browser keeps its own.

const MOST_IN_PAGE = 64 << 20, MOST = 512 << 20;  // bytes

interface File { size: number; content: Uint8Array<ArrayBuffer> | string }  // an address, where it isn't in the page

// The program reads within a call, so this is the one kind of request that waits. It never leaves the device.
function fetchNow(address: string): Uint8Array<ArrayBuffer> | undefined {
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

// When there are too many, those make room that nobody has used for longest: whoever doesn't find one gets it from
// where it came from.
export class TemporaryFiles {
  private readonly files = new Map<string, File>();  // the latest used at the end
  private size = 0;
  private inPage = 0;

  constructor(private readonly most = MOST, private readonly mostInPage = MOST_IN_PAGE) {}

  has(name: string): boolean { return this.files.has(name); }
  keys(): Iterable<string> { return this.files.keys(); }

  get(name: string): Uint8Array | undefined {
    const content = this.files.get(name)?.content;
    const bytes = typeof content === "string" ? fetchNow(content) : content;
    if (bytes) this.set(name, bytes);
    return bytes;
  }

  set(name: string, bytes: Uint8Array<ArrayBuffer>): void {
    this.delete(name);
    this.files.set(name, { size: bytes.length, content: bytes });
    this.size += bytes.length;
    this.inPage += bytes.length;
    for (const [oldest, file] of this.files) {
      if (this.size > this.most) this.delete(oldest);
      else if (this.inPage > this.mostInPage) this.moveOut(file);
      else break;
    }
  }

  delete(name: string): void {
    const file = this.files.get(name);
    if (!file) return;
    if (typeof file.content === "string") URL.revokeObjectURL(file.content);
    else this.inPage -= file.size;
    this.size -= file.size;
    this.files.delete(name);
  }

  private moveOut(file: File): void {
    if (typeof file.content === "string") return;
    file.content = URL.createObjectURL(new Blob([file.content]));
    this.inPage -= file.size;
  }
}
