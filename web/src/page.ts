// Everything the C++ program asks of the page. web/host/*.cpp has the other side, one short call for each method.
import type { Drawing } from "./drawing/drawing.ts";
import { Interface } from "./interface/interface.ts";
import { addLetters } from "./interface/letters.ts";
import { Program } from "./program.ts";
import { gunzip, gzip, pack, unpack } from "./services/compression.ts";
import * as device from "./services/device.ts";
import { Network } from "./services/network.ts";
import { makePdf } from "./services/pdf.ts";
import { keepRoom, screenShape } from "./services/screen.ts";
import type { Storage } from "./services/storage.ts";

export class Page {
  private readonly interface: Interface;
  private readonly network: Network;

  constructor(private readonly program: Program, private readonly storage: Storage, private readonly drawing: Drawing,
    root: HTMLElement) {
    this.interface = new Interface(root, program, program);
    this.network = new Network({
      onReceived: (request, piece, size) => program.exports._RequestReceived(request, program.hand(piece), size),
      onAnswer: (request, { outcome, status, headers, error }) =>
        program.exports._RequestAnswered(request, outcome, status, program.hand(headers), program.hand(error)),
    });
  }

  // --- Display ---
  shape(target: number): void { this.program.floats.set(screenShape(), target / 4); }
  keepRoom(width: number, height: number): void { keepRoom(width, height); }
  draw(words: number, count: number): void {
    this.program.onNews();
    this.drawing.draw(this.program.words.subarray(words / 4, words / 4 + count));
  }
  isPictureDue(): boolean { return this.drawing.isDue; }
  showInterface(words: number, count: number): void {
    this.program.onNews();
    this.interface.show(this.program.words.subarray(words / 4, words / 4 + count));
  }
  capture(words: number, count: number, width: number, height: number, pixels: number): void {
    const camera = this.program.words.subarray(words / 4, words / 4 + count);
    this.program.bytes.set(this.drawing.capture(camera, width, height), pixels);
  }
  blockFormats(): number { return this.drawing.blockFormats; }
  measureText(text: number, length: number, size: number, lineHeight: number, weight: number, width: number,
    target: number): void {
    const room = this.interface.measureText(this.program.text(text, length), { size, lineHeight, weight }, width);
    this.program.floats.set(room, target / 4);
  }
  addLetters(file: string, weight: number): void { addLetters(file, weight); }

  // --- Network ---
  send(request: number, verb: string, url: string, headers: string, body: number, size: number, timeout: number,
    largestAnswer: number): void {
    this.network.send(request, { verb, url, headers, body: this.program.view(body, size), timeout, largestAnswer });
  }
  cancel(request: number): void { this.network.cancel(request); }

  // --- Storage ---
  readFile(folder: number, name: string): number { return this.program.answer(this.storage.readFile(folder, name)); }
  writeFile(folder: number, name: string, content: number, size: number): boolean {
    return this.storage.writeFile(folder, name, this.program.copy(content, size));
  }
  deleteFile(folder: number, name: string): boolean { return this.storage.deleteFile(folder, name); }
  listFiles(folder: number, below: string): number {
    return this.program.answer(this.storage.listFiles(folder, below).map((name) => name + "\n").join(""));
  }
  getText(secret: number, key: string): number {
    return this.program.answer((secret ? this.storage.secrets : this.storage.preferences).get(key));
  }
  setText(secret: number, key: string, value: number, length: number): boolean {
    const text = value ? this.program.text(value, length) : undefined;
    return secret ? this.storage.setSecret(key, text) : this.storage.setPreference(key, text);
  }

  // --- This visit and others ---
  programDate(): number {
    const built = document.querySelector<HTMLElement>("[data-program]")?.dataset.built;
    return this.program.answer(built ? device.writeMoment(new Date(built)) : "");
  }
  isRemembered(folder: string): boolean { return this.storage.remembers(folder); }
  async remember(question: number): Promise<void> {
    await this.storage.remember();
    this.program.exports._VisitAnswered(question);
  }
  askBeforeLeaving(asks: boolean): void { device.askBeforeLeaving(asks); }
  visit(): number { return this.program.answer(this.storage.visit); }
  takeName(name: string): void { this.storage.takeName(name); }
  async refresh(patience: number, question: number): Promise<void> {
    await this.storage.refresh(1000 * patience);
    this.program.exports._VisitAnswered(question);
  }
  knowsOthers(): boolean { return this.storage.knowsOthers; }
  isGoingOn(visit: string): boolean { return this.storage.isGoingOn(visit); }

  // --- Device ---
  culture(): number {
    const { language, decimalPoint, groupMark, datePattern } = device.culture();
    return this.program.answer(language + decimalPoint + groupMark + datePattern);
  }
  physicalMemory(): number { return device.physicalMemory(); }
  isHandheld(): boolean { return device.isHandheld(); }
  showPointer(isShown: boolean): void { this.drawing.canvas.style.cursor = isShown ? "" : "none"; }
  setLanguage(code: string): void { device.setLanguage(code); }
  say(text: string): void { this.interface.say(text); }
  prefersLessMotion(): boolean { return device.prefersLessMotion(); }
  async pickFiles(kinds: string, several: boolean, question: number): Promise<void> {
    for (const { name, content } of await device.pickFiles(kinds, several)) {
      this.program.exports._FilePicked(question, this.program.hand(name), this.program.hand(content));
    }
    this.program.exports._AllFilesPicked(question);
  }
  saveFile(name: string, content: number, size: number): void {
    device.saveFile(name, this.program.copy(content, size));
  }
  async share(subject: string, text: string, address: string, fileName: string, content: number, size: number,
    question: number): Promise<void> {
    const type = fileName.endsWith(".png") ? "image/png" : "image/jpeg";  // phones share no file without one
    const file = fileName ? new File([this.program.copy(content, size)], fileName, { type }) : undefined;
    this.program.exports._Done(question, await device.share({ subject, text, address, file }));
  }
  async copyText(text: string, question: number): Promise<void> {
    this.program.exports._Done(question, await device.copyText(text));
  }
  openAddress(address: string): void { device.openAddress(address); }
  vibrate(milliseconds: number): void { navigator.vibrate?.(milliseconds); }
  gzip(plain: number, size: number): number { return this.program.answer(gzip(this.program.view(plain, size))); }
  gunzip(packed: number, size: number, limit: number): number {
    return this.program.answer(gunzip(this.program.view(packed, size), limit));
  }
  async pack(plain: number, size: number, question: number): Promise<void> {
    this.program.exports._PackerDone(question, this.program.hand(await pack(this.program.copy(plain, size))));
  }
  async unpack(packed: number, size: number, limit: number, question: number): Promise<void> {
    this.program.exports._PackerDone(question, this.program.hand(await unpack(this.program.copy(packed, size), limit)));
  }
  async makePdf(definition: string, question: number): Promise<void> {
    this.program.exports._PdfMade(question, this.program.hand(await makePdf(definition)));
  }
}
