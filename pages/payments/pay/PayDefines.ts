import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { actsForCompany } from '../../../app/session';
import { archive, type Field, type FieldDefinition, fieldsOnForm, textOnForm } from '../../../records/defines';
import { definedField } from '../../../services/pickers/useDefines/definedField';
import { html, nothing, patiently, showError } from '../../../services/ui';
import type { Payment } from './Payment';
import type { WrittenVoucher } from './payVoucher';

/** In milliseconds. Nobody is kept from paying by fields that don't come. */
const PATIENCE = 10_000;

/** The fields that the tenant has defined for payments. */
export class PayDefines {
  private fields: Field[] = [];
  /** Nothing is sent without them. */
  areAwaited = false;

  constructor(
    private readonly payment: Payment,
    private readonly update: () => void,
  ) {}

  async load(): Promise<void> {
    this.areAwaited = this.fields.length === 0;
    const goOn = () => {
      this.areAwaited = false;
      this.update();
    };
    await patiently(this.read(), goOn, PATIENCE).finally(goOn);
  }

  private async read(): Promise<void> {
    const { voucher, handedOver } = this.payment;
    const given = handedOver.paymentDefine;
    const stored = voucher?.oPaymentDefine ?? {};
    const url = format(router.HTTP_ORDER_GETDEFINES, archive.payment);
    const reply = await rest.getJSON<FieldDefinition[] | null>({ url, error: showError });
    if (!reply) return;
    this.fields = fieldsOnForm(reply.data ?? [], actsForCompany()).map((field) => {
      const known = given[field.name] ?? stored[field.name];
      return {
        ...field,
        ...(known !== undefined && { defaultValue: String(known ?? '') }),
        readOnly: field.readOnly || field.name in given || this.payment.isSettled(field.fieldName),
      };
    });
  }

  /** What can be typed goes by the name of its field, the rest by that of its value. */
  result(): Record<string, unknown> | undefined {
    const { typedDefines } = this.payment.form;
    if (this.fields.length === 0) return undefined;
    return Object.fromEntries(
      this.fields.map((field) => [field.isOperable ? field.fieldName : field.name, textOnForm(field, typedDefines)]),
    );
  }

  /** The voucher as it is saved: what the user doesn't see of it goes back as it came. */
  withHidden(written: WrittenVoucher): WrittenVoucher {
    if (!written.oPaymentDefine) return written;
    const stored = Object.entries(this.payment.voucher?.oPaymentDefine ?? {});
    const hidden = stored.filter(([name]) => !this.fields.some((field) => field.name === name));
    return { ...written, oPaymentDefine: { ...Object.fromEntries(hidden), ...written.oPaymentDefine } };
  }

  view() {
    const { typedDefines } = this.payment.form;
    const row = (field: Field) =>
      definedField(field, {
        value: textOnForm(field, typedDefines),
        changed: (text) => {
          const { form } = this.payment;
          this.payment.set({ typedDefines: { ...form.typedDefines, [field.fieldName]: text } });
        },
      });
    return this.fields.length > 0 ? html`${this.fields.map(row)}` : nothing;
  }
}
