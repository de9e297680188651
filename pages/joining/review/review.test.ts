/*
 * Follows one application through the round trip of reviewOf, corrected and reviewed, and compares
 * what would be saved with what came. The cases cover an untouched application, one with empty
 * answers and one with corrections of every kind.
 */
import { expect, test } from 'vitest';
import { newPicture, withoutPicture } from '../../../records/companyPicture';
import { fieldsOnForm } from '../../../records/defines';
import type { Applicant } from '../../../records/joinApplication';
import { corrected, reviewed, reviewOf } from './review';

/**
 * define9 has no field in the list below, so it shows whether answers outside the form survive.
 * The licence comes with 'C' and must not be saved as newly created again.
 */
const applicant = {
  id: 7,
  corpName: '双溪酒行',
  contact: '郑一鸣',
  countryCode: '86',
  mobile: '13757910063',
  staffCount: 12,
  registerCountry: '中国',
  registerProvince: '浙江省',
  registerCity: '金华市',
  registerArea: '婺城区',
  potentialAgentDefine: { define1: '批发', define9: '旧值' },
  businessLicences: [{ id: 3, url: '/a.jpg', actionStatus: 'C' }],
} as unknown as Applicant;

/**
 * Builds a definition with the least a field needs. What a test cares about is passed in rest and
 * overrides these values.
 */
const define = (name: string, rest = {}) => ({
  name,
  fieldName: `field_${name}`,
  showCaption: name,
  fieldType: 1,
  ...rest,
});
/**
 * define2 can't be operated by the user, so its default 'A级' must not turn up in what is saved.
 * define3 and define4 both have a default, but just define4 is required.
 */
const fields = fieldsOnForm(
  [
    define('define1'),
    define('define2', { isCanOprate: false, defaultValue: 'A级' }),
    define('define3', { defaultValue: '无' }),
    define('define4', { defaultValue: '普通', requiredType: 1 }),
  ],
  true,
);

test('an application that nobody has changed is saved as it came', () => {
  const saved = reviewed(applicant, reviewOf(applicant, fields), fields, true);
  expect(saved).toMatchObject({
    ...applicant,
    potentialAgentId: 7,
    staffCount: '12',
    businessLicences: [{ id: 3, url: '/a.jpg', actionStatus: 'U' }],
  });
  // Only what is required begins with its default.
  expect(saved.potentialAgentDefine).toEqual({ ...applicant.potentialAgentDefine, define3: '', define4: '普通' });
});

test('an application without answers of the tenant’s own opens, too', () => {
  // null answers and missing licences have to give an empty text and an empty list.
  expect(reviewOf({ ...applicant, potentialAgentDefine: null, businessLicences: undefined }, fields)).toMatchObject({
    form: { defines: { field_define1: '' } },
    licences: [],
  });
});

test('another region, another licence and what the tenant asks take the place of the old', () => {
  // Kept apart from the corrected review, because the first licence is needed again to take it
  // away.
  const said = reviewOf(applicant, fields);
  const review = corrected(said, {
    region: { names: ['浙江省', '湖州市', '安吉县'] },
    values: { staffCount: '13' },
    defines: { field_define1: '商超' },
    licences: withoutPicture([...said.licences, newPicture({ cUrl: '/b.jpg' })], said.licences[0]!),
  });
  // The old licence is known to the server, so it stays in the list marked 'D', while the new one
  // is marked 'C'. The country isn't part of the chosen names and remains that of the applicant.
  expect(reviewed(applicant, review, fields, false)).toMatchObject({
    contact: '郑一鸣',
    staffCount: '13',
    registerCountry: '中国',
    registerCity: '湖州市',
    registerArea: '安吉县',
    potentialAgentDefine: { define1: '商超', define9: '旧值' },
    businessLicences: [
      { id: 3, actionStatus: 'D' },
      { url: '/b.jpg', fullUrl: '/b.jpg', actionStatus: 'C' },
    ],
  });
});
