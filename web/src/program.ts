// The C++ program as the page sees it: its memory, and what it is told about people's hands.

// The views are made anew whenever the memory grows: read them from here each time, never keep one.
export interface Memory {
  readonly bytes: Uint8Array<ArrayBuffer>;
  readonly words: Uint32Array<ArrayBuffer>;
  readonly integers: Int32Array<ArrayBuffer>;
  readonly floats: Float32Array<ArrayBuffer>;
}

// The same values as in engine/input/host_events.h, whose comments hold here too.
export enum PointerKind { Down, Move, Up, Cancel }
export enum PointerTool { Mouse, Touch }
export enum ElementKind { Press, Type, Commit, Focus, Blur, Choose }

// Positions are pixels of the page from its lower left corner. Everything takes effect in the next frame.
export interface Hands {
  pointer(kind: PointerKind, tool: PointerTool, id: number, button: number, x: number, y: number, time: number): void;
  wheel(x: number, y: number, turns: number, pinch: boolean): void;
  key(code: string, down: boolean, typing: boolean): void;
  element(kind: ElementKind, element: number, text: string, value: number): void;
  next(element: number): number;  // where Tab goes from there, unless to the next one on the page: then 0
}

// What the C++ program exports, in the words of the compiler.
interface Exports {
  HEAPU8: Uint8Array<ArrayBuffer>;
  HEAPU32: Uint32Array<ArrayBuffer>;
  HEAP32: Int32Array<ArrayBuffer>;
  HEAPF32: Float32Array<ArrayBuffer>;
  _NewBytes(size: number): number;
  _BytesStart(bytes: number): number;
  _ShowFrame(): number;
  _Pause(paused: boolean): void;
  _Quit(): void;
  _FontsArrived(): void;
  _PointerMoved(kind: number, tool: number, id: number, button: number, x: number, y: number, time: number): void;
  _WheelTurned(x: number, y: number, turns: number, pinch: boolean): void;
  _KeyPressed(code: number, down: boolean, typing: boolean): void;
  _LeaveOne(): boolean;
  _ElementUsed(kind: number, element: number, text: number, value: number): void;
  _NextElement(element: number): number;
  _RequestReceived(request: number, piece: number, size: number): void;
  _RequestAnswered(request: number, outcome: number, status: number, headers: number, error: number): void;
  _VisitAnswered(question: number): void;
  _FilePicked(question: number, name: number, content: number): void;
  _AllFilesPicked(question: number): void;
  _Done(question: number, isDone: boolean): void;
  _PdfMade(question: number, pdf: number): void;
  _PackerDone(question: number, content: number): void;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder();

export class Program implements Memory, Hands {
  // Hears whenever the program is told something that it may have to act on.
  onNews = () => {};

  // The compiler's loader fills this object while the program starts; the program finds `page` in it.
  readonly exports = {} as Exports;

  get bytes() { return this.exports.HEAPU8; }
  get words() { return this.exports.HEAPU32; }
  get integers() { return this.exports.HEAP32; }
  get floats() { return this.exports.HEAPF32; }

  view(address: number, size: number): Uint8Array<ArrayBuffer> { return this.bytes.subarray(address, address + size); }
  copy(address: number, size: number): Uint8Array<ArrayBuffer> { return this.bytes.slice(address, address + size); }
  text(address: number, length: number): string { return decoder.decode(this.view(address, length)); }

  // The program owns what it is handed. Nothing becomes a null address.
  hand(content: Uint8Array | string | undefined): number {
    this.onNews();
    return this.answer(content);
  }

  // The same for what the program asks for and gets at once, which is no news.
  answer(content: Uint8Array | string | undefined): number {
    if (content === undefined) return 0;
    const bytes = typeof content === "string" ? encoder.encode(content) : content;
    const handed = this.exports._NewBytes(bytes.length);
    this.bytes.set(bytes, this.exports._BytesStart(handed));
    return handed;
  }

  pointer(kind: PointerKind, tool: PointerTool, id: number, button: number, x: number, y: number, time: number): void {
    this.onNews();
    this.exports._PointerMoved(kind, tool, id, button, x, y, time);
  }
  wheel(x: number, y: number, turns: number, pinch: boolean): void {
    this.onNews();
    this.exports._WheelTurned(x, y, turns, pinch);
  }
  key(code: string, down: boolean, typing: boolean): void { this.exports._KeyPressed(this.hand(code), down, typing); }
  element(kind: ElementKind, element: number, text: string, value: number): void {
    this.exports._ElementUsed(kind, element, this.hand(text), value);
  }
  next(element: number): number { return this.exports._NextElement(element); }
}
