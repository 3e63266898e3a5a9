// What a browser lets a page do with the device.

export interface Culture { language: string; decimalPoint: string; groupMark: string; datePattern: string }

// Making formatters takes a while, and every number that is shown asks.
let known: Culture | undefined;
let shown = "";
addEventListener("languagechange", () => { known = undefined; });

// Numbers and dates are written as the language on the screen wants it, in the visitor's own kind of it.
export function culture(): Culture { return known ??= cultureOf(locale()); }
function locale(): string {
  const spoken = navigator.languages.map((name) => name.replace("_", "-")).filter(isLanguage);
  return (spoken.find((language) => language.startsWith(shown)) ?? shown) || "es";
}
// Some browsers name what no language is called, such as "C".
function isLanguage(name: string): boolean {
  try {
    return Intl.getCanonicalLocales(name).length > 0;
  } catch {
    return false;
  }
}

// Such as "jueves, 24 de diciembre de 2026 - 12:30".
export function writeMoment(moment: Date): string {
  const day = moment.toLocaleDateString(locale(), { weekday: "long", day: "2-digit", month: "long", year: "numeric" });
  return `${day} - ${moment.toLocaleTimeString(locale(), { hour: "2-digit", minute: "2-digit" })}`;
}

// Of what is on the screen. Screen readers pronounce by it, and the site's pages go on in it.
export function setLanguage(code: string): void {
  shown = code;
  known = undefined;
  document.documentElement.lang = code;
  document.cookie = `language=${code}; path=/; samesite=lax`;
}

function cultureOf(locale: string): Culture {
  const ascii = (mark = "") => mark.charCodeAt(0) < 128 ? mark : /\s/.test(mark) ? " " : "'";
  const number = new Intl.NumberFormat(locale, { useGrouping: true }).formatToParts(1234567.5);
  const part = (type: string) => ascii(number.find((piece) => piece.type === type)?.value);
  const letters: Record<string, string> = { day: "dd", month: "MM", year: "yyyy" };
  const date = new Intl.DateTimeFormat(locale, { day: "2-digit", month: "2-digit", year: "numeric" });
  return {
    language: locale.slice(0, 2).toLowerCase(),
    decimalPoint: part("decimal"),
    groupMark: part("group"),
    datePattern: date.formatToParts().map(({ type, value }) => letters[type] ?? value).join(""),
  };
}

export function physicalMemory(): number {
  return ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) * 1024;
}

// Where fingers are the main pointer.
export function isHandheld(): boolean { return matchMedia("(pointer: coarse)").matches; }
export function prefersLessMotion(): boolean { return matchMedia("(prefers-reduced-motion: reduce)").matches; }

export interface PickedFile { name: string; content: Uint8Array }

// Longer than any screen that shows one of them needs.
const LONGEST_SIDE = 2560;

// A photo as it was taken: upright, whatever way the camera was held, and no larger than needed.
async function asPicture(photo: File): Promise<Blob> {
  try {
    const picture = await createImageBitmap(photo);
    const share = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height));
    const canvas = new OffscreenCanvas(Math.round(picture.width * share), Math.round(picture.height * share));
    const paper = canvas.getContext("2d")!;
    paper.imageSmoothingQuality = "high";
    paper.drawImage(picture, 0, 0, canvas.width, canvas.height);
    picture.close();
    return await canvas.convertToBlob({ type: photo.type, quality: 0.92 });
  } catch {
    return photo;  // whoever asked for it will find out what is wrong
  }
}

// Macs keep accents apart from their letters in the names of files: nobody sees that these are others than those that
// people type. So do records that programs have made of such names, where any letter may be written as "\u0301".
async function withWholeLetters(record: File): Promise<Blob> {
  try {
    const text = new TextDecoder("utf-8", { fatal: true }).decode(await record.arrayBuffer());
    const whole = (quoted: string) => JSON.stringify(JSON.parse(quoted).normalize());
    return new Blob([text.replace(/"[^"\\]*(?:\\.[^"\\]*)*"?/g, whole)]);
  } catch {
    return record;  // the program will find out what is wrong
  }
}

async function contentOf(file: File, kinds: string): Promise<Blob> {
  if (kinds.startsWith("image/")) return asPicture(file);
  return /\.json$/i.test(file.name) ? withWholeLetters(file) : file;
}

// None when the user changes their mind.
export function pickFiles(kinds: string, several: boolean): Promise<PickedFile[]> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = kinds;
  input.multiple = several;
  return new Promise((resolve) => {
    input.oncancel = () => resolve([]);
    input.onchange = async () => {
      const read = async (file: File) => {
        const content = await contentOf(file, kinds);
        return { name: file.name.normalize(), content: new Uint8Array(await content.arrayBuffer()) };
      };
      try {
        resolve(await Promise.all([...input.files!].map(read)));
      } catch (error) {
        console.error("Reading chosen files:", error);
        resolve([]);
      }
    };
    input.click();
  });
}

export function saveFile(name: string, content: BlobPart): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(new Blob([content]));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);  // the download reads it after the click
}

export interface Shared { subject: string; text: string; address: string; file?: File }

// Where a browser cannot share, a file is saved instead, or else text and address are copied.
export async function share({ subject, text, address, file }: Shared): Promise<boolean> {
  const content: ShareData = { title: subject, text, ...(address && { url: address }), ...(file && { files: [file] }) };
  if (!navigator.canShare?.(content)) {
    if (!file) return copyText([text, address].filter(Boolean).join("\n"));
    saveFile(file.name, file);
    return true;
  }
  try {
    await navigator.share(content);
    return true;
  } catch {
    return false;  // the user has changed their mind
  }
}

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    // Without a secure connection there is only the old way.
    const field = document.createElement("textarea");
    field.value = text;
    document.body.append(field);
    field.select();
    const copied = document.execCommand("copy");
    field.remove();
    return copied;
  }
}

const keepOpen = (event: BeforeUnloadEvent) => event.preventDefault();

// The browser's own question, which people only see once they have used the page.
export function askBeforeLeaving(asks: boolean): void {
  if (asks) addEventListener("beforeunload", keepOpen);
  else removeEventListener("beforeunload", keepOpen);
}

export function openAddress(address: string): void {
  if (/^(https?:\/)?\/[^/]/i.test(address)) window.open(address, "_blank", "noopener");
}
