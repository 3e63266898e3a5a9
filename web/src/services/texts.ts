// The few texts that a page must show before, or instead of, the program. All others are the program's own.
import languages from "./texts.json";

const speak = (code: string) => languages.find(({ LANG_00 }) => code.startsWith(LANG_00));
const isNamed = /^[a-z]{2}/i.test(navigator.language);  // "C" is no language
const known = speak(navigator.language) ?? speak(isNamed ? "en" : "es")!;

export const texts = {
  language: known.LANG_00,
  loading: known.PAGE_00,
  trying: known.PAGE_01,
  noGraphics: known.PAGE_02,
  noProgram: known.PAGE_03,
  noConnection: known.PAGE_04,
  noPicture: known.PAGE_05,
  stopped: known.PAGE_06,
  reload: known.PAGE_07,
};
