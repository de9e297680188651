import dayjs from 'dayjs';
import type { Component } from './template';

/** What a text cell says. Two texts stand for the time of printing. */
export function textOf({ Text }: Component): string {
  const text = Text ? Text.Value : '';
  switch (text.replace(/\s/g, '')) {
    case '当前时间':
      return dayjs().format('YYYY-MM-DD  HH:mm:ss');
    case '{当前日期}':
      return dayjs().format('YYYY-MM-DD');
    default:
      return text;
  }
}

/** The text and the format of a barcode or QR code. The name of its kind has the format's name in it. */
export function codeOf({ Code, BarCodeType }: Component): { text: string; format: string } | undefined {
  const [text, kind] = [Code.Value, BarCodeType.Ident];
  return text && kind ? { text, format: kind.slice(3, -11).toLowerCase() } : undefined;
}
