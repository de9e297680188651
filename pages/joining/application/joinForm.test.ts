/*
 * Pins down which problem a join form reports first and what is sent to the server, for the plain
 * form and for the one with a licence. Most cases start from a complete form and spoil a few
 * values. Payloads are mostly matched in part, so fields that a test doesn't name go unchecked.
 */
import { expect, test } from 'vitest';
import {
  applicationOf,
  type JoinValues,
  licensedApplicationOf,
  licensedProblemOf,
  newForm,
  problemOf,
} from './joinForm';

const licence = { cOriginalName: 'image.jpg', cUrl: '/files/1.jpg', commentName: 'shopImage' };

const formWith = (values: Partial<JoinValues>) => ({ ...newForm(values), pictures: [licence] });

const circumstances = { captcha: 'A7KD', alias: 'yuanhe', bizId: '11', isMultilingual: false };

/**
 * The region ends in a blank, so splitting it gives a fourth, empty part; regionOf drops that and
 * still finds three names.
 */
const complete = {
  corpName: '曹娥江酒业',
  contact: '章慧敏',
  countryCode: '852',
  mobile: '13967500182',
  taxNo: '92330604MA2XQ7RK1T',
  RegisterAddress: '广东省 深圳市 南山区 ',
  registerAddress: '科苑路15号',
};

const isPhone = (mobile: string) => mobile.length === 11;

// Rows with two faults fix the order: a missing field of the supplier's own is named before a
// malformed email. The last row leaves tax number and region empty, which this form accepts.
test.each<[Partial<JoinValues>, object, string | undefined]>([
  [{}, {}, undefined],
  [{ corpName: ' ' }, { captcha: '' }, '请输入企业名称'],
  [{ contact: '' }, {}, '请输入企业联系人'],
  [{ mobile: '' }, {}, '请输入联系电话'],
  [{ mobile: '139' }, { lacksDefined: true }, '请输入正确的手机号码'],
  [{ contactEmail: 'nobody' }, { lacksDefined: true }, '请输入必填项'],
  [{ contactEmail: 'nobody' }, {}, '请输入正确的邮箱地址'],
  [{ taxNo: '', RegisterAddress: '' }, { captcha: '' }, '请输入验证码'],
])('an application with %o, %o: %s', (values, rest, problem) => {
  const form = formWith({ ...complete, ...values });
  expect(problemOf({ form, captcha: 'A7KD', lacksDefined: false, isPhone, ...rest })?.text).toBe(problem);
});

// Here the phone number is judged before the company name, and by a pattern: eleven digits
// starting with 23 are refused. The missing picture is named only once the captcha is there.
test.each<[Partial<JoinValues>, object, string | undefined]>([
  [{}, {}, undefined],
  [{ mobile: '23967500182', corpName: '' }, {}, '请输入正确的手机号码'],
  [{ taxNo: '' }, {}, '请输入税号'],
  [{ taxNo: '9233' }, {}, '请输入正确的税号'],
  [{ RegisterAddress: '' }, {}, '请输入必填项'],
  [{ registerAddress: '' }, {}, '请输入必填项'],
  [{}, { captcha: '', pictures: [] }, '请输入验证码'],
  [{}, { pictures: [] }, '请上传营业执照'],
])(
  'an application with papers and %o, %o: %s',
  (values, { pictures = [licence], ...rest }: { pictures?: object[] }, problem) => {
    const form = { ...formWith({ ...complete, ...values }), pictures };
    expect(licensedProblemOf({ form, captcha: 'A7KD', lacksDefined: false, ...rest })?.text).toBe(problem);
  },
);

test('an application tells the region by its parts, amounts as numbers and the supplier’s own fields apart', () => {
  const defined = [
    { name: 'define1', value: '批发' },
    { name: 'define2', value: '' },
  ];
  // Commas are removed and parsing stops at the first character that fits no number, so
  // '1,012.5万元整' becomes 1012.5.
  const application = applicationOf(formWith({ ...complete, registerFund: '1,012.5万元整' }), {
    ...circumstances,
    defined,
  });
  expect(application).toMatchObject({
    countryCode: '852',
    registerCountry: '中国',
    registerProvince: '广东省',
    registerCity: '深圳市',
    registerArea: '南山区',
    RegisterAddress: complete.RegisterAddress,
    registerFund: 1012.5,
    potentialAgentDefine: { define1: '批发' },
    alias: 'yuanhe',
    bizId: 11,
    legalRepresent: '',
    businessLicences: [{ originalName: 'image.jpg', url: '/files/1.jpg', actionStatus: 'C' }],
  });
});

test('what is not there is not sent', () => {
  const application = applicationOf(newForm(), { ...circumstances, alias: '', bizId: '' });
  for (const field of ['businessLicences', 'potentialAgentDefine', 'registerProvince', 'alias', 'bizId']) {
    expect(application).not.toHaveProperty(field);
  }
  expect(application.registerFund).toBe('');
});

test('names of regions keep their blanks', () => {
  // Split on blanks, these three names would become four, so the chosen names have to win over the
  // address text.
  const form = {
    ...newForm(),
    region: { names: ['雅加达首都特区', '南雅加达', 'Kebayoran Baru'], country: '印度尼西亚' },
  };
  expect(applicationOf(form, circumstances)).toMatchObject({
    registerCountry: '印度尼西亚',
    registerArea: 'Kebayoran Baru',
  });
  expect(applicationOf(form, { ...circumstances, isMultilingual: true }).registerCountry).toBe('');
});

test.each([
  ['LimitedCompany', 'LimitedCompany'],
  ['个人独资企业', 'OtherType'],
  ['', ''],
])('with papers, the company type %s is sent as "%s"', (corpType, sent) => {
  const types = [{ name: 'LimitedCompany', title: '有限责任公司' }];
  const form = { ...newForm({ ...complete, corpType, staffCount: '12', registerFund: '伍拾万' }), pictures: [] };
  const application = licensedApplicationOf(form, circumstances, types);
  // bizId stays text here, where the plain form sends the number 11, and an empty list of pictures
  // is sent rather than left out.
  expect(application).toMatchObject({ corpType: sent, staffCount: 12, businessLicences: [], bizId: '11' });
  // parseFloat finds no leading digits in '伍拾万' and gives NaN, which JSON writes as null.
  expect(JSON.parse(JSON.stringify(application)).registerFund).toBeNull();
  expect(application).not.toHaveProperty('countryCode');
});
