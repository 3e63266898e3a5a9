// Who else goes on, where browsers have no locks because the connection isn't secure: the pages ask each other.
const ANSWER_TIME = 300;  // milliseconds

export class RollCall {
  private readonly channel = new BroadcastChannel("zelmora");

  constructor(name: string) {
    this.channel.addEventListener("message", ({ data }) => { if (!data) this.channel.postMessage(name); });
  }

  async findOthers(): Promise<string[]> {
    const others = new Set<string>();
    const note = ({ data }: MessageEvent<string>) => { if (data) others.add(data); };
    this.channel.addEventListener("message", note);
    this.channel.postMessage("");
    await new Promise((resolve) => setTimeout(resolve, ANSWER_TIME));
    this.channel.removeEventListener("message", note);
    return [...others];
  }
}
