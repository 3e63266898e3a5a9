// Gzip within the call that asks for it, which the browser's own streams cannot do, and beside the page.
import { gunzipSync, gzipSync } from "fflate";

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  for (let bit = 0; bit < 8; ++bit) byte = byte & 1 ? (byte >>> 1) ^ 0xedb88320 : byte >>> 1;
  return byte;
});

function crc32(content: Uint8Array): number {
  let sum = ~0;
  for (const byte of content) sum = (sum >>> 8) ^ CRC_TABLE[(sum ^ byte) & 255];
  return ~sum >>> 0;
}

export function gzip(plain: Uint8Array<ArrayBuffer>): Uint8Array { return gzipSync(plain, { mtime: 0 }); }

// Beside the page, which goes on meanwhile.
export async function pack(plain: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  if (!("CompressionStream" in globalThis)) return gzip(plain);
  const packed = new Blob([plain]).stream().pipeThrough(new CompressionStream("gzip"));
  return new Uint8Array(await new Response(packed).arrayBuffer());
}

// The end of the file tells what should come out. Nothing when that is more than `limit` bytes, or no such file.
function announced(packed: Uint8Array<ArrayBuffer>, limit: number): { sum: number; size: number } | undefined {
  if (packed.length < 18) return undefined;
  const trailer = new DataView(packed.buffer, packed.byteOffset + packed.length - 8);
  const sum = trailer.getUint32(0, true), size = trailer.getUint32(4, true);
  return size <= limit ? { sum, size } : undefined;
}

// Nothing for damaged data, or when more than `limit` bytes would come out.
export function gunzip(packed: Uint8Array<ArrayBuffer>, limit: number): Uint8Array | undefined {
  const { sum, size } = announced(packed, limit) ?? {};
  if (size === undefined) return undefined;
  try {
    // Writes past a size that was a lie are lost, and then the sum differs.
    const plain = gunzipSync(packed, { out: new Uint8Array(size) });
    return plain.length === size && crc32(plain) === sum ? plain : undefined;
  } catch {
    return undefined;
  }
}

// The same beside the page.
export async function unpack(packed: Uint8Array<ArrayBuffer>, limit: number): Promise<Uint8Array | undefined> {
  if (!("DecompressionStream" in globalThis)) return gunzip(packed, limit);
  const size = announced(packed, limit)?.size;
  if (size === undefined) return undefined;
  const pieces = new Blob([packed]).stream().pipeThrough(new DecompressionStream("gzip")).getReader();
  const plain = new Uint8Array(size);
  let length = 0;
  try {
    for (let piece = await pieces.read(); !piece.done; piece = await pieces.read()) {
      plain.set(piece.value, length);  // throws when there is more than was announced
      length += piece.value.length;
    }
    return plain;
  } catch {
    return undefined;
  }
}
