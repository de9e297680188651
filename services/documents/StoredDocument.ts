import { readUnmasked } from '../../app/readUnmasked';
import { currentPage, showAnew } from '../../app/views';
import { busy } from '../ui';
import { amountsText } from './amountsText';
import { tellChanged } from './UnsavedDocument';

/** A document on the server that the user changes. Nobody writes over amounts that a colleague has changed meanwhile. */
export class StoredDocument {
  private readAgain?: () => Promise<object | null | undefined>;
  /** Its amounts as the user knows them: those with which he began, and those that he has sent. */
  private known: string[] = [];

  /** Reads the document with which the user begins, like `readUnmasked`. */
  readonly read: typeof readUnmasked = async <Data>(...[url, params, error]: Parameters<typeof readUnmasked>) => {
    const document = await readUnmasked<Data & object>(url, params, error);
    this.readAgain = () => readUnmasked<object>(url, params);
    if (document) this.known = [amountsText(document)];
    return document;
  };

  /**
   * Whether this can be written now: a new document always. When a colleague has changed the amounts, or nobody answers,
   * the user is told. In the first case the page begins anew, with the document as it is now.
   */
  async mayBecome(written: object): Promise<boolean> {
    if (!this.readAgain) return true;
    const page = currentPage();
    const document = await busy(this.readAgain());
    if (document === undefined) return false;
    if (document && this.known.includes(amountsText(document))) {
      // The answer may get lost: it is no change of a colleague then.
      this.known.push(amountsText(written));
      return true;
    }
    tellChanged();
    if (page && page === currentPage()) showAnew(page);
    return false;
  }
}
