/** Has a document priced because of these changes. Answers nothing when that failed and the user has been told. */
type Price<Document, Change> = (document: Document, changes: ReadonlySet<Change>) => Promise<Document | undefined>;

/** Changes that follow one another this closely are priced together. */
const PAUSE = 300;

/** A document being written: one record, which screens change and the server prices. */
export class PricedDocument<Document, Change extends string> {
  /** Counts the changes: a price that is asked for before one of them is none any more. */
  private changes = 0;
  private changedAt = 0;
  private readonly unpriced = new Set<Change>();
  private pricing?: Promise<boolean>;
  /** The last try to price it has failed. The next one is made at the next change, or before it is sent. */
  hasFailed = false;

  constructor(
    /** Replaced as a whole by each reply: don't hold on to it or to its lines, but to a line's `idKey`. */
    public document: Document,
    private readonly price: Price<Document, Change>,
    /** Draws the screen. */
    private readonly update: () => void,
  ) {}

  /** Whether amounts on the screen are older than the document. */
  get isPriced(): boolean {
    return this.unpriced.size === 0;
  }

  /** Whether a change of this kind has yet to be priced. */
  awaits(kind: Change): boolean {
    return this.unpriced.has(kind);
  }

  /** Changes what has no influence on prices, such as an address. */
  edit(change: (document: Document) => void): void {
    change(this.document);
    this.changes += 1;
    this.changedAt = Date.now();
    this.update();
  }

  /** Changes the document, shows that at once and has it priced because of it. */
  change(kind: Change, change: (document: Document) => void = () => {}): void {
    this.unpriced.add(kind);
    this.edit(change);
    void this.settled();
  }

  /** Waits until it is priced as it stands. Answers false when that failed. */
  settled(): Promise<boolean> {
    if (this.isPriced) return Promise.resolve(true);
    this.pricing ??= this.priceAll();
    return this.pricing;
  }

  private async priceAll(): Promise<boolean> {
    try {
      return await this.priceUntilDone();
    } finally {
      this.pricing = undefined;
    }
  }

  private async priceUntilDone(): Promise<boolean> {
    while (!this.isPriced) {
      const rest = this.changedAt + PAUSE - Date.now();
      if (rest > 0) {
        await new Promise((resolve) => setTimeout(resolve, rest));
        continue;
      }
      const { changes } = this;
      this.hasFailed = false;
      const priced = await this.price(this.document, new Set(this.unpriced));
      // The user has gone on meanwhile.
      if (changes !== this.changes) continue;
      if (priced) {
        this.document = priced;
        this.unpriced.clear();
      }
      this.hasFailed = !priced;
      this.update();
      if (!priced) return false;
    }
    return true;
  }
}
