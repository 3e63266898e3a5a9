// Makes documents with pdfmake, which is loaded when the first one is wanted.
import type { Content, DynamicContent, TDocumentDefinitions } from "pdfmake/interfaces";

// A definition in JSON cannot hold functions, so {page} and {pages} stand for the numbers in headers and footers.
function numbered(content: unknown): DynamicContent | undefined {
  if (!content) return undefined;
  const text = JSON.stringify(content);
  return (page, pages) =>
    JSON.parse(text.replaceAll("{page}", String(page)).replaceAll("{pages}", String(pages))) as Content;
}

// Empty when that has failed.
export async function makePdf(definition: string): Promise<Uint8Array> {
  try {
    const [{ default: pdfMake }, { default: fonts }] =
      await Promise.all([import("pdfmake/build/pdfmake"), import("pdfmake/build/vfs_fonts")]);
    pdfMake.addVirtualFileSystem(fonts);
    const document = JSON.parse(definition) as TDocumentDefinitions;
    document.header = numbered(document.header);
    document.footer = numbered(document.footer);
    return new Uint8Array(await pdfMake.createPdf(document).getBuffer());
  } catch (error) {
    console.error("Making a PDF:", error);
    return new Uint8Array();
  }
}
