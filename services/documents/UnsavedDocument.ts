import { currentPage } from '../../app/views';
import { endWriting, UnsavedForm } from '../screens/UnsavedForm';
import { texts, toast } from '../ui';

const t = texts('services', 'unsavedDocument');

/** These change by themselves, or are saved apart from the document. */
const LENT = ['oAgent', 'oSKU', 'oOrderMemos'];

const FILES = ['oAttachments', 'attachments'];

/** Tells a stored document from what it was before somebody changed it. Each of its files has a line of its own. */
export function versionOf(document: unknown): string {
  const files: unknown[] = [];
  const text = JSON.stringify(document, (name, value) => {
    if (FILES.includes(name)) files.push(...(value ?? []));
    return [...LENT, ...FILES].includes(name) ? undefined : value;
  });
  return [text, ...files.map((file) => JSON.stringify(file))].join('\n');
}

/** Whether nothing has changed or come since. Files are deleted at once, apart from the document. */
export function isSameVersion(now: string, before = ''): boolean {
  const known = before.split('\n');
  return now.split('\n').every((line) => known.includes(line));
}

export const tellChanged = () => toast(t('单据已有变化，之前未保存的修改没有保留'), 'tips');

/** What a user has typed into a document when his login ends. In a stored one it holds until somebody else changes that. */
export class UnsavedDocument<Form> extends UnsavedForm<Form> {
  /** What the last login has left. */
  left?: Form;
  /** The version of the stored document that the form began with. */
  private stored?: string;
  private url?: string;

  /** The form opens: answers with what is left in a new document. A stored one has to be read first. */
  override open(record?: unknown): Form | undefined {
    this.url = currentPage()?.url;
    this.left = super.open(record);
    return this.stored ? undefined : this.left;
  }

  /** The form begins with this stored document: answers with what is left in it. */
  begin(document: unknown): Form | undefined {
    const { left, stored } = this;
    this.stored = versionOf(document);
    if (isSameVersion(this.stored, stored)) return left;
    this.left = undefined;
    this.close();
    if (left) tellChanged();
    return undefined;
  }

  override close(): void {
    if (!this.isWanted) endWriting(this.url);
    super.close();
  }
}
