import { readUnmasked } from '../../app/readUnmasked';
import { session } from '../../app/session';
import { currentPage, showAnew } from '../../app/views';
import { busy } from '../ui';
import { amountsText, termsText } from './amountsText';
import type { StoredKind } from './storedKinds';
import { tellChanged } from './UnsavedDocument';

/** A document on the server that the user changes. Nobody writes over amounts or terms that a colleague has changed since. */
export class StoredDocument<Document extends Written, Written = Document> {
  private readAgain?: () => Promise<Document | null | undefined>;
  /** Its amounts as the user knows them: those with which he began, and those that he has sent. */
  private known: string[] = [];
  /** The terms with which he began, until he has sent it: from then on others may be his own. */
  private terms?: string;

  constructor(private readonly kind: StoredKind<Document, Written>) {}

  private termsOf(document: Document): string {
    return termsText(this.kind, document, session.context?.isShowOrgs);
  }

  /** Reads the document with which the user begins, like `readUnmasked`. */
  readonly read = async <Data extends Document>(...[url, params, error]: Parameters<typeof readUnmasked>) => {
    const document = await readUnmasked<Data>(url, params, error);
    this.readAgain = () => readUnmasked<Document>(url, params);
    if (document) {
      this.known = [amountsText(this.kind, document)];
      this.terms = this.termsOf(document);
    }
    return document;
  };

  private isKnown(document: Document): boolean {
    const terms = this.termsOf(document);
    return this.known.includes(amountsText(this.kind, document)) && (this.terms ?? terms) === terms;
  }

  /**
   * Whether this can be written now: a new document always. When a colleague has changed it, or nobody answers, the user
   * is told. In the first case the page begins anew, with the document as it is now.
   */
  async mayBecome(written: Written): Promise<boolean> {
    if (!this.readAgain) return true;
    const page = currentPage();
    const document = await busy(this.readAgain());
    if (document === undefined) return false;
    if (document && this.isKnown(document)) {
      // The answer may get lost: it is no change of a colleague then.
      this.known.push(amountsText(this.kind, written));
      this.terms = undefined;
      return true;
    }
    tellChanged();
    if (page && page === currentPage()) showAnew(page);
    return false;
  }
}
