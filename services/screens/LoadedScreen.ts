import { type Page, Screen } from '../../app/Screen';
import { loadFailed, skeletonRows } from '../ui';

/** A screen that reads something from the server and shows it. */
export abstract class LoadedScreen<Data> extends Screen {
  /** Absent until it is there. */
  protected data?: Data;
  private hasFailed = false;

  /** Answers with nothing when it did not come: the user has been told. */
  protected abstract read(): Promise<Data | null | undefined>;

  /** What is `known` already needn't be read. */
  pageInit(_page: Page, known?: Data): void {
    this.data = known;
    if (known === undefined) void this.load();
  }

  /** Reads it, or reads it again: until then, and when that fails, what was there before stays. */
  protected async load(): Promise<void> {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const data = await this.read();
    if (page !== this.page) return;
    this.data = data ?? this.data;
    this.hasFailed = this.data === undefined;
    this.update();
  }

  /** What was read, or what stands in its place. */
  protected content(view: (data: Data) => unknown): unknown {
    if (this.data !== undefined) return view(this.data);
    return this.hasFailed ? loadFailed(() => void this.load()) : skeletonRows();
  }
}
