import { expect, test } from 'vitest';
import { type Choice, changeOf, choiceOf, type Entry, formOf, relationConditions, withGroup } from './relations';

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
  expect(choiceOf(form, 'organisation', { id: 110, name: '总部' })).toEqual({});
  const other = choiceOf(form, 'organisation', { id: 120, name: '分部' });
  expect(changeOf({ ...form, ...other }, 7)).toEqual({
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

test('the product group is sent once it has changed in this visit', () => {
  const form = formOf({ bizId: 11, bizName: '沅禾', productGroupId: 5, productGroupName: '酒水' });
  expect(changeOf(form, 7)).not.toHaveProperty('productGroupId');
  const choose = (from: typeof form, ...choice: [Choice, Entry]) => ({ ...from, ...choiceOf(from, ...choice) });
  const changed = choose(form, 'productGroup', { id: 6, name: '饮料' });
  expect(changeOf(changed, 7).productGroupId).toBe(6);
  // A colleague may have chosen another merchant meanwhile.
  expect(choiceOf(form, 'productGroup')).toMatchObject({ merchant: { id: 11 }, productGroup: undefined });
  expect(changeOf(choose(changed, 'productGroup', { id: 5, name: '酒水' }), 7).productGroupId).toBe(5);
  expect(changeOf(choose(form, 'merchant', { id: 12, name: '北川' }), 7).productGroupId).toBeNull();
});

test('a group that was chosen is sent with each save of the visit, but not with another merchant', () => {
  const relation = { bizId: 11, bizName: '沅禾' };
  const form = formOf(relation);
  const shown = { ...form, ...choiceOf(form, 'productGroup', { id: 6, name: '饮料' }) };
  const sent = [relation, { ...relation, productGroupId: 5 }, { bizId: 12 }].map(
    (now) => changeOf(withGroup(formOf(now), shown), 7).productGroupId,
  );
  expect(sent).toEqual([6, 5, undefined]);
});

test('a group that nobody has chosen stays as it is stored, but none of another merchant does', () => {
  const shown = formOf({ bizId: 12, productGroupId: 5 });
  const sent = [12, 11].map((bizId) => {
    const stored = formOf({ bizId, productGroupId: 6 });
    return changeOf(withGroup(shown, shown, stored), 7).productGroupId;
  });
  expect(sent).toEqual([undefined, 5]);
});
