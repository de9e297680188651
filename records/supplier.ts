/** One of the dealer's relations with a supplier, or with one organisation of it. */
export interface SupplierRow {
  bizId: number;
  bizName: string;
  orgName?: string;
  agentRelationId: number;
}

/** A supplier, with its organisations when there are several. */
export interface Supplier extends SupplierRow {
  orgs?: SupplierRow[];
}

/** Groups the relations by supplier, in the order of their first appearance. */
export function toSuppliers(rows: SupplierRow[]): Supplier[] {
  const suppliers = new Map<number, SupplierRow[]>();
  for (const row of rows) suppliers.set(row.bizId, [...(suppliers.get(row.bizId) ?? []), row]);
  return [...suppliers.values()].map((orgs) => ({ ...orgs[0]!, orgs: orgs.length > 1 ? orgs : undefined }));
}
