/** How long the tapping must pause before a quantity is sent. */
const PAUSE = 400;

interface Change<Entry> {
  entry: Entry;
  /** Its field has been left: this is what the user meant. */
  left: boolean;
}

/**
 * Entries of the cart whose quantity has changed and that the server doesn't know yet. Taps in a row are sent
 * as one, a quantity never overtakes an earlier one, and what is still being typed waits. What got no answer is sent
 * again with the next ones.
 */
export class UnsavedQuantities<Entry extends { key: string }> {
  private readonly changes = new Map<string, Change<Entry>>();
  private timer?: ReturnType<typeof setTimeout>;
  private sent: Promise<boolean> = Promise.resolve(true);

  constructor(
    /** Answers whether the server has taken it; nothing when the server has not answered. */
    private readonly save: (entry: Entry) => Promise<boolean | undefined>,
    /** Loads the cart again. The server may have refused one of several quantities. */
    private readonly saved: (hasRefused: boolean) => Promise<unknown>,
  ) {}

  get entries(): Entry[] {
    return [...this.changes.values()].map(({ entry }) => entry);
  }

  change(entry: Entry): void {
    this.changes.set(entry.key, { entry, left: false });
  }

  leave(key: string): void {
    const change = this.changes.get(key);
    if (!change) return;
    change.left = true;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush(), PAUSE);
  }

  forget(key: string): void {
    this.changes.delete(key);
  }

  /** Sends at once what has been left, and waits for the new cart. Answers whether the server has taken all of it. */
  flush(): Promise<boolean> {
    clearTimeout(this.timer);
    this.sent = this.sent.then(() => this.send());
    return this.sent;
  }

  private async send(): Promise<boolean> {
    const left = [...this.changes.values()].filter((change) => change.left);
    const answers = await Promise.all(left.map(({ entry }) => this.save(entry)));
    for (const [index, change] of left.entries()) {
      const { key } = change.entry;
      if (answers[index] !== undefined && this.changes.get(key) === change) this.changes.delete(key);
    }
    if (answers.includes(true)) await this.saved(answers.includes(false));
    return answers.every(Boolean);
  }
}
