/*
 * Draws the upper part of the form, with seller, organisation, address, return type and extra
 * header fields, and opens the matching editors. It keeps no state of its own: each view reads the
 * shared draft, and each editor waits for an answer and then writes it with a single edit of the
 * draft. What may be chosen depends on the session and on whether the return is still open, that
 * is, neither saved nor started from an order.
 */
import { option } from '../../../../app/options';
import { isStaff, session } from '../../../../app/session';
import { archive } from '../../../../records/defines';
import { hasSalesOrgs } from '../../../../services/business/sellers';
import { infoRow } from '../../../../services/documents/orderParts';
import { editAddress } from '../../../../services/pickers/addressEdit/editAddress';
import { withFileName } from '../../../../services/pickers/useDefines/definedText';
import { editDefines } from '../../../../services/pickers/useDefines/editDefines';
import {
  busy,
  chips,
  choiceField,
  html,
  oneAtATime,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../../services/ui';
import { type DefineRules, headerFields, headerValues } from './defines';
import type { ReturnDraft } from './draft';
import { emptied } from './lines';
import { chooseOrganisation, chooseSeller, firstOrganisation, organisationFields } from './sellers';

const t = texts('pages', 'returnHead');

/** To whom goods are given back, from where, and whether they have a source. */
export class ReturnHead {
  constructor(
    private readonly draft: ReturnDraft,
    private readonly rules: DefineRules,
  ) {}

  /** The seller of a return that has neither been saved nor started from an order can be chosen. */
  private get isOpen(): boolean {
    const { cSaleReturnNo, cOrderNo } = this.draft.saleReturn;
    return !cSaleReturnNo && !cOrderNo;
  }

  /**
   * Both are needed: the session must show organisations, and the return's present seller must
   * have them. Changing the seller can thus make the row come or go.
   */
  private get hasOrganisations(): boolean {
    return !!session.context?.isShowOrgs && hasSalesOrgs(this.draft.saleReturn.merchant);
  }

  /** The goods of one seller can't be given back to another, nor to another's organisation. */
  private readonly changeSeller = oneAtATime(async () => {
    const { bizId } = this.draft.saleReturn;
    const seller = await chooseSeller(bizId);
    if (!seller || seller.id === bizId) return;
    const { id, name, bizType } = seller;
    // Looked up before the edit, so that seller and organisation change together and the draft
    // never pairs the new seller with the old organisation.
    const organisation = await busy(firstOrganisation(seller));
    // The emptied return has to be spread first, so that the new seller's fields replace what it
    // still carries of the old one.
    this.draft.edit((saleReturn) => ({
      ...emptied(saleReturn),
      bizId: Number(id),
      bizName: name,
      merchant: { name, bizType },
      ...organisationFields(organisation),
    }));
  });

  private readonly changeOrganisation = oneAtATime(async () => {
    const { bizId, salesOrgId } = this.draft.saleReturn;
    // Organisations are looked up by seller, so without one there is nothing to choose from.
    if (!bizId) {
      toast(t('请选择商家'), 'tips');
      return;
    }
    const chosen = await chooseOrganisation(bizId, salesOrgId);
    if (!chosen) return;
    // The lines stay here, unlike after a change of seller, because the seller remains the same.
    this.draft.edit((saleReturn) => ({ ...saleReturn, ...organisationFields(chosen) }));
  });

  private readonly changeAddress = oneAtATime(async () => {
    const { cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode, countryCode } = this.draft.saleReturn;
    const address = await editAddress({
      cReceiver,
      countryCode,
      cReceiveMobile,
      cReceiveAddress,
      cReceiveZipCode,
    });
    if (!address) return;
    // Takes over only the address fields, so anything else in the answer stays out of the return.
    // The country code is stored without its plus sign: '+86' becomes '86'.
    this.draft.edit((saleReturn) => ({
      ...saleReturn,
      cReceiver: address.cReceiver,
      cReceiveMobile: address.cReceiveMobile,
      cReceiveAddress: address.cReceiveAddress,
      cReceiveZipCode: address.cReceiveZipCode,
      countryCode: address.countryCode.replace('+', ''),
    }));
  });

  private readonly editFields = oneAtATime(async () => {
    const { saleReturn } = this.draft;
    const answer = await editDefines({
      archiveType: archive.returnHeader,
      bizId: saleReturn.bizId,
      order: saleReturn,
      type: 'saleReturn',
      useDefines: headerValues(saleReturn, this.rules),
    });
    // The answer replaces the header values as a whole; one marked isOutUrl is not written.
    if (answer && !answer.isOutUrl) {
      this.draft.edit((current) => ({ ...current, saleReturnDefine: answer.useDefine }));
    }
  });

  view(): TemplateResult {
    const { cReceiver, cReceiveMobile, cReceiveAddress } = this.draft.saleReturn;
    // One filled part is enough to show the address; the request to complete it appears only when
    // all three are empty.
    const hasAddress = cReceiver || cReceiveMobile || cReceiveAddress;
    const title = hasAddress
      ? html`<b>${cReceiver}</b> <span class="order-aside">${cReceiveMobile}</span>`
      : t('请补充收货信息');
    return html`
      ${this.seller()}
      <section class="card">
        ${infoRow(title, [cReceiveAddress], this.changeAddress)} ${this.source()} ${this.fields()}
      </section>`;
  }

  private seller() {
    const { bizName, merchant, salesOrgName, salesOrg } = this.draft.saleReturn;
    const name = bizName ?? merchant?.name ?? '';
    const organisation = salesOrgName ?? salesOrg?.name ?? '';
    const hasChoice = session.context?.isMultBiz && !isStaff();
    // Applies to both rows. Staff of a business with organisations, for instance, see no seller
    // row and an organisation that they can't change.
    const readOnly = !hasChoice || !this.isOpen;
    // A row that doesn't apply yields a false value and is filtered out; without any rows the card
    // is left out too.
    const rows = [
      hasChoice &&
        choiceField({
          label: t('商家'),
          value: name,
          placeholder: t('请选择商家'),
          required: !!session.context?.isShowOrgs,
          readOnly,
          choose: this.changeSeller,
        }),
      this.hasOrganisations &&
        choiceField({
          label: t('销售组织'),
          value: organisation,
          placeholder: t('请选择销售组织'),
          readOnly,
          choose: this.changeOrganisation,
        }),
    ].filter((row) => !!row);
    return when(rows.length > 0, () => html`<section class="card">${rows}</section>`);
  }

  private source() {
    const { cSaleReturnSourceType } = this.draft.saleReturn;
    // The type is fixed once the return has a number or an order, or when the option is off. Any
    // type but 'NONE' then reads as delivered goods.
    if (!this.isOpen || !option('SHOWSALERETURNNONESOURCE')) {
      return infoRow(cSaleReturnSourceType === 'NONE' ? t('无来源退货') : t('已发货退货'), []);
    }
    // Switching goes through emptied, because goods are picked differently for each type. Tapping
    // the present type changes nothing and so keeps the goods.
    return html`
      <div class="cell">
        <span class="cell-text">${t('请选择退货类型')}</span>
        ${chips({
          items: [
            { value: 'DELIVERYEND' as const, text: t('已发货') },
            { value: 'NONE' as const, text: t('无来源') },
          ],
          isOn: (source) => source === cSaleReturnSourceType,
          tapped: (source) => {
            if (source !== cSaleReturnSourceType) this.draft.edit((saleReturn) => emptied(saleReturn, source));
          },
        })}
      </div>`;
  }

  private fields() {
    const shown = headerFields(this.rules);
    // The lookup below falls back to an empty text, as String would otherwise print a missing
    // value as 'undefined'.
    const values = headerValues(this.draft.saleReturn, this.rules);
    return when(shown.length > 0, () =>
      infoRow(
        t('其他'),
        shown.map(
          ({ name, showCaption, fieldType }) =>
            `${showCaption}：${withFileName(String(values[name] ?? ''), fieldType)}`,
        ),
        this.editFields,
      ),
    );
  }
}
