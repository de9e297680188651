import { withChanges } from '../../records/withChanges';
import { UnsavedForm } from './UnsavedForm';

/**
 * What a user has changed in a record that others may change, too: it is laid over the record as it is now, whenever that
 * is read. For a new one it is all that he has entered.
 */
export class UnsavedChanges<Fields extends object> extends UnsavedForm<Partial<Fields>> {
  /** Another object after each change. */
  changes: Partial<Fields> = {};

  /** `parts`: they have fields of their own, which are changed one by one. */
  constructor(private readonly parts: readonly (keyof Fields)[] = []) {
    super();
  }

  get isEmpty(): boolean {
    return Object.keys(this.changes).length === 0;
  }

  override open(record?: unknown): Partial<Fields> | undefined {
    const left = super.open(record);
    this.changes = left ?? {};
    return left;
  }

  override typed(changes: Partial<Fields>): void {
    this.changes = withChanges<Partial<Fields>>(this.changes, changes, this.parts);
    super.typed(this.changes);
  }

  /** What is read, with the changes of this moment in it. */
  async over(reading: Promise<Fields | null | undefined>): Promise<Fields | null | undefined> {
    const { changes, parts } = this;
    const record = await reading;
    return record && withChanges(record, changes, parts);
  }
}
