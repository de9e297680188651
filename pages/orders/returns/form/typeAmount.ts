import type { Numeric } from '../../../../records/decimal';
import { dialog, textField, texts, toast, typeAtOnce } from '../../../../services/ui';

const t = texts('pages', 'typeAmount');

interface AmountOptions {
  title: string;
  label: string;
  value: Numeric;
  decimals: number;
  /** The most that it may be, and what is said to who types more. */
  most?: number;
  tooMuch?: string;
}

/** Lets the user type an amount. Answers with nothing when he leaves it as it was. */
export async function typeAmount(options: AmountOptions): Promise<string | undefined> {
  const { title, label, value, decimals, most = Number.POSITIVE_INFINITY, tooMuch } = options;
  let text = String(value);
  const answer = dialog({
    title,
    content: (layer) =>
      textField({
        label,
        value: text,
        keyboard: 'decimal',
        decimals,
        changed(typed) {
          text = typed;
          if (Number(typed) > most) {
            text = String(most);
            toast(tooMuch, 'tips');
          }
          layer().update();
        },
      }),
    buttons: [
      { text: t('取消'), value: false },
      { text: t('确定'), value: true, strong: true },
    ],
  });
  typeAtOnce();
  return (await answer) && text !== String(value) ? text || '0' : undefined;
}
