// Documents are made beside the page, which goes on meanwhile: a long one takes seconds.
const PATIENCE = 60_000;  // in which everything has to arrive and to be done

// Empty when that has failed.
export function makePdf(definition: string): Promise<Uint8Array> {
  return new Promise((resolve) => {
    const worker = new Worker(new URL("pdf.js", import.meta.url), { type: "module" });
    const end = (pdf: Uint8Array): void => {
      clearTimeout(limit);
      worker.terminate();
      resolve(pdf);
    };
    const fail = (reason: string): void => {
      console.error("Making a PDF:", reason);
      end(new Uint8Array());
    };
    const limit = setTimeout(() => fail("it takes too long"), PATIENCE);
    worker.onmessage = ({ data }: MessageEvent<Uint8Array | string>) => typeof data === "string" ? fail(data) : end(data);
    worker.onerror = ({ message }) => fail(message ?? "it can't be loaded");
    worker.postMessage(definition);
  });
}
