/** Whose document it is: lists say it in one of these ways. */
export interface CustomerInList {
  oAgent?: { cName?: string } | null;
  agent_cName?: string;
  iAgentId_cName?: string;
}

export const customerNameIn = ({ oAgent, agent_cName, iAgentId_cName }: CustomerInList): string | undefined =>
  oAgent?.cName ?? agent_cName ?? iAgentId_cName;
