// A line of the table of bench/run; the ratio may be as large as the budget. Only such lines go to the standard output.
export function printRatio(what: string, ratio: number, budget: number): void {
  console.log(`${what}\t${ratio.toPrecision(3)}\t${budget}`);
}

export const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1];
