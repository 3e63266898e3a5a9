// Shows the interface as HTML elements and tells the program what people do.
import type { Hands, Memory } from "../program.ts";

export interface TextStyle { size: number; lineHeight: number; weight: number }

export class Interface {
  constructor(readonly root: HTMLElement, readonly memory: Memory, readonly hands: Hands) {}
  show(_commands: Uint32Array): void {}
  // Width and height.
  measureText(_text: string, _style: TextStyle, _width: number): [number, number] { return [0, 0]; }
}
