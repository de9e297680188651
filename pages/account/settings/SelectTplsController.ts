/*
 * Lists the receipt templates handed over in the page's query and gives the chosen one back to the
 * page that asked. It requests and stores nothing itself; AccountSafetyController does both.
 */
import { publish } from '../../../app/pageLoader';
import { PickScreen } from '../../../services/pickers/PickScreen';
import type { ReceiptTemplate } from '../../../services/printing/printJobs';
import { texts } from '../../../services/ui';

const t = texts('pages', 'selectTpls');

/** Lets the user choose with which template this terminal prints receipts. */
export class SelectTplsController extends PickScreen<ReceiptTemplate> {
  protected title = () => t('打印模版');
  protected fetch = async (): Promise<ReceiptTemplate[]> => this.page.query.tpls ?? [];
  protected result = (currentTpl: ReceiptTemplate) => ({ currentTpl });

  protected row({ templatecode, templatename = '' }: ReceiptTemplate) {
    // Compared by templatecode and not as objects, so a copy of the current template is recognised
    // too.
    return { name: templatename, chosen: templatecode === this.page.query.currentTpl?.templatecode };
  }
}
publish({ SelectTplsController });
