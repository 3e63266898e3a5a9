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
  headers: string;
  body: Uint8Array;
  error: string;
}

export interface NetworkEvents {
  onProgress(request: number, share: number): void;
  onAnswer(request: number, answer: Answer): void;
}

const LARGE = 100_000;  // bytes
const LARGEST_FAREWELL = 60_000;  // bytes; browsers take no more with them when a page closes

// A page that closes takes its ordinary requests with it.
let isLeaving = false;
addEventListener("pagehide", () => isLeaving = true);
addEventListener("pageshow", () => isLeaving = false);

function headersOf(request: Request): [string, string][] {
  return request.headers.split("\n").filter(Boolean).map((line) => {
    const colon = line.indexOf(": ");
    return [line.slice(0, colon), line.slice(colon + 2)];
  });
}

// XMLHttpRequest, since fetch() doesn't tell how an upload gets on: a slow one must not count as dead.
export class Network {
  private readonly running = new Map<number, () => void>();

  constructor(private readonly events: NetworkEvents) {}

  send(number: number, request: Request): void {
    const isFarewell = isLeaving && request.body.length < LARGEST_FAREWELL;
    if (isFarewell) return void this.sendLasting(number, request);
    const call = new XMLHttpRequest();
    let timer: ReturnType<typeof setTimeout>;
    const end = (answer: Partial<Answer> & { outcome: Outcome }) => {
      if (!this.running.delete(number)) return;
      clearTimeout(timer);
      call.abort();
      this.events.onAnswer(number, { status: 0, headers: "", body: new Uint8Array(), error: "", ...answer });
    };
    const keepAlive = () => {
      clearTimeout(timer);
      timer = setTimeout(() => end({ outcome: Outcome.TimedOut, error: "no answer in time" }), request.timeout * 1000);
    };
    const refuseLarge = (size: number) => {
      if (size > request.largestAnswer) end({ outcome: Outcome.NoConnection, error: `answer of ${size} bytes` });
    };

    this.running.set(number, () => end({ outcome: Outcome.Cancelled }));
    call.upload.onprogress = keepAlive;
    call.onreadystatechange = () => {
      if (call.readyState === call.HEADERS_RECEIVED) refuseLarge(Number(call.getResponseHeader("Content-Length")));
    };
    call.onprogress = (event) => {
      keepAlive();
      refuseLarge(event.loaded);
      if (event.lengthComputable) this.events.onProgress(number, event.loaded / event.total);
    };
    call.onerror = () => end({ outcome: Outcome.NoConnection, error: "no connection" });
    call.onload = () => end({
      outcome: Outcome.Answered,
      status: call.status,
      headers: call.getAllResponseHeaders(),
      body: new Uint8Array(call.response as ArrayBuffer),
    });

    keepAlive();
    try {
      call.open(request.verb, request.url);
      call.responseType = "arraybuffer";
      for (const [name, value] of headersOf(request)) call.setRequestHeader(name, value);
      // Browsers fetch a blob's bytes when they need them. Others they copy at once, and large ones stop the page.
      call.send(request.body.length > LARGE ? new Blob([request.body]) : request.body);
    } catch (error) {
      // Not from within the call that sends.
      setTimeout(() => end({ outcome: Outcome.NoConnection, error: String(error) }));
    }
  }

  private async sendLasting(number: number, request: Request): Promise<void> {
    const answer: Answer = { outcome: Outcome.NoConnection, status: 0, headers: "", body: new Uint8Array(), error: "" };
    try {
      const response = await fetch(request.url, {
        method: request.verb,
        headers: headersOf(request),
        body: request.body,
        keepalive: true,
        signal: AbortSignal.timeout(request.timeout * 1000),
      });
      answer.body = new Uint8Array(await response.arrayBuffer());
      answer.status = response.status;
      answer.outcome = Outcome.Answered;
    } catch (error) {
      answer.error = String(error);
    }
    this.events.onAnswer(number, answer);
  }

  cancel(number: number): void { this.running.get(number)?.(); }
}
