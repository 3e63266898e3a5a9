// Stands between the browser and the cloud and does to single files what bad networks do, or what a test adds.
import { createServer, request, type RequestListener, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import type { TestContext } from "node:test";

// Answered with that status; broken off in the middle; with other bytes from there on; begun and never finished.
export type Trouble = number | "cut" | "garbled" | "stalled";

export class Proxy {
  readonly troubles = new Map<RegExp, Trouble>();  // by the file's address
  readonly answers = new Map<string, RequestListener>();  // the test's own, by address
  script = "";  // the address of one that every page runs, too
  address = "";
  private readonly server: Server;

  private constructor(cloud: string) {
    this.server = createServer((asked, answer) => {
      const own = this.answers.get(asked.url!);
      if (own) return own(asked, answer);
      const trouble = [...this.troubles].find(([file]) => file.test(asked.url!))?.[1];
      if (typeof trouble === "number") return answer.writeHead(trouble).end();
      const headers = this.script ? { ...asked.headers, "accept-encoding": "identity" } : asked.headers;
      const passed = request(cloud + asked.url, { family: 4, method: asked.method, headers }, (real) => {
        const addition = this.script && real.headers["content-type"]?.startsWith("text/html")
          ? `<script src="${this.script}"></script>` : "";
        if (addition) delete real.headers["content-length"];
        answer.writeHead(real.statusCode!, real.headers);
        const pieces: Buffer[] = [];
        real.on("data", (piece) => trouble ? pieces.push(piece) : answer.write(piece));
        real.on("end", () => {
          if (!trouble) return answer.end(addition);
          const whole = Buffer.concat(pieces), middle = whole.length >> 1;
          if (trouble === "garbled") return answer.end(whole.fill(0x5a, middle));
          answer.write(whole.subarray(0, middle));
          // Not at once: a browser may drop what it hasn't read yet, and a busy one reads late.
          if (trouble === "cut") setTimeout(() => answer.destroy(), 2000);
        });
      });
      passed.on("error", () => answer.destroy());
      asked.pipe(passed);
    });
  }

  // For as long as the test lasts.
  static async before(cloud: string, test: TestContext): Promise<Proxy> {
    const proxy = new Proxy(cloud);
    await new Promise<void>((resolve) => proxy.server.listen(0, "127.0.0.1", resolve));
    proxy.address = `http://127.0.0.1:${(proxy.server.address() as AddressInfo).port}`;
    test.after(() => {
      proxy.server.close();
      proxy.server.closeAllConnections();
    });
    return proxy;
  }
}
