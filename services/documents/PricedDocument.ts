/**
 * Has a document priced because of these changes. Answers nothing when that failed and the user has been told. Once the
 * signal is aborted, nobody waits for the answer any more.
 */
type Price<Document, Change> = (
  document: Document,
  changes: ReadonlySet<Change>,
  signal: AbortSignal,
) => Promise<Document | undefined>;

/** Changes that follow one another this closely are priced together. */
const PAUSE = 300;

/** An answer that is later than this may have got lost: it is asked for once more. */
const LATE = 10_000;

/** A document being written: one record, which screens change and the server prices. */
export class PricedDocument<Document, Change extends string> {
  private changedAt = 0;
  /** What the server has been asked. A price that is asked for before a change is none any more. */
  private question?: AbortController;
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
    this.changedAt = Date.now();
    this.question?.abort();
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
      this.hasFailed = false;
      const question = new AbortController();
      this.question = question;
      const priced = await this.firstAnswer(question.signal);
      // The user has gone on meanwhile.
      if (question.signal.aborted) continue;
      question.abort();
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

  private firstAnswer(signal: AbortSignal): Promise<Document | undefined> {
    return new Promise((resolve, reject) => {
      const ask = () => this.price(this.document, new Set(this.unpriced), signal).then(resolve, reject);
      const again = setTimeout(ask, LATE);
      signal.addEventListener('abort', () => {
        clearTimeout(again);
        resolve(undefined);
      });
      void ask();
    });
  }
}
