/** How much of a product lies in one warehouse. */
export interface StockLevel {
  /** Absent where all of them are counted together. */
  iStockId?: number;
  oStock?: { cName?: string } | null;
  iInventory: number;
  /** Taken by orders, and what they leave. */
  iUsedInventory: number;
  iNotUsedInventory: number;
}

/** What stands there of a warehouse: nothing as long as it has no figures. */
export const levelOf = (levels: StockLevel[], iStockId?: number, cName = ''): StockLevel => ({
  iStockId,
  oStock: { cName },
  iInventory: 0,
  iUsedInventory: 0,
  iNotUsedInventory: 0,
  ...levels.find((level) => level.iStockId === iStockId),
});

/** The levels once so much lies in one of the warehouses. */
export function withInventory(levels: StockLevel[], level: StockLevel, iInventory: number): StockLevel[] {
  const changed = { ...level, iInventory, iNotUsedInventory: iInventory - level.iUsedInventory };
  const isSame = ({ iStockId }: StockLevel) => iStockId === level.iStockId;
  return levels.some(isSame) ? levels.map((one) => (isSame(one) ? changed : one)) : [...levels, changed];
}
