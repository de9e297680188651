import { UnsavedForm } from '../screens/UnsavedForm';
import { texts, toast } from '../ui';

const t = texts('services', 'unsavedDocument');

/** What a user has typed into a document when his login ends. In a stored one it holds until somebody else changes that. */
export class UnsavedDocument<Form> extends UnsavedForm<Form> {
  /** What the last login has left. */
  left?: Form;
  /** The stored document that the form began with, in JSON. */
  private stored?: string;

  /** The form opens: answers with what is left in a new document. A stored one has to be read first. */
  override open(record?: unknown): Form | undefined {
    this.left = super.open(record);
    return this.stored ? undefined : this.left;
  }

  /** The form begins with this stored document: answers with what is left in it. */
  begin(document: unknown): Form | undefined {
    const { left, stored } = this;
    this.stored = JSON.stringify(document);
    if (!left || this.stored === stored) return left;
    this.left = undefined;
    this.close();
    toast(t('单据已有变化，之前未保存的修改没有保留'), 'tips');
    return undefined;
  }
}
