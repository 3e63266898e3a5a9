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

// Nothing for damaged data, or when more than `limit` bytes would come out.
export function gunzip(packed: Uint8Array<ArrayBuffer>, limit: number): Uint8Array | undefined {
  if (packed.length < 18) return undefined;
  const trailer = new DataView(packed.buffer, packed.byteOffset + packed.length - 8);
  const sum = trailer.getUint32(0, true), size = trailer.getUint32(4, true);
  if (size > limit) return undefined;
  try {
    // Writes past a size that was a lie are lost, and then the sum differs.
    const plain = gunzipSync(packed, { out: new Uint8Array(size) });
    return plain.length === size && crc32(plain) === sum ? plain : undefined;
  } catch {
    return undefined;
  }
}
