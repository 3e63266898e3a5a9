// What texts are written in: the letters that an edition has brought, where it has any.
const OWN = "Edition";

export const LETTERS = `${OWN}, "Hanken Grotesk", system-ui, sans-serif`;

// A font file in Base64, for texts of a weight; 0: of every weight.
export function addLetters(file: string, weight: number): void {
  const face = new FontFace(OWN, `url(data:;base64,${file})`, { weight: weight ? String(weight) : "1 1000" });
  document.fonts.add(face);
  face.load().catch((error) => console.warn("The edition's letters:", error));
}
