// Browsers let the timers of a hidden page wait for a second, in which a phone may end it. Messages don't wait.
export function soon(task: () => void): { cancel(): void } {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    port1.close();
    task();
  };
  port2.postMessage(undefined);
  return { cancel: () => port1.close() };
}
