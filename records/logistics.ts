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
