/*
 * Checks how a user's choices on a trade relation become search conditions and the record that is
 * saved. Most cases take the path of a save: `formOf` makes a form, `choiceOf` tells what a choice
 * changes, `withChoices` lays that over the relation as it is stored by then, and `changeOf`
 * writes the result. The product group needs the most cases, as it is left out of a save unless
 * the user's choices call for it.
 */
import { expect, test } from 'vitest';
import {
  type Choice,
  changeOf,
  choiceOf,
  formOf,
  type RelationForm,
  relationConditions,
  withChoices,
} from './relations';

test('an organisation is looked for where the relations of the tab have it', () => {
  const filter = { agentId: { value: '2101', name: '百味源' }, bizId: undefined, orgId: { value: '120' } };
  const written = (tab: 'platform' | 'biz') => relationConditions(tab, filter).map(({ name, v1 }) => `${name} ${v1}`);
  expect(written('platform')).toEqual(['bizType 1', 'agentId 2101', 'orgId 120']);
  expect(written('biz')).toEqual(['bizType 3', 'agentId 2101', 'belongOrgId 120']);
});

test('another organisation has other departments; what isn’t chosen is saved as nothing, what has lost its name as it was', () => {
  const relation = {
    agentId: 2101,
    agentName: '百味源',
    bizId: 11,
    bizName: '沅禾',
    orgId: 110,
    orgName: '总部',
    departmentId: 471,
    departmentName: '流通',
  };
  const form = formOf({ ...relation, transactionTypeId: 431, activate: true });
  // The same id counts as no choice, so nothing of the form is laid over what the server holds.
  expect(choiceOf(form, 'organisation', { id: 110, name: '总部' })).toEqual({});
  const other = choiceOf(form, 'organisation', { id: 120, name: '分部' });
  // `productGroupId` is null rather than left out: the group's key moves from `productGroup 11
  // 110` to `productGroup 11 120`, which differs from the stored one.
  expect(changeOf(withChoices(form, form, other), 7)).toEqual({
    actionStatus: 'U',
    id: 7,
    agentId: 2101,
    activate: true,
    bizId: 11,
    orgId: 120,
    departmentId: null,
    productGroupId: null,
    transactionTypeId: 431,
  });
});

const of = (bizId: number, orgId: number, departmentId?: number, productGroupId?: number) =>
  formOf({ bizId, orgId, departmentId, productGroupId });
const mine = of(11, 110, 471, 5);

// What is sent after these choices, where the server holds another relation by then, too.
test.each<[string, string, [number | null, (number | null)?], RelationForm?]>([
  ['a group that nobody has chosen isn’t sent', 'department 472', [472, undefined], of(11, 110, 471, 6)],
  ['one that is chosen is, with its merchant', 'productGroup 6', [471, 6], of(12, 120, 473)],
  ['also the one that was there', 'productGroup 6, productGroup 5', [471, 5]],
  ['another merchant has others', 'merchant 12', [471, null]],
  ['who is chosen again keeps a colleague’s', 'merchant 12, merchant 11', [471, undefined], of(11, 110, 471, 6)],
  ['but not another merchant’s', 'merchant 12, merchant 11', [471, 5], of(12, 120, 473, 6)],
  ['nor another organisation’s', 'department 472', [472, 5], of(11, 120, 473, 6)],
  ['an organisation keeps his, too', 'organisation 120, organisation 110', [472, undefined], of(11, 110, 472, 6)],
  ['an organisation brings both back', 'organisation 120, organisation 110', [471, 5], of(11, 120)],
  [
    'as they were chosen last',
    'productGroup 6, merchant 12, department 472, organisation 120, merchant 11, organisation 110',
    [472, 6],
  ],
  ['“无” is a choice', 'productGroup, department, organisation 120, organisation 110', [null, null]],
])('%s', (_, choices, sent, stored = mine) => {
  let changes: Partial<RelationForm> = {};
  for (const choice of choices.split(', ')) {
    const [name, id] = choice.split(' ') as [Choice, string?];
    // A step without an id, such as `productGroup` alone, stands for “无”.
    const entry = id ? { id: Number(id), name: id } : undefined;
    changes = { ...changes, ...choiceOf({ ...mine, ...changes }, name, entry) };
  }
  const { departmentId, productGroupId } = changeOf(withChoices({ ...mine, ...changes }, stored, changes), 7);
  // Null and undefined differ here: null is sent as a cleared group, undefined means that
  // `productGroupId` is missing from what is sent.
  expect([departmentId, productGroupId]).toEqual(sent);
});

test('where the list tells no group, the one that was chosen is sent with each save of the visit, but not with another merchant', () => {
  const form = of(11, 110);
  for (const [chosen, sent] of [
    [{ id: 6, name: '饮料' }, [6, 5, undefined]],
    [undefined, [null, 5, undefined]],
  ] as const) {
    const saved = withChoices(form, form, choiceOf(form, 'productGroup', chosen));
    const stored = [form, of(11, 110, 471, 5), of(12, 110)];
    // Three stored forms give three answers: without a group the chosen one is sent again, a
    // stored 5 wins over it, and with merchant 12 nothing is sent.
    expect(stored.map((now) => changeOf(withChoices(saved, now, {}), 7).productGroupId)).toEqual(sent);
    const other = withChoices(saved, form, choiceOf(saved, 'merchant', { id: 12, name: '北川' }));
    // Merchant 11 gets back the group kept under his key, though merchant 12 is the stored one by
    // now.
    const again = withChoices(other, of(12, 110), choiceOf(other, 'merchant', { id: 11, name: '沅禾' }));
    expect(changeOf(again, 7).productGroupId).toBe(sent[0]);
  }
});
