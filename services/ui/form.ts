import type { Numeric } from '../../records/decimal';
import { cutText } from './cutText';
import { html, icon, live, nothing, type TemplateResult } from './html';
import { numberInput } from './numberInput';
import { texts } from './texts';
import { type ToastKind, toast } from './toast';
import { plainCode, plainSigns, withoutBlanks } from './typedNumber';
import { fieldText, isComposed } from './typing';

const t = texts('services', 'form');

interface FieldOptions {
  label: string;
  value: string;
  /** Its key in the record that the form makes. */
  name?: string;
  /** The form can't be saved while it is empty. */
  required?: boolean;
  /** The user has tried to save the form: what is required and still empty is marked. */
  isChecked?: boolean;
  /** What stands in it can't be saved: it is marked, too. */
  isWrong?: boolean;
  readOnly?: boolean;
  /** Stands in the field while it is empty. */
  placeholder?: string;
  /** The same for what stands there as it is, required or not: an amount. */
  hint?: string;
}

interface Typing {
  /** Called with every change. */
  changed: (text: string) => void;
  /** "code": a number or a name that has to be exact. Wide letters and digits become plain ones, outer blanks go. */
  keyboard?: 'text' | 'code' | 'tel' | 'email' | 'integer' | 'decimal';
  /** What is taken of a copied text. While something is changed in its midst, it stays as it is. */
  plain?: (text: string) => string;
  /** How many decimals a decimal number may have. */
  decimals?: number;
  /** The field has been left: the moment to put right what can't be, and to say why. */
  left?: () => void;
  /** In characters; nothing or 0: any length. */
  maxLength?: number | string | null;
  /** Counts the text where that isn't by characters. */
  lengthOf?: (text: string) => number;
  /** Told when a text had to be cut. */
  tooLong?: string;
  /** What is typed shows as dots. */
  secret?: boolean;
  /** What the phone may fill in, as HTML names it. */
  autocomplete?: HTMLInputElement['autocomplete'];
}

const INPUT_MODES = {
  text: 'text',
  code: 'text',
  tel: 'tel',
  email: 'email',
} as const;

/** What there is room for. The user is told when something has been cut. */
function fitting(text: string, { maxLength, lengthOf, tooLong }: Typing): string {
  const limit = Number(maxLength) || Number.POSITIVE_INFINITY;
  const cut = cutText(text, limit, lengthOf);
  if (cut !== text) toast(tooLong ?? t('字符长度不能超过{0}', limit), 'tips');
  return cut;
}

function typing(options: Typing) {
  const { changed, keyboard = 'text', plain, left } = options;
  const isCode = keyboard === 'code' || keyboard === 'tel';
  return (event: Event) => {
    const input = event.target as HTMLInputElement | HTMLTextAreaElement;
    let text = input.value;
    // A word that is still being composed is not touched: that would break it off.
    if (!isComposed(input)) {
      // Another text moves the caret to its end.
      const isAtEnd = event.type === 'change' || input.selectionEnd === text.length;
      if (isCode && isAtEnd) text = plainCode(text);
      if (isCode && event.type === 'change') text = text.trim();
      if (keyboard === 'tel') text = withoutBlanks(text);
      if (keyboard === 'email') text = plainSigns(text).trim();
      if (plain && isAtEnd) text = plain(text);
      text = fitting(text, options);
      if (text !== input.value) input.value = text;
    }
    if (input.localName === 'textarea') input.parentElement!.dataset.text = text || input.placeholder;
    changed(text);
    if (event.type === 'change') left?.();
  };
}

/** The keyboard's "next" leads to the next field that is typed in. */
function toNextField(event: KeyboardEvent) {
  // 229: the keyboard has taken the key itself, to end composing.
  if (event.key !== 'Enter' || event.isComposing || event.keyCode === 229) return;
  event.preventDefault();
  const input = event.currentTarget as HTMLElement;
  const fields = [...(input.closest('.page, .layer')?.querySelectorAll<HTMLElement>('.field [enterkeyhint]') ?? [])];
  const next = fields[fields.indexOf(input) + 1];
  if (next) next.focus();
  else input.blur();
}

interface TextAreaOptions extends Typing {
  value: string;
  label: string;
  name?: string;
  placeholder?: string;
  /** Without line breaks: the keyboard leads on to the next field. */
  oneParagraph?: boolean;
}

/** A text field that grows with its text. */
export function textArea({ value, label, name, placeholder, oneParagraph, ...rest }: TextAreaOptions): TemplateResult {
  const read = typing(
    oneParagraph ? { ...rest, changed: (text) => rest.changed(text.replace(/\s*\n\s*/g, ' ')) } : rest,
  );
  return html`
    <span class="growing" data-text=${value || placeholder || ''}>
      <textarea
        rows="1"
        name=${name ?? nothing}
        aria-label=${label}
        placeholder=${placeholder ?? nothing}
        enterkeyhint=${oneParagraph ? 'next' : nothing}
        ${fieldText(value)}
        @input=${read}
        @compositionend=${read}
        @change=${rest.keyboard === 'code' ? read : nothing}
        @keydown=${oneParagraph ? toNextField : nothing}
      ></textarea>
    </span>`;
}

const rowClass = ({ value, required, isChecked, isWrong }: FieldOptions) =>
  `field ${isWrong || (required && isChecked && !value.trim()) ? 'missing' : ''}`;

const labelOf = ({ label, required }: FieldOptions) =>
  html`<span class="field-label ${required ? 'required' : ''}">${label}</span>`;

/** Stands in an empty field without which the form can't be saved. */
export const requiredHint = (hint: string): string => t('{0}(必填)', hint);

