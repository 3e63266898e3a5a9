// Reads what the engine has written into its command buffer, word by word.
import type { Memory } from "../program.ts";

const decoder = new TextDecoder();

export class Reader {
  private at = 0;
  private readonly floats: Float32Array;
  private readonly integers: Int32Array;

  constructor(private readonly words: Uint32Array, private readonly memory: Memory) {
    this.floats = new Float32Array(words.buffer, words.byteOffset, words.length);
    this.integers = new Int32Array(words.buffer, words.byteOffset, words.length);
  }

  get isAtEnd(): boolean { return this.at >= this.words.length; }
  word(): number { return this.words[this.at++]; }
  flag(): boolean { return this.words[this.at++] !== 0; }
  integer(): number { return this.integers[this.at++]; }
  float(): number { return this.floats[this.at++]; }
  floatList(count: number): number[] { return Array.from({ length: count }, () => this.float()); }
  wordList(): number[] { return Array.from({ length: this.word() }, () => this.word()); }

  // 0xRRGGBBAA as CSS writes it.
  color(): string { return `#${this.word().toString(16).padStart(8, "0")}`; }

  text(): string {
    const length = this.word();
    const start = this.words.byteOffset + this.at * 4;
    this.at += Math.ceil(length / 4);
    return decoder.decode(new Uint8Array(this.words.buffer, start, length));
  }

  // A copy: the program's memory holds it only now.
  bytes(): Uint8Array<ArrayBuffer> {
    const address = this.word();
    this.at++;  // the upper half of the address
    return this.memory.bytes.slice(address, address + this.word());
  }
}
