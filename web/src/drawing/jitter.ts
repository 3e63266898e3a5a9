// Where nothing moves, many pictures are averaged. Each sees the scene from another part of a pixel, and every lamp shines from
// another point of itself, so that edges become smooth and shadows soft.
export interface Jitter { u: number; v: number; w: number }
export const NO_JITTER: Jitter = { u: 0.5, v: 0.5, w: 0.5 };

// As evenly spread as possible after any number of pictures.
export const jitterOf = (picture: number): Jitter =>
  ({ u: halton(2, picture + 1), v: halton(3, picture + 1), w: halton(5, picture + 1) });

function halton(base: number, index: number): number {
  let share = 1, result = 0;
  for (let rest = index; rest > 0; rest = Math.floor(rest / base)) result += (share /= base) * (rest % base);
  return result;
}
