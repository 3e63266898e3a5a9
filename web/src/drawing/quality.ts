// How much is drawn, by what draws it.
import type { ShadowLimits } from "./lights.ts";

export type Quality = "high" | "low" | "plain";

export interface Tier {
  shadows: ShadowLimits;
  occlusion: boolean;
  floorShade: number;   // pixels a side, of what furniture takes from its floor where there is none
  reflections: number;  // pixels a side
  accumulates: number;  // pictures, where nothing moves
  softens: boolean;     // its shadows, which takes longer, and not only the edges of things
}
export const TIERS: Record<Quality, Tier> = {
  high: {
    shadows: { sunMap: 4096, lampMap: 2048, most: 6, windows: true },
    occlusion: true, floorShade: 1024, reflections: 256, accumulates: 20, softens: true,
  },
  low: {
    shadows: { sunMap: 2048, lampMap: 1024, most: 4, windows: false },
    occlusion: false, floorShade: 1024, reflections: 256, accumulates: 8, softens: true,
  },
  // Where the processor draws: a machine without a GPU, or a test.
  plain: {
    shadows: { sunMap: 1024, lampMap: 1024, most: 3, windows: false },
    occlusion: false, floorShade: 512, reflections: 128, accumulates: 4, softens: false,
  },
};

export const qualityNamed = (name: string | null) => name && Object.hasOwn(TIERS, name) ? name as Quality : undefined;

export const usualQuality = (): Quality => isDrawnByProcessor() ? "plain" : matchMedia("(pointer: coarse)").matches ? "low" : "high";

function isDrawnByProcessor(): boolean {
  const gl = document.createElement("canvas").getContext("webgl2");
  const info = gl?.getExtension("WEBGL_debug_renderer_info");
  const name = info ? String(gl!.getParameter(info.UNMASKED_RENDERER_WEBGL)) : "";
  gl?.getExtension("WEBGL_lose_context")?.loseContext();
  return /swiftshader|llvmpipe|software/i.test(name);
}

const SLOWEST_PICTURE = 45;  // milliseconds that pictures may take before the quality is lowered
const LONGEST_PICTURE = 180;  // what takes longer did something else as well, or nobody was looking

// How long the browser waits for pictures. How often they change tells nothing about that.
export class Pace {
  private mean = 0;  // milliseconds that pictures took lately

  constructor(private readonly onSlow: () => void) {}

  // After a picture.
  watch(): void {
    const begin = performance.now();
    requestAnimationFrame(() => {
      const time = performance.now() - begin;
      if (time > LONGEST_PICTURE) return;
      this.mean += (time - this.mean) / 20;
      if (this.mean >= SLOWEST_PICTURE) this.onSlow();
    });
  }
}
