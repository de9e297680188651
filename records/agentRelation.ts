/** Binds a customer to a merchant of the channel, with the terms under which they trade. */
export interface AgentRelation {
  id: number;
  agentId: number;
  agentName: string;
  bizId: number;
  bizName: string;
  /** 1: the platform itself; 3: a dealer who sells on it. */
  bizType?: number;
  orgId?: number;
  orgName?: string;
  departmentId?: number | null;
  departmentName?: string;
  productGroupId?: number | null;
  productGroupName?: string;
  transactionTypeId?: number | null;
  transactionTypeName?: string;
  activate?: boolean;
}

/** How a relation is made or changed. */
export interface RelationChange {
  /** "C": it is new; "U": it is changed. */
  actionStatus: 'C' | 'U';
  id?: number;
  agentId: number | null;
  activate: boolean;
  bizId: number | null;
  orgId: number | null;
  departmentId: number | null;
  /** Absent while it stays as it is. */
  productGroupId?: number | null;
  transactionTypeId: number | null;
}
