/*
 * Checks a selection before ordering and tells the user by toast or dialog why it can't go
 * through.
 */
import { dialog, texts, toast } from '../../services/ui';
import type { PackageSelection } from './PackageSelection';

const t = texts('pages', 'isWhole');

/** Whether the chosen packages can be ordered. If not, the user learns what is missing. */
export function isWhole({ packages }: PackageSelection): boolean {
  if (packages.length === 0) {
    toast(t('请选择商品'), 'tips');
    return false;
  }
  // One text per faulty package: its name, then a line for each problem.
  const faults = packages.flatMap((choice) => {
    const problems = choice.problems().map(({ product, text }) => [product, text].filter(Boolean).join(' '));
    return problems.length > 0 ? [[choice.record.cName, ...problems].join('\n')] : [];
  });
  if (faults.length === 0) return true;
  // Not waited for, so the caller gets false while the dialog is still open.
  void dialog({
    kind: 'error',
    title: t('所选数量不符合要求'),
    text: faults.join('\n\n'),
    buttons: [{ text: t('确认'), value: true, strong: true }],
  });
  return false;
}
