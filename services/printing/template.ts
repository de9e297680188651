/** Lists are records with the keys "0", "1" … in a template. */
export type Collection<Entry> = Record<string, Entry>;

/** A receipt as it was designed: bands with their cells, or pictures and codes that stand alone. */
export interface Page {
  PageWidth: number;
  Components: Collection<Component>;
}

export interface Component {
  Ident?: 'VokImage' | 'VokBarCode' | string;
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
