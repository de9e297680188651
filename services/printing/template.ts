import dayjs from 'dayjs';

/** Lists are records with the keys "0", "1" … in a template. */
export type Collection<Entry> = Record<string, Entry>;

/** A receipt as it was designed: bands with their cells, or pictures and codes that stand alone. */
export interface Page {
  PageWidth: number;
  Components: Collection<Component>;
}

export interface Component {
  /** "VokImage" is a picture, "VokBarCode" a code, anything else a text. */
  Ident?: string;
  /** Left, top, width and height in the template's units. */
  ClientRectangle?: string;
  /** Family and size, with a semicolon between them. */
  Font?: string;
  VertAlignment?: string;
  Text?: { Value: string };
  Image?: string;
  Name?: string;
  Guid?: string;
  /** Codes have both. */
  Code: { Value?: string };
  BarCodeType: { Ident?: string };
  /** The cells of a band. */
  Components?: Collection<Component>;
  [property: string]: unknown;
}

export const isText = ({ Ident }: Component): boolean => Ident !== 'VokImage' && Ident !== 'VokBarCode';

export function boxOf({ ClientRectangle = '' }: Component) {
  const [left = 0, top = 0, width = 0, height = 0] = ClientRectangle.split(',').map(Number);
  return { left, top, width, height };
}

/** Without a place of its own a component stays where it is. */
export const sortBy = (side: 'left' | 'top', components: Component[]): Component[] =>
  [...components].sort((a, b) => (a.ClientRectangle && b.ClientRectangle ? boxOf(a)[side] - boxOf(b)[side] : 0));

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
