/*
 * Shows a form for a receiver's name, phone, address and postcode, working on a copy of what the
 * opener passed. pageInit turns the query into plain strings, the inputs write into that copy and
 * redraw, and save hands the copy back through back(). The opener's own object is not written to,
 * so leaving without saving changes nothing there. The dialling code is worked out afresh on every
 * read from the user's choice, the country list and the given address.
 */
import { loadMobileCountry, needCountries } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import { back } from '../../../app/views';
import type { MobileCountry } from '../../../records/session';
import { dialCode, phoneField } from '../../business/phoneField';
import { LoadedScreen } from '../../screens/LoadedScreen';
import { html, navbar, showProblem, textField, texts, when } from '../../ui';

const t = texts('services', 'addressEdit');

/**
 * Only these keys are copied in and handed back; anything else in the opener's address is dropped.
 * cRegion has no input in the form and passes through as it came.
 */
const FIELDS = ['cReceiver', 'countryCode', 'cReceiveMobile', 'cReceiveAddress', 'cReceiveZipCode', 'cRegion'] as const;

type Field = (typeof FIELDS)[number];

/** Corrects the receiver of a document that is being written. */
export class AddressEditController extends LoadedScreen<MobileCountry[]> {
  private address!: Record<Field, string>;
  /**
   * Undefined until the phone field reports a change; from then on it outranks the id in the
   * query.
   */
  private chosenCode?: string;
  private checked = false;

  /** The opener may name the country by its id. */
  private get countryCode(): string {
    // Both ids are compared as strings, so 7 from the list matches "7" from an address.
    const id = String(this.page.query.countryCode);
    const named = this.data?.find((country) => String(country.id) === id);
    const { countryCode, cReceiveMobile: mobile } = this.address;
    // The user's choice comes first, then the code of the country named by id, then the code in
    // the address itself. Until the list has arrived the id finds nothing and the address's code
    // is used.
    return dialCode({ countryCode: this.chosenCode ?? named?.code ?? countryCode, mobile });
  }

  /** Not every document keeps the country of its receiver's number. */
  private get hasCountry(): boolean {
    const { address = {}, countryCode } = this.page.query;
    // The presence of the key counts, not its value: an address with an empty countryCode still
    // gets the field with a country.
    return !!countryCode || 'countryCode' in address;
  }

  override pageInit(page: Page) {
    const { address: given = {}, countryCode } = page.query;
    // A missing or null value becomes '', so the inputs and the emptiness check in save deal with
    // strings only.
    this.address = Object.fromEntries(
      FIELDS.map((field) => [field, String(given[field] ?? '')]),
    ) as typeof this.address;
    this.chosenCode = undefined;
    this.checked = false;
    // Only the list says which country an id stands for.
    super.pageInit(page, countryCode ? session.countryCodes : []);
    // Without an id the screen starts with an empty list and need not wait for the countries; it
    // is redrawn once they are there.
    if (!countryCode) needCountries(() => this.update());
  }

  protected async read() {
    await loadMobileCountry(undefined, true);
    return session.countryCodes;
  }

  private save() {
    // Only the phone number is required. Setting checked before the redraw passes isChecked to the
    // phone field.
    if (!this.address.cReceiveMobile) {
      this.checked = true;
      this.update();
      showProblem(t('请输入电话号码'), this.page.container);
      return;
    }
    const { container } = this.page.query;
    // The spread comes first so that the computed code, with its "+", replaces the one held in the
    // copy.
    void back({ address: { ...this.address, countryCode: `+${this.countryCode}` }, container });
  }

  private field(name: Field, label: string, placeholder: string) {
    const changed = (text: string) => {
      this.address[name] = text;
      this.update();
    };
    return { name, label, placeholder, value: this.address[name], changed };
  }

  view() {
    const save = () => html`<button class="navbar-link" @click=${() => this.save()}>${t('保存')}</button>`;
    return html`
      ${navbar({ title: t('编辑地址'), right: when(this.data, save) })}
      <div class="page-content">${this.content(() => this.form())}</div>`;
  }

  private form() {
    const phone = {
      ...this.field('cReceiveMobile', t('联系电话'), t('请输入手机号码')),
      required: true,
      isChecked: this.checked,
    };
    const setPhone = ({ countryCode, mobile }: { countryCode: string; mobile: string }) => {
      // Code and number arrive together, and both are stored before the single redraw.
      this.chosenCode = countryCode;
      this.address.cReceiveMobile = mobile;
      this.update();
    };
    return html`
      <div class="card">
        ${textField(this.field('cReceiver', t('收货人'), t('收货人姓名')))}
        ${
          this.hasCountry
            ? phoneField({ ...phone, mobile: phone.value, countryCode: this.countryCode, changed: setPhone })
            : textField({ ...phone, keyboard: 'tel' })
        }
        ${textField({ ...this.field('cReceiveAddress', t('收货地址'), t('请输入所在地区')), long: true })}
        ${textField({ ...this.field('cReceiveZipCode', t('邮政编码'), t('邮政编码')), keyboard: 'integer' })}
      </div>`;
  }
}
publish({ AddressEditControoller: AddressEditController });
