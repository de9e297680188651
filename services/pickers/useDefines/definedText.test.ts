/*
 * Checks that the address of a file is shown as its bare name and other values stay unchanged.
 */
import { expect, test } from 'vitest';
import { fieldType } from '../../../records/defines';
import { withFileName } from './definedText';

// In the third case %2F decodes to a slash, and only what follows it remains. 满减100%.pdf can't be
// decoded, so it is kept as it stands.
test.each<[value: string, type: number | undefined, shown: string]>([
  ['/files/采购合同.pdf', fieldType.file, '采购合同.pdf'],
  ['https://files.example/a/%E9%87%87%E8%B4%AD.pdf?sign=a/b', fieldType.file, '采购.pdf'],
  ['https://files.example/o/2026%2F%E9%87%87%E8%B4%AD.pdf', fieldType.file, '采购.pdf'],
  ['/files/满减100%.pdf', fieldType.file, '满减100%.pdf'],
  ['/download?path=/files/2026.12.xls', fieldType.file, '2026.12.xls'],
  ['files/readme', fieldType.file, 'readme'],
  ['合同.pdf', fieldType.file, '合同.pdf'],
  ['https://files.example/a.pdf', 1, 'https://files.example/a.pdf'],
  // A delivery doesn't say which of its fields are files.
  ['/files/a.PDF', undefined, 'a.PDF'],
  ['https://shop.example', undefined, 'https://shop.example'],
  ['整箱/散装.', undefined, '整箱/散装.'],
])('%s in a field of type %s reads %s', (value, type, shown) => expect(withFileName(value, type)).toBe(shown));
