import { choiceLabel, type Field, fieldType } from '../../../records/defines';
import { acceptedKinds, uploadAttachment } from '../../device/upload';
import { textOrLink } from '../../documents/textOrLink';
import {
  choiceField,
  chooseFromWheel,
  dateField,
  fileField,
  shownField,
  type TemplateResult,
  textField,
} from '../../ui';
import { definedText, fileNames, isFile } from './definedText';

interface DefinedFieldOptions {
  value: string;
  /** The user has tried to go on: what is required and still empty is marked. */
  isChecked?: boolean;
  /** Nothing of the form can be changed. */
  readOnly?: boolean;
  /** The user also reads what others have filled in: the name of a file opens it. */
  opensFile?: boolean;
  changed: (value: string) => void;
  /** Opens the page that fills an outside field. Where there is none, it is typed. */
  openOutside?: () => void;
}

/** A row of a form for a field that the tenant has defined. */
export function definedField(field: Field, options: DefinedFieldOptions): TemplateResult {
  const { value, isChecked, changed, openOutside } = options;
  const label = field.showCaption;
  const shown = definedText(field.fieldType, value);
  const link = isFile(value, field.fieldType) ? textOrLink(value, field.fieldType) : undefined;
  if (options.readOnly || !field.isOperable) {
    return shownField(label, link ?? shown);
  }

  const row = {
    label,
    isChecked,
    name: field.fieldName,
    value: shown,
    required: field.isRequired,
    readOnly: field.readOnly,
  };
  const { maxLength } = field;

  const choose = async () => {
    const items = (field.defineArchives ?? []).map((choice) => ({ value: choice.value, text: choiceLabel(choice) }));
    const chosen = await chooseFromWheel({ title: label, items, value });
    if (chosen !== undefined) changed(chosen);
  };
  const upload = async (file: File) => {
    const stored = await uploadAttachment(file);
    if (!stored) return;
    const address = stored.url || stored.cUrl || '';
    fileNames.set(address, stored.cOriginalName || file.name);
    changed(address);
  };

  const typed = () => textField({ ...row, long: true, maxLength, changed });

  switch (field.fieldType) {
    case fieldType.integer:
      return textField({ ...row, keyboard: 'integer', maxLength, changed });
    case fieldType.decimal:
      return textField({ ...row, keyboard: 'decimal', decimals: field.numPoint ?? 0, maxLength, changed });
    case fieldType.date:
      return dateField({ ...row, changed });
    case fieldType.choice:
      return choiceField({ ...row, choose });
    case fieldType.outside:
      return openOutside ? choiceField({ ...row, choose: openOutside }) : typed();
    case fieldType.file:
      return fileField({ ...row, accept: acceptedKinds(), chosen: upload, link: options.opensFile ? link : undefined });
    default:
      return typed();
  }
}
