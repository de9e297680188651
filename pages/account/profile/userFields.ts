/*
 * Describes the fields a user can edit and judges their values. The screen that lists them takes
 * labels and texts from here. The screen that edits one also uses problemOf, both for its message
 * on saving and to mark the field as required.
 */
import { regs } from '../../../records/patterns';
import type { LoginContext } from '../../../records/session';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'userFields');

export type FieldName = 'fullName' | 'department' | 'position' | 'mobile' | 'email' | 'qq';

interface UserField {
  label: string;
  placeholder: string;
  keyboard?: 'tel' | 'email' | 'integer';
  long?: boolean;
}

/** What a user can change about himself, one at a time. */
export const userFields = (): Record<FieldName, UserField> => ({
  fullName: { label: t('姓名'), placeholder: t('请输入姓名') },
  department: { label: t('部门'), placeholder: t('请输入部门'), long: true },
  position: { label: t('职位'), placeholder: t('请输入职位'), long: true },
  mobile: { label: t('联系电话'), placeholder: t('请输入电话号码'), keyboard: 'tel' },
  email: { label: t('邮箱'), placeholder: t('请输入联系邮箱'), keyboard: 'email' },
  qq: { label: t('QQ'), placeholder: t('请输入QQ号'), keyboard: 'integer' },
});

/** Why a value can't be saved, if so. */
export function problemOf(name: FieldName, text: string): string | undefined {
  switch (name) {
    case 'fullName':
      return text ? undefined : t('请输入姓名');
    case 'mobile':
      if (!text) return t('请输入联系电话');
      return regs.phone.test(text) ? undefined : t('请输入正确的手机号码');
    case 'email':
      if (!text) return t('请输入联系邮箱');
      return regs.email.test(text) ? undefined : t('请输入正确格式的邮箱');
    case 'qq':
      // The number may be left out. Otherwise a first digit from 1 to 9 is followed by four to
      // nine more, five to ten in all.
      return !text || /^[1-9]\d{4,9}$/.test(text) ? undefined : t('请输入正确的QQ号');
    // Department and position take any text, also none.
    default:
      return undefined;
  }
}

/**
 * Null and undefined become '', so callers can show or edit the result without a check.
 */
export const textOf = (user: LoginContext | undefined, name: FieldName): string => String(user?.[name] ?? '');
