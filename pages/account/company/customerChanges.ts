import { type CompanyPicture, picturesToSave } from '../../../records/companyPicture';
import type { CustomerRecord } from '../../../records/customerRecord';

/** What a customer can change about himself. */
export interface CustomerChanges {
  name: string;
  taxNo: string;
  address: string;
  zipCode: string;
  settlementWay?: { id: number; name: string };
  shippingChoice?: { id: number; name: string };
  /** Province, city and county, and where they lie. */
  region?: { names: string[]; country?: string };
  licences: CompanyPicture[];
}

export const changesOf = ({ name, taxNo, address, businessLicences }: CustomerRecord): CustomerChanges => ({
  name: name ?? '',
  taxNo: taxNo ?? '',
  address: address?.address ?? '',
  zipCode: String(address?.zipCode || ''),
  licences: businessLicences ?? [],
});

/** The record as it is saved: an emptied tax number keeps the old one, an emptied address doesn't. */
export function changedRecord(record: CustomerRecord, changes: CustomerChanges): CustomerRecord {
  const { settlementWay, shippingChoice, ...rest } = record;
  const [province, city, area] = changes.region?.names ?? [];
  const country = changes.region?.country ?? record.address?.country;
  return {
    ...rest,
    name: changes.name || record.name,
    taxNo: changes.taxNo || record.taxNo,
    ...(changes.settlementWay && { settlementWayId: changes.settlementWay.id }),
    ...(changes.shippingChoice && { shippingChoiceId: changes.shippingChoice.id }),
    address: {
      ...record.address,
      ...(changes.region && { country, province, city, area }),
      address: changes.address,
      zipCode: changes.zipCode,
    },
    businessLicences: picturesToSave(changes.licences, record.businessLicences),
  };
}
