import { readUnmasked } from '../../app/readUnmasked';
import { session } from '../../app/session';
import { currentPage, showAnew } from '../../app/views';
import { busy } from '../ui';
import { amountsText, termsText } from './amountsText';
import { tellChanged } from './UnsavedDocument';

const termsOf = (document: object): string => termsText(document, session.context?.isShowOrgs);

/** A document on the server that the user changes. Nobody writes over amounts or terms that a colleague has changed since. */
export class StoredDocument {
  private readAgain?: () => Promise<object | null | undefined>;
  /** Its amounts as the user knows them: those with which he began, and those that he has sent. */
  private known: string[] = [];
  /** The terms with which he began, until he has sent it: from then on others may be his own. */
  private terms?: string;

  /** Reads the document with which the user begins, like `readUnmasked`. */
  readonly read: typeof readUnmasked = async <Data>(...[url, params, error]: Parameters<typeof readUnmasked>) => {
    const document = await readUnmasked<Data & object>(url, params, error);
    this.readAgain = () => readUnmasked<object>(url, params);
    if (document) {
      this.known = [amountsText(document)];
      this.terms = termsOf(document);
    }
    return document;
  };

  private isKnown(document: object): boolean {
    const terms = termsOf(document);
    return this.known.includes(amountsText(document)) && (this.terms ?? terms) === terms;
  }

  /**
   * Whether this can be written now: a new document always. When a colleague has changed it, or nobody answers, the user
   * is told. In the first case the page begins anew, with the document as it is now.
   */
  async mayBecome(written: object): Promise<boolean> {
    if (!this.readAgain) return true;
    const page = currentPage();
    const document = await busy(this.readAgain());
    if (document === undefined) return false;
    if (document && this.isKnown(document)) {
      // The answer may get lost: it is no change of a colleague then.
      this.known.push(amountsText(written));
      this.terms = undefined;
      return true;
    }
    tellChanged();
    if (page && page === currentPage()) showAnew(page);
    return false;
  }
}
