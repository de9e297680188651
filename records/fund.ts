/** What a customer has with his supplier. */
export interface AgentFund {
  iPayNotUsedAmount: number;
  iRebateNotUsedAmount: number;
  /** What he may still order on credit, and how far he may go: absent where he isn't held to a line. */
  iCreditValue?: number | null;
  iCusCreLine?: number | null;
}

/** A member's points have grown, or some were spent. */
export interface PointChange {
  memo: string;
  point_change_time: string;
  chang_points: number;
}
