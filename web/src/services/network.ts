// Requests to servers, several at a time.

// The same values as engine::HttpAnswer::Outcome.
export enum Outcome { Answered, NoConnection, TimedOut, Cancelled }

export interface Request {
  verb: string;
  url: string;
  headers: string;  // lines of "name: value"
  body: Uint8Array<ArrayBuffer>;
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

// XMLHttpRequest, since fetch() doesn't tell how an upload gets on: a slow one must not count as dead.
export class Network {
  private readonly running = new Map<number, () => void>();

  constructor(private readonly events: NetworkEvents) {}

  send(number: number, request: Request): void {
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
      for (const line of request.headers.split("\n").filter(Boolean)) {
        const colon = line.indexOf(": ");
        call.setRequestHeader(line.slice(0, colon), line.slice(colon + 2));
      }
      call.send(request.body.length ? request.body : null);
    } catch (error) {
      // Not from within the call that sends.
      setTimeout(() => end({ outcome: Outcome.NoConnection, error: String(error) }));
    }
  }

  cancel(number: number): void { this.running.get(number)?.(); }
}
