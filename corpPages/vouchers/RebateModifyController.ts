/*
 * Opens the rebate form, empty or for the stored rebate whose number is in the page's query. read
 * gathers the rebate and the list of sources, and VoucherEditor takes the form from there through
 * checking and saving.
 */
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { format, router } from '../../app/router';
import type { Rebate } from '../../records/rebate';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds, type WrittenRebate } from '../../services/documents/storedKinds';
import { texts } from '../../services/ui';
import { fetchOptions } from './options';
import { RebateForm } from './RebateForm';
import { VoucherEditor } from './VoucherEditor';

const t = texts('corpPages', 'rebateModify');

/** Money that the supplier grants for later orders, written or changed by a manager before its audit. */
export class RebateModifyController extends VoucherEditor<RebateForm, WrittenRebate> {
  protected readonly stored = new StoredDocument(storedKinds.rebate);

  protected title() {
    return this.page.query.cRebateNo ? t('编辑返利单') : t('新增返利单');
  }

  protected async read() {
    const { cRebateNo } = this.page.query;
    // Both loads run side by side. Without the option the sources are an empty list, which still
    // counts as loaded below.
    const [saved, sources] = await Promise.all([
      cRebateNo
        ? this.stored.read<Rebate>(format(router.HTTP_REBATE_LOAD, cRebateNo), undefined, this.refused)
        : undefined,
      option('STARTREBATESOURCE') ? fetchOptions(router.HTTP_REBATE_GETREBATESOURCESTARTLIST) : [],
    ]);
    // This has to come before the next check, which would turn the null into undefined and lose
    // the difference.
    if (saved === null) return null;
    if ((cRebateNo && !saved) || !sources) return undefined;
    return this.unsaved.begin(saved) ?? new RebateForm(this.changed, sources, saved);
  }
}
publish({ RebateModifyController });
