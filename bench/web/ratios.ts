// A line of the table of bench/run; the result may be as large as the goal, if there is one. Only such lines go to the
// standard output.
export function printRatio(what: string, result: number, goal?: number): void {
  console.log(`${what}\t${Number(result.toPrecision(3))}\t${goal ?? ""}`);
}

export const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1];
