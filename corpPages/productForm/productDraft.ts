import { type Attachment, completeAttachment, extensionOf } from '../../records/attachment';
import type { AlbumPicture, NewProduct, SpecTemplate } from '../../records/newProduct';
import { checkPrecise, type Unit, unitPreciseCalc } from '../../records/unit';
import { texts } from '../../services/ui/texts';

const t = texts('corpPages', 'productDraft');

export interface Choice {
  id: number;
  text: string;
}

/** Classes as the tree hands them over. */
export interface ClassChoice {
  name: string;
  /** As JSON: the chosen classes by their ids. */
  data: string;
}

type Rounding = Partial<Pick<Unit, 'unitPrecision' | 'unitRoundType'>>;

/** What a manager has entered of a new product. Numbers stand as they are typed. */
export interface ProductDraft {
  organisation?: Choice;
  cCode: string;
  cName: string;
  cBarCode: string;
  titleMemo: string;
  productClass?: ClassChoice;
  template?: SpecTemplate;
  /** What is entered for the template's parameters, by their ids. */
  parameters: Record<number, string>;
  secondaryClasses?: ClassChoice;
  unit?: Choice & Rounding;
  auxUnit?: Choice;
  conversionRate: string;
  cERPCode: string;
  price: string;
  minimum: string;
  order: string;
  isRecommended: boolean;
  /** Markup. */
  description: string;
  album: AlbumPicture[];
  files: Attachment[];
}

export const emptyDraft = (): ProductDraft => ({
  cCode: '',
  cName: '',
  cBarCode: '',
  titleMemo: '',
  parameters: {},
  conversionRate: '',
  cERPCode: '',
  price: '',
  minimum: '',
  order: '',
  isRecommended: false,
  description: '',
  album: [],
  files: [],
});

interface ChosenClass {
  id: number | null;
  name: string;
  depth: number;
  status: number;
}

/** In the order of their ids. "无" is none. */
const classesIn = (choice?: ClassChoice) =>
  Object.values<ChosenClass>(JSON.parse(choice?.data ?? '{}')).filter((one): one is ChosenClass & { id: number } =>
    Boolean(one.id),
  );

/** What is still missing, in the order of the form. */
export function problemOf(draft: ProductDraft, hasOrganisations: boolean): string | undefined {
  if (hasOrganisations && !draft.organisation) return t('所属组织不能为空');
  if (!draft.cCode) return t('商品编码不能为空');
  if (!draft.cName) return t('商品名称不能为空');
  if (classesIn(draft.productClass).length === 0) return t('商品分类不能为空');
  return draft.unit ? undefined : t('计价数量单位不能为空');
}

/** A number with more decimals than there may be is rounded. */
export const rounded = (text: string, precision?: number, roundType?: number): string =>
  checkPrecise(text, precision, roundType) ? text : unitPreciseCalc(text, precision!, roundType!);

const numberIn = (text: string) => (text ? Number(text) : undefined);

/** The record without what has no value; nothing when nothing is left. */
function filled<Fields extends object>(fields: Fields): Partial<Fields> | undefined {
  const entries = Object.entries(fields).filter(([, value]) => value !== undefined && value !== '');
  return entries.length > 0 ? (Object.fromEntries(entries) as Partial<Fields>) : undefined;
}

/** A file as a product keeps it: under both names of its fields. */
const toKeptFile = (file: Attachment): Attachment => ({
  ...completeAttachment(file),
  folder: file.cFolder,
  fullUrl: file.cUrl,
  type: extensionOf(file),
});

const orNothing = <Item>(list: Item[]) => (list.length > 0 ? list : undefined);

/** The product as it is saved, once there is no problem. */
export function toProduct(draft: ProductDraft, iStatus: NewProduct['iStatus'], id?: number): NewProduct {
  const { organisation, productClass, secondaryClasses, template, parameters, unit, auxUnit, ...entered } = draft;
  const { conversionRate, price, minimum, order, isRecommended, titleMemo, description, album, files, ...texts } =
    entered;
  const [ownClass] = classesIn(productClass);
  const groups = template?.lsParamGroups ?? [];
  return {
    iStatus,
    bRecommended: isRecommended,
    lsProductSkus: [],
    lsProductParameters: groups.flatMap(({ lsParams = [] }) =>
      lsParams.map((parameter) => ({ id: parameter.id, cParamValue: parameters[parameter.id] ?? '' })),
    ),
    ...filled({
      // What else is written is a text that the product bears under the same name.
      ...texts,
      id,
      orgId: organisation?.id,
      oProductSub: filled({ titleMemo, description }),
      oProductClass: ownClass && { id: ownClass.id, iStatus: ownClass.status },
      lsSecondaryClasses: orNothing(classesIn(secondaryClasses)),
      iPSPTemplateId: template?.id,
      oUnit: unit && { id: unit.id },
      oProductAuxUnit: filled({ iUnitId: auxUnit?.id, iConversionRate: numberIn(conversionRate) }),
      fSalePrice: numberIn(price),
      iMinOrderQuantity: numberIn(minimum),
      iOrder: numberIn(order),
      lsAlbums: orNothing(album),
      lsAttachments: orNothing(files.map(toKeptFile)),
    }),
  };
}
