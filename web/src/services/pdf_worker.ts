// Makes one document with pdfmake, in a worker of its own.
import pdfMake from "pdfmake/build/pdfmake";
import fonts from "pdfmake/build/vfs_fonts";
import type { Content, DynamicContent, TDocumentDefinitions } from "pdfmake/interfaces";

// A definition in JSON cannot hold functions, so {page} and {pages} stand for the numbers in headers and footers.
function numbered(content: unknown): DynamicContent | undefined {
  if (!content) return undefined;
  const text = JSON.stringify(content);
  return (page, pages) =>
    JSON.parse(text.replaceAll("{page}", String(page)).replaceAll("{pages}", String(pages))) as Content;
}

// Answers the file, or why there is none.
onmessage = async ({ data }: MessageEvent<string>) => {
  try {
    pdfMake.addVirtualFileSystem(fonts);
    const document = JSON.parse(data) as TDocumentDefinitions;
    document.header = numbered(document.header);
    document.footer = numbered(document.footer);
    postMessage(new Uint8Array(await pdfMake.createPdf(document).getBuffer()));
  } catch (error) {
    postMessage(String(error));
  }
};
