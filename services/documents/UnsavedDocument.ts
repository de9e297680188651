import { UnsavedForm } from '../screens/UnsavedForm';
import { texts, toast } from '../ui';

const t = texts('services', 'unsavedDocument');

/** These change by themselves, or are saved apart from the document. */
const LENT = ['oAgent', 'oSKU', 'oOrderMemos', 'oAttachments', 'attachments'];

/** Tells a stored document from what it was before somebody changed it. */
export const versionOf = (document: unknown): string =>
  JSON.stringify(document, (name, value) => (LENT.includes(name) ? undefined : value));

export const tellChanged = () => toast(t('单据已有变化，之前未保存的修改没有保留'), 'tips');

/** What a user has typed into a document when his login ends. In a stored one it holds until somebody else changes that. */
export class UnsavedDocument<Form> extends UnsavedForm<Form> {
  /** What the last login has left. */
  left?: Form;
  /** The version of the stored document that the form began with. */
  private stored?: string;

  /** The form opens: answers with what is left in a new document. A stored one has to be read first. */
  override open(record?: unknown): Form | undefined {
    this.left = super.open(record);
    return this.stored ? undefined : this.left;
  }

  /** The form begins with this stored document: answers with what is left in it. */
  begin(document: unknown): Form | undefined {
    const { left, stored } = this;
    this.stored = versionOf(document);
    if (!left || this.stored === stored) return left;
    this.left = undefined;
    this.close();
    tellChanged();
    return undefined;
  }
}
