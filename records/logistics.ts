/** How goods travel: with a carrier, or in somebody's own car. */
export interface Logistics {
  /** The carrier's id. */
  iLogisticWayId?: number | null;
  oCorpLogistics?: { id?: number; cFullName?: string } | null;
  cLogisticsBillNo?: string;
  cLogisticsUserName?: string;
  cLogisticsUserPhone?: string;
  cLogisticsCarNum?: string;
}

/** What a carrier knows of a waybill. */
export interface Tracking {
  /** 201: it has only a message. */
  status?: number;
  message?: string;
  /** The waybill's number, as the carrier has it. */
  nu?: string;
  /** 3: the goods were signed for. */
  state?: number | string;
  data?: { context: string; time: string }[];
}
