import { testCorpAut } from '../../../app/corpRights';
import { session } from '../../../app/session';
import { toast } from '../../ui';
import { chooseOption, type OptionType } from './options/chooseOption';
import type { TreeType } from './tree/choice';
import { chooseNodes } from './tree/chooseNodes';

/** An entry that was chosen. "无" has no id. */
interface Chosen {
  id: number | null;
  name?: string;
}

interface Kind {
  /** Also names the right that is needed to choose one. */
  type: string;
  choose: (current: unknown) => Promise<Chosen | undefined>;
}

const fromTree = (type: TreeType): Kind => ({
  type,
  async choose(id) {
    const chosen = await chooseNodes(type, { selected: { id } });
    // Who taps the present one keeps it.
    return chosen?.id ? { id: Number(chosen.id) || null, name: chosen.name } : undefined;
  },
});

const fromList = (type: OptionType): Kind => ({
  type,
  async choose(id) {
    const chosen = await chooseOption(type, { current: id as number | undefined });
    return chosen && { id: Number(chosen.id), name: chosen.text };
  },
});

/** What a customer's record takes from the supplier's master data. The id of each stands in "<name>Id". */
const masterData = {
  channelAgentCategory: fromTree('channelAgentCategory'),
  channelAgentArea: fromTree('channelAgentArea'),
  channelAgentIndustry: fromList('channelAgentIndustry'),
  channelAgentLevel: fromList('channelAgentLevel'),
  agentCategory: fromTree('agentType'),
  agentArea: fromTree('agentRegion'),
  agentLevel: fromList('agentLevel'),
  agentIndustry: fromList('agentIndustry'),
  settlementWay: fromList('settlementWay'),
  shippingChoice: fromList('shippingChoice'),
};

export type MasterData = keyof typeof masterData;

/** Lets a manager choose an entry. Who may not is told so. */
export async function chooseMasterData(name: MasterData, current: unknown): Promise<Chosen | undefined> {
  const { type, choose } = masterData[name];
  const { state, errMessage } = testCorpAut(type, session.corpAutData);
  if (state) return choose(current);
  toast(errMessage, 'tips');
  return undefined;
}
