import { loadMobileCountry } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { back } from '../../../app/views';
import { html, navbar, showMissing, textField, texts, toast } from '../../ui';

const t = texts('services', 'addressEdit');

const FIELDS = ['cReceiver', 'countryCode', 'cReceiveMobile', 'cReceiveAddress', 'cReceiveZipCode', 'cRegion'] as const;

type Field = (typeof FIELDS)[number];

/** The country code that the opener names by its id, else the address's own, else the usual one. */
function dialCode(own: string, id?: number | string): string {
  const { countryCodes = [] } = session;
  const named = countryCodes.find((country) => String(country.id) === String(id));
  const usual = countryCodes.find((country) => country.isDefault);
  return `+${(named?.code || own || usual?.code || '86').replace('+', '')}`;
}

/** Corrects the receiver of a document that is being written. */
export class AddressEditController extends Screen {
  private address!: Record<Field, string>;
  private checked = false;

  pageInit({ query }: Page) {
    const given = query.address ?? {};
    this.address = Object.fromEntries(
      FIELDS.map((field) => [field, String(given[field] ?? '')]),
    ) as typeof this.address;
    this.checked = false;
    if (!session.countryCodes) void loadMobileCountry();
  }

  private save() {
    if (!this.address.cReceiveMobile) {
      this.checked = true;
      this.update();
      toast(t('请输入电话号码'), 'tips');
      showMissing(this.page.container);
      return;
    }
    const { container, countryCode } = this.page.query;
    void back({
      address: { ...this.address, countryCode: dialCode(this.address.countryCode, countryCode) },
      container,
    });
  }

  private field(name: Field, label: string, placeholder: string) {
    const changed = (text: string) => {
      this.address[name] = text;
      this.update();
    };
    return { name, label, placeholder, value: this.address[name], changed };
  }

  view() {
    const save = html`<button class="navbar-link" @click=${() => this.save()}>${t('保存')}</button>`;
    const mobile = this.field('cReceiveMobile', t('联系电话'), t('请输入手机号码'));
    return html`
      ${navbar({ title: t('编辑地址'), right: save })}
      <div class="page-content">
        <div class="card">
          ${textField(this.field('cReceiver', t('收货人'), t('收货人姓名')))}
          ${textField({ ...mobile, keyboard: 'tel', missing: this.checked && !mobile.value })}
          ${textField({ ...this.field('cReceiveAddress', t('收货地址'), t('请输入所在地区')), long: true })}
          ${textField({ ...this.field('cReceiveZipCode', t('邮政编码'), t('邮政编码')), keyboard: 'integer' })}
        </div>
      </div>`;
  }
}
publish({ AddressEditControoller: AddressEditController });
