/*
 * Holds a fixed list of templates and answers two requests from it: one for the bare ids and
 * names, one for a single template with its parameter groups. The list is built once, when the
 * module loads, and not kept in the world, so the seed is empty.
 */
import { router } from '../../app/router';
import type { SpecTemplate } from '../../records/newProduct';
import { type Endpoint, get, refuse } from '../endpoints';

/** A template with its parameters, written as "group: parameter parameter". */
const template = (id: number, cName: string, ...groups: string[]): SpecTemplate => ({
  id,
  cName,
  lsParamGroups: groups.map((group, groupIndex) => {
    const [name = '', parameters] = group.split(': ');
    // A group written without ": ", such as '认证', gets undefined here, not an empty list. Ids stay
    // distinct up to ten parameters a group: the first one in the second group of 452 gets 45210.
    const lsParams = parameters
      ?.split(' ')
      .map((parameter, index) => ({ id: id * 100 + groupIndex * 10 + index, cName: parameter }));
    return { cName: name, lsParams };
  }),
});

export const templates: SpecTemplate[] = [
  template(451, '口味'),
  template(452, '规格', '基本参数: 产地 保质期 储存方式', '包装: 净含量 包装方式'),
  template(453, '口味+规格', '基本参数: 产地 保质期 储存方式 配料表', '认证'),
  template(454, '颜色+尺码', '面料: 材质 洗涤方式'),
];

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETTEMPLATES, () => templates.map(({ id, cName }) => ({ id, cName }))),

  get(router.HTTP_AGENT_GETTEMPLATE, ({ query }) => {
    const found = templates.find(({ id }) => id === Number(query.id));
    if (!found) throw refuse('规格模版不存在');
    // A template without groups, such as 451, is answered with undefined, while an unknown id is
    // refused.
    return found.lsParamGroups?.length ? found : undefined;
  }),
];
