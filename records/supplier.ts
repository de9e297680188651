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

/** The stored relation stays in use, also when the list doesn't name it; without one it is the first. */
export const relationInUse = (rows: SupplierRow[], stored: string | null): number | undefined =>
  stored ? rows.find((row) => String(row.agentRelationId) === stored)?.agentRelationId : rows[0]?.agentRelationId;
