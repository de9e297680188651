/*
 * Turns an application into an editable form and back into what is saved. reviewOf builds the form
 * and the licences, corrected lays the user's changes over them without altering its input, and
 * reviewed merges the result with the applicant. Callers can therefore repeat the last two steps
 * on a freshly read applicant with the same corrections.
 */
import { type CompanyPicture, picturesToSave } from '../../../records/companyPicture';
import { type Field, textOnForm, valueOfApplication } from '../../../records/defines';
import type { Applicant } from '../../../records/joinApplication';
import { type Entries, type JoinForm, newForm, regionOf } from '../application/joinForm';

/** What the supplier's staff see and correct of an application. */
export interface Review {
  form: JoinForm;
  licences: CompanyPicture[];
}

export function reviewOf(applicant: Applicant, fields: Field[]): Review {
  const { registerProvince, registerCity, registerArea, businessLicences } = applicant;
  const known = applicant.potentialAgentDefine ?? {};
  // Missing parts are dropped before joining, so a province and an area without a city give '浙江省
  // 婺城区' with a single space.
  const RegisterAddress = [registerProvince, registerCity, registerArea].filter(Boolean).join(' ');
  return {
    form: {
      ...newForm({ ...applicant, RegisterAddress }),
      defines: Object.fromEntries(fields.map((field) => [field.fieldName, valueOfApplication(field, known)])),
    },
    licences: (businessLicences ?? []).map((licence) => ({ ...licence, actionStatus: 'U' })),
  };
}

/** What they have corrected. */
export type Corrections = Entries & Partial<Pick<Review, 'licences'>>;

/**
 * Values and answers are merged key by key, whereas the region is taken over whole. Without a
 * corrected region it becomes undefined, which tells reviewed to keep the applicant's own address.
 */
export const corrected = ({ form, licences }: Review, corrections: Corrections): Review => ({
  form: {
    ...form,
    region: corrections.region,
    values: { ...form.values, ...corrections.values },
    defines: { ...form.defines, ...corrections.defines },
  },
  licences: corrections.licences ? picturesToSave(corrections.licences, licences) : licences,
});

/** The application as it is saved. What the form can't change goes back as it came. */
export function reviewed(applicant: Applicant, { form, licences }: Review, fields: Field[], isMultilingual: boolean) {
  const { id, potentialAgentDefine } = applicant;
  const { registerCountry, registerProvince, registerCity, registerArea } = applicant;
  // Fields the user can't operate are left out here, so their stored answers are neither
  // overwritten nor filled with a default.
  const typed = fields
    .filter(({ isOperable }) => isOperable)
    .map((field) => [field.name, textOnForm(field, form.defines)]);
  // The order matters, as later entries win. The applicant's address comes after the form's values
  // and gives way to a region if one was chosen. Typed answers go over the stored ones, so {
  // define1: '批发', define9: '旧值' } with define1 typed as '商超' keeps define9. An empty licence list
  // or an empty field list leaves its key out altogether.
  return {
    ...form.values,
    registerCountry,
    registerProvince,
    registerCity,
    registerArea,
    ...(form.region && regionOf(form, isMultilingual)),
    id,
    potentialAgentId: id,
    ...(licences.length > 0 && { businessLicences: licences }),
    ...(fields.length > 0 && { potentialAgentDefine: { ...potentialAgentDefine, ...Object.fromEntries(typed) } }),
  };
}
