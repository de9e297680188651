import type { Envelope } from '../../records/envelope';

/** What the server says to a question that is asked again and again. Late answers to earlier ones are dropped. */
export class Figures<Value> {
  /** Absent until something has come; null when there is nothing to show. */
  value?: Value | null;
  /** What is shown answers an earlier question. */
  isOutdated = false;
  /** Nothing could be loaded. */
  hasFailed = false;
  private latest = 0;

  constructor(
    private readonly fetch: () => Promise<Envelope<Value | null> | undefined>,
    private readonly changed: () => void,
  ) {}

  /** Something else is asked for: what is shown gives way, whatever comes. */
  ask(): Promise<void> {
    this.isOutdated = true;
    return this.refresh();
  }

  /** Asks for the same again. What is shown stays until its successor has arrived. */
  async refresh(): Promise<void> {
    this.latest += 1;
    const request = this.latest;
    this.hasFailed = false;
    this.changed();
    const reply = await this.fetch();
    if (request !== this.latest) return;
    const earlier = this.isOutdated ? undefined : this.value;
    this.value = reply ? (reply.data ?? earlier ?? null) : earlier;
    this.isOutdated = false;
    this.hasFailed = !reply && !this.value;
    this.changed();
  }
}
