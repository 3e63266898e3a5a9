// Requests to servers, several at a time.

// The same values as engine::HttpAnswer::Outcome.
export enum Outcome { Answered, NoConnection, TimedOut, Cancelled }

export interface Request {
  verb: string;
  url: string;
  headers: string;  // lines of "name: value"
  body: Uint8Array<ArrayBuffer>;  // only until it is sent
  timeout: number;  // seconds in which nothing moves
  largestAnswer: number;
}

export interface Answer {
  outcome: Outcome;
  status: number;
  headers: string;  // such lines again
  error: string;
}

export interface NetworkEvents {
  // A piece of the answer's body, and the size of all; 0: nobody knows.
  onReceived(request: number, piece: Uint8Array, size: number): void;
  onAnswer(request: number, answer: Answer): void;
}

// Bytes of a request that is soon sent. Browsers take no larger ones with them when a page closes, either.
const SHORT = 60_000;

// A page that closes takes its ordinary requests with it.
let isLeaving = false;
addEventListener("pagehide", () => isLeaving = true);
addEventListener("pageshow", () => isLeaving = false);

// Whom a request tells how it gets on.
interface Watch {
  signal: AbortSignal;
  onMoved(): void;
  onReceived(piece: Uint8Array, size: number): void;
}

function headersOf(request: Request): [string, string][] {
  return request.headers.split("\n").filter(Boolean).map((line) => {
    const colon = line.indexOf(": ");
    return [line.slice(0, colon), line.slice(colon + 2)];
  });
}

async function ask(request: Request, { signal, onMoved, onReceived }: Watch): Promise<Partial<Answer>> {
  const { status, headers, body } = await fetch(request.url, {
    method: request.verb,
    headers: headersOf(request),
    body: request.body.length ? request.body : undefined,
    keepalive: isLeaving,
    signal,
  });
  onMoved();
  const size = headers.has("Content-Encoding") ? 0 : Number(headers.get("Content-Length"));
  const reader = body?.getReader();
  for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) onReceived(piece.value, size);
  return { status, headers: [...headers].map((header) => header.join(": ") + "\r\n").join("") };
}

// fetch() doesn't tell how an upload gets on, and a slow one must not count as dead.
function upload(request: Request, { signal, onMoved, onReceived }: Watch): Promise<Partial<Answer>> {
  return new Promise((resolve, reject) => {
    const call = new XMLHttpRequest();
    signal.onabort = () => call.abort();
    call.upload.onprogress = call.onprogress = onMoved;
    call.onerror = () => reject("no connection");
    call.onload = () => {
      onReceived(new Uint8Array(call.response as ArrayBuffer), 0);
      resolve({ status: call.status, headers: call.getAllResponseHeaders() });
    };
    call.open(request.verb, request.url);
    call.responseType = "arraybuffer";
    for (const [name, value] of headersOf(request)) call.setRequestHeader(name, value);
    call.send(new Blob([request.body]));  // whose bytes are fetched when they are needed: others are copied at once
  });
}

type Ending = Partial<Answer> & { outcome: Outcome };

export class Network {
  private readonly running = new Map<number, (ending: Ending) => void>();

  constructor(private readonly events: NetworkEvents) {}

  send(number: number, request: Request): void {
    const abortion = new AbortController();
    let timer: ReturnType<typeof setTimeout>, received = 0;
    const end = (ending: Ending) => {
      if (!this.running.delete(number)) return;
      clearTimeout(timer);
      abortion.abort();
      this.events.onAnswer(number, { status: 0, headers: "", error: "", ...ending });
    };
    const onMoved = () => {
      clearTimeout(timer);
      timer = setTimeout(() => end({ outcome: Outcome.TimedOut, error: "no answer in time" }), request.timeout * 1000);
    };
    const onReceived = (piece: Uint8Array, size: number) => {
      if (!this.running.has(number)) return;
      onMoved();
      received += piece.length;
      if (Math.max(received, size) > request.largestAnswer) {
        return end({ outcome: Outcome.NoConnection, error: `answer of ${Math.max(received, size)} bytes` });
      }
      this.events.onReceived(number, piece, size);
    };

    this.running.set(number, end);
    onMoved();
    (request.body.length < SHORT ? ask : upload)(request, { signal: abortion.signal, onMoved, onReceived }).then(
      (answer) => end({ outcome: Outcome.Answered, ...answer }),
      (error) => end({ outcome: Outcome.NoConnection, error: String(error) }));
  }

  cancel(number: number): void { this.running.get(number)?.({ outcome: Outcome.Cancelled }); }
}
