/*
 * Opens a stored rebate for a change to what it grants: read loads it by the number in the page's
 * query and hands a form for it to VoucherEditor, which does the checking and saving.
 */
import { publish } from '../../app/pageLoader';
import { format, router } from '../../app/router';
import type { Rebate } from '../../records/rebate';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds, type WrittenRebate } from '../../services/documents/storedKinds';
import { texts } from '../../services/ui';
import { RebateChangeForm } from './RebateChangeForm';
import { VoucherEditor } from './VoucherEditor';

const t = texts('corpPages', 'rebateChange');

/** More or less of a rebate that is in use already. */
export class RebateChangeController extends VoucherEditor<RebateChangeForm, WrittenRebate> {
  protected readonly stored = new StoredDocument(storedKinds.rebate);

  protected title() {
    return t('返利变更');
  }

  protected async read() {
    const saved = await this.stored.read<Rebate>(
      format(router.HTTP_REBATE_LOAD, this.page.query.cRebateNo),
      undefined,
      this.refused,
    );
    // Without a rebate its null or undefined is passed on and no form is made. A form that begin
    // returns goes before a new one.
    return saved && (this.unsaved.begin(saved) ?? new RebateChangeForm(this.changed, saved));
  }
}
publish({ RebateChangeController });
