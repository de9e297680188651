import { format, router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import { texts, toast } from '../../../services/ui';

const t = texts('pages', 'chooseBank');

export interface Bank {
  id: number;
  name: string;
  /** By which its branches are known. */
  bankNo?: string;
}

/** `fieldValue` is the key under which the record that is written names its bank. */
export const chooseBank = (fieldValue: 'id' | 'outSysKey', selectValue?: Numeric) =>
  chooseEntry<Bank>({
    pageTitle: t('选择银行'),
    serverUrl: router.HTTP_BASE_GETBANKS,
    fieldValue,
    fieldName: 'name',
    selectValue,
  });

/** Answers with the name of a branch that the bank has in the county. */
export async function chooseBranch(bankNo?: Numeric, region?: Numeric): Promise<string | undefined> {
  if (!bankNo || !region) {
    toast(t('请选择{0}', bankNo ? t('地区') : t('银行信息')), 'tips');
    return undefined;
  }
  const branch = await chooseEntry({
    pageTitle: t('选择支行'),
    serverUrl: format(router.HTTP_BASE_GETBANKBRANCHS, bankNo),
    httpParams: { bankNo, region },
    fieldValue: 'bankNo',
    fieldName: 'name',
  });
  return branch?.name;
}
