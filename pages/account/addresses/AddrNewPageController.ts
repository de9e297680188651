/*
 * Shows the form for one address, and saves or deletes it. The address comes in with the page's
 * query, and pageInit lays over it what the unsaved record still holds. From then on every field
 * writes through set, which changes the address, the unsaved record and the view together. save
 * checks the address, reads an existing one again with the edits over it, and hands the result to
 * the page that the user returns to.
 */
import { isMultilingual } from '../../../app/multilingual';
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor, ownAgentId } from '../../../app/session';
import { backPast, currentPage, leave } from '../../../app/views';
import type { ShipToAddress } from '../../../records/shipToAddress';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { chooseRegion } from '../../../services/pickers/corpPages/region/chooseRegion';
import { RecordPost } from '../../../services/screens/RecordPost';
import { readNow, rowIn } from '../../../services/screens/readNow';
import {
  bottomButton,
  choiceField,
  confirm,
  html,
  navbar,
  oneAtATime,
  showProblem,
  switchField,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { addressDeletion, fetchAddresses, saveAddress } from './addressRequests';
import { newAddress, regionText } from './addressTexts';

const t = texts('pages', 'addrNewPage');

type TextName = 'receiver' | 'address' | 'zipCode' | 'outSysKey';

/** Adds an address, or corrects one. */
export class AddrNewPageController extends Screen {
  private address: Partial<ShipToAddress> = {};
  private readonly unsaved = new RecordPost<Partial<ShipToAddress>>();
  /** The user has tried to save: what is missing shows. */
  private checked = false;

  pageInit({ query }: Page) {
    // The query mixes options of the page with fields of the address. Those named here are taken
    // out, as the rest becomes the address and is later saved with it; the options are read from
    // page.query where they are needed.
    const { newAddress, isCorp, userId, isUsed, cDistrct, backUrl, customerName, ...address } = query;
    const left = this.unsaved.open([address.agentId, address.id]);
    // The later part wins: what the user had typed before beats both the query and the country
    // code worked out from it.
    this.address = { ...address, countryCode: dialCode(address), ...left };
    this.checked = false;
  }

  /** The address as its list has it now. */
  private async fetch(): Promise<Partial<ShipToAddress> | null | undefined> {
    const { id, agentId } = this.address;
    const address = await rowIn(fetchAddresses(agentId), id);
    // A missing row stays null or undefined instead of becoming an object with only a country
    // code, so save can stop on it.
    return address && { ...address, countryCode: dialCode(address) };
  }

  beforeRemove(page: Page) {
    // The removal may concern another page than the one this screen shows now; the edits stay open
    // then.
    if (page === this.page) this.unsaved.close();
  }

  private get isNew(): boolean {
    // Compared as text, because the address list opens this page with newAddress=false, and the
    // text "false" would count as true.
    return this.page.query.newAddress === 'true';
  }

  private set(part: Partial<ShipToAddress>) {
    Object.assign(this.address, part);
    // Only the changed part is noted, not the whole address.
    this.unsaved.typed(part);
    this.update();
  }

  private async chooseRegion() {
    const chosen = await chooseRegion();
    // Without a choice the earlier region stays as it was.
    if (!chosen) return;
    const [province, city, area] = chosen.names;
    // The names are taken by position. If there are fewer than three, the rest become undefined
    // and so clear what the earlier region had left there. The region itself is the last entry of
    // value: of a, b and c it is c.
    this.set({ country: chosen.country, province, city, area, region: chosen.value.at(-1) });
  }

  /**
   * Gives the first thing that is missing, in this order, or undefined when the address can be
   * saved. Blanks alone count as missing.
   */
  private problem(): string | undefined {
    if (!this.address.receiver?.trim()) return t('请输入收货人信息');
    if (!regionText(this.address)) return t('请选择地区');
    return this.address.mobile?.trim() ? undefined : t('请输入联系电话');
  }

  private save = oneAtATime(async () => {
    // Kept from the start, since this.page may be another one by the time the waiting is over.
    const { page } = this;
    const { backUrl, agentId } = page.query;
    // Set before the check, so that the fields are marked even when saving stops at a problem.
    this.checked = true;
    this.update();
    const problem = this.problem();
    if (problem) {
      showProblem(problem, this.page.container);
      return;
    }
    // An address with an id is read again, so that the save starts from its present state and not
    // from the query's. A new one has nothing to read and goes as it was typed.
    const address = this.address.id ? await readNow(this.unsaved.over(this.fetch())) : this.address;
    if (!address) return;
    // The whole address goes out, with some fields worked out anew: cDistrct is the region as a
    // text, cRegion its value, and a missing isDefault becomes false. Without an agent in the
    // query the user's own is taken.
    const saved = await saveAddress(
      {
        ...address,
        agentId: Number(agentId ?? ownAgentId()),
        cDistrct: regionText(address),
        cRegion: address.region,
        isDefault: !!address.isDefault,
      },
      (writing) => this.unsaved.post(writing, page),
    );
    if (!saved) return;
    toast(t('保存成功'), 'success');
    // With a backUrl, and while the user is still on this page, the address goes through backPast
    // as addressData. Otherwise it is handed over as address, which is what edit in the address
    // list waits for.
    if (backUrl && page === currentPage()) await backPast({ addressData: newAddress(saved, isMultilingual()) });
    else await leave(page, { address: saved });
  });

  private remove = oneAtATime(async () => {
    const { page } = this;
    const { isUsed, isCorp, agentId } = page.query;
    const { id } = this.address;
    // Comes before the question, so the user isn't asked to confirm what will be refused.
    if (isUsed) {
      toast(t('请勿删除正在使用的地址'), 'tips');
      return;
    }
    if (!id || !(await confirm(t('确定要删除该项吗？')))) return;
    const deletion = addressDeletion(id, isCorp ? agentId : undefined);
    await this.unsaved.send(deletion, t('删除地址信息成功！'), page);
  });

  /**
   * One name serves for reading and for writing, so that a field can't show one part of the
   * address and change another.
   */
  private field(name: TextName, label: string) {
    return { name, label, value: this.address[name] ?? '', changed: (text: string) => this.set({ [name]: text }) };
  }

  view() {
    const { address, checked, isNew } = this;
    const region = regionText(address);
    const required = { required: true, isChecked: checked };
    const { isCorp, backUrl, customerName = orderingFor() } = this.page.query;
    return html`
      ${navbar({ title: isNew ? t('新建地址') : t('修改地址'), note: customerName })}
      <div class="page-content">
        <div class="card">
          ${textField({ ...this.field('receiver', t('收货人')), ...required, long: true })}
          ${phoneField({
            ...required,
            name: 'mobile',
            mobile: address.mobile ?? '',
            countryCode: address.countryCode,
            changed: (phone) => this.set(phone),
          })}
          ${choiceField({
            ...required,
            label: t('所在地区'),
            value: region,
            choose: () => void this.chooseRegion(),
          })}
          ${textField({ ...this.field('address', t('详细地址')), placeholder: t('街道/小区/房间号'), long: true })}
          ${textField({ ...this.field('zipCode', t('邮政编码')), placeholder: t('请输入6位邮编号'), keyboard: 'integer' })}
          ${when(isCorp, () => textField({ ...this.field('outSysKey', t('ERP编码')), keyboard: 'code' }))}
        </div>
        <div class="card">
          ${switchField(t('设为默认地址'), !!address.isDefault, (isDefault) => this.set({ isDefault }))}
        </div>
        ${when(
          !isNew,
          () => html`
            <div class="card"><button class="button danger wide" @click=${this.remove}>${t('删除地址信息')}</button></div>`,
        )}
      </div>
      ${bottomButton(backUrl ? t('保存并使用') : t('保存'), this.save)}`;
  }
}
publish({ AddrNewPageControoller: AddrNewPageController });