const typingHint = ({ placeholder = t('请输入'), required, hint }: FieldOptions) =>
  hint ?? (required ? requiredHint(placeholder) : placeholder);

const choiceHint = ({ placeholder = t('请选择'), required, hint }: FieldOptions) =>
  hint ?? (required ? t('{0}(必选)', placeholder) : placeholder);

const shownValue = (options: FieldOptions, hint = choiceHint(options)) =>
  options.value
    ? html`<span class="field-value">${options.value}</span>`
    : html`<span class="field-value empty-value">${hint}</span>`;

/** A value that only stands there. */
export const shownField = (label: string, value?: Numeric | TemplateResult | null): TemplateResult => html`
  <div class="field">
    <span class="field-label">${label}</span><span class="field-value">${value}</span>
  </div>`;

/** A row of a form in which something is typed. With `long`, the text wraps and its field grows. */
export function textField(
  options: FieldOptions & Typing & { long?: boolean /** Stands beside what is typed. */; beside?: TemplateResult },
): TemplateResult {
  const { value, name, readOnly, keyboard = 'text', long, beside } = options;
  if (readOnly) return shownField(options.label, options.value);
  // What stands beside leaves no room to say twice that the row is required.
  const placeholder = typingHint({ ...options, required: options.required && !beside });
  // The first control in a label is the one that it names, so whatever stands beside comes after it.
  const row = (control: TemplateResult) =>
    html`<label class=${rowClass(options)}>${labelOf(options)}${control}${beside ?? nothing}</label>`;
  if (long) return row(textArea({ ...options, placeholder, oneParagraph: true }));
  if (keyboard === 'integer' || keyboard === 'decimal') {
    const changed = (text: string) => options.changed(fitting(text, options));
    return row(
      numberInput({
        value,
        name,
        placeholder,
        decimals: keyboard === 'decimal' ? (options.decimals ?? 0) : undefined,
        autocomplete: options.autocomplete,
        changed,
        left(number) {
          changed(number);
          options.left?.();
        },
        toNext: toNextField,
      }),
    );
  }
  const read = typing(options);
  // Phones begin words with a capital letter, and put others in their place.
  const isExact = keyboard !== 'text' || options.secret !== undefined;
  return row(html`
    <input
      type=${options.secret ? 'password' : 'text'}
      name=${name ?? nothing}
      inputmode=${INPUT_MODES[keyboard]}
      enterkeyhint="next"
      autocomplete=${options.autocomplete ?? 'off'}
      autocapitalize=${isExact ? 'off' : nothing}
      autocorrect=${isExact ? 'off' : nothing}
      placeholder=${placeholder}
      ${fieldText(value)}
      @input=${read}
      @compositionend=${read}
      @change=${read}
      @keydown=${toNextField}
    />`);
}

/** A row that is on or off. */
export const switchField = (label: string, on: boolean, changed: (on: boolean) => void): TemplateResult => html`
  <button type="button" class="field" role="switch" aria-checked=${on ? 'true' : 'false'} @click=${() => changed(!on)}>
    <span class="field-value">${label}</span><span class="switch"></span>
  </button>`;

/** A row that opens something to choose from. */
export function choiceField(options: FieldOptions & { choose: () => void }): TemplateResult {
  if (options.readOnly) return shownField(options.label, options.value);
  return html`
    <button type="button" class=${rowClass(options)} @click=${() => options.choose()}>
      ${labelOf(options)}${shownValue(options)}${icon('chevron-right')}
    </button>`;
}

/** A day, "yyyy-MM-dd", chosen with the phone's own calendar. */
export function dateField(
  options: FieldOptions & { changed: (day: string) => void /** No day before this one. */; from?: string },
): TemplateResult {
  if (options.readOnly) return shownField(options.label, options.value);
  return html`
    <label class=${rowClass(options)}>
      ${labelOf(options)}${shownValue(options)}${icon('calendar')}
      <input
        class="field-over"
        type="date"
        min=${options.from ?? nothing}
        name=${options.name ?? nothing}
        .value=${live(options.value)}
        @change=${(event: Event) => options.changed((event.target as HTMLInputElement).value)}
      />
    </label>`;
}

/** A file of the phone. Its field is empty again once the file has been taken. */
export function fileField(
  options: FieldOptions & {
    accept?: string;
    chosen: (file: File) => void;
    /** Opens the file. It stands in place of its name: a tap beside it chooses another. */
    link?: TemplateResult;
  },
): TemplateResult {
  if (options.readOnly) return shownField(options.label, options.value);
  const take = ({ target }: Event) => {
    const input = target as HTMLInputElement;
    const file = input.files?.[0];
    input.value = '';
    if (file) options.chosen(file);
  };
  return html`
    <label class=${rowClass(options)}>
      ${labelOf(options)}
      <input class="field-over" type="file" name=${options.name ?? nothing} accept=${options.accept ?? nothing} @change=${take} />
      ${
        options.link
          ? html`<span class="field-value">${options.link}</span>`
          : shownValue(options, typingHint({ placeholder: t('请上传'), ...options }))
      }
      ${icon('paperclip')}
    </label>`;
}

/** Leads the user to the first field that has been marked as missing. */
export function showMissing(page: HTMLElement): void {
  const field = page.querySelector<HTMLElement>('.missing');
  field?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  field?.querySelector<HTMLElement>('input:not(.field-over), textarea')?.focus({ preventScroll: true });
}

/** Says why a form can't be sent, and leads the user there. What is missing has been marked. */
export function showProblem(problem: string, page: HTMLElement, kind: ToastKind = 'tips'): void {
  toast(problem, kind);
  showMissing(page);
}
