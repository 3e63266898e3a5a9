// In a window that scrolls the arrows lead from a button to the nearest one that way, where Tab goes through them all.
const WAYS: Record<string, readonly [number, number]> = {
  ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1],
};
const CLOSEST = 8, ASIDE = 3;  // pixels from middle to middle; how much worse than straight on

function middleOf(node: Element): [number, number] {
  const { left, right, top, bottom } = node.getBoundingClientRect();
  return [(left + right) / 2, (top + bottom) / 2];
}

// Whether the key was meant for this.
export function followArrow({ key, target }: KeyboardEvent): boolean {
  const way = WAYS[key], list = target instanceof HTMLButtonElement && target.closest(".window");
  if (!way || !list) return false;
  const [x, y] = middleOf(target);
  let nearest: HTMLButtonElement | undefined, least = Infinity;
  for (const button of list.querySelectorAll<HTMLButtonElement>("button.control:enabled")) {
    const [toX, toY] = middleOf(button);
    const ahead = (toX - x) * way[0] + (toY - y) * way[1];
    const distance = ahead + ASIDE * Math.abs((toX - x) * way[1] + (toY - y) * way[0]);
    if (ahead < CLOSEST || distance >= least) continue;
    nearest = button;
    least = distance;
  }
  nearest?.focus({ preventScroll: true });
  return true;
}
