import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { open } from '../../app/views';
import type { Numeric } from '../../records/decimal';
import type { Product } from '../../records/product';
import { type ListPage, showError } from '../../services/ui';

/** A product as promotions know it. */
interface PromotedProduct extends Pick<Product, 'id' | 'bizId' | 'bizProductId' | 'imgUrl'> {
  name: string;
  salePrice?: Numeric;
  inventoryDisplay?: string;
}

interface PromotionRecord {
  promotionId: number;
  promotionName: string;
  products?: PromotedProduct[] | null;
}

/** A promotion with the first of its products. */
export interface Promotion {
  id: number;
  name: string;
  products: Product[];
}

/** These replies aren't masked: the price goes where the product's card hides it. */
const toProduct = ({
  id,
  bizId,
  bizProductId,
  imgUrl,
  name,
  salePrice,
  inventoryDisplay,
}: PromotedProduct): Product => ({
  id,
  bizId,
  bizProductId,
  imgUrl,
  cName: name,
  iMinPrice: salePrice,
  cInventoryDisplay: inventoryDisplay,
  isValid: !!id && !!bizProductId,
});

/** These promotions, or without any ids all that run now; nothing when they did not come. */
export async function fetchPromotions(ids: string[]): Promise<Promotion[] | undefined> {
  const reply = await rest.postData<PromotionRecord[] | null>({
    url: router.HTTP_PRODUCT_LOADALLPROMOTIONS,
    params: ids,
    isRead: true,
    error: showError,
  });
  return (
    reply &&
    (reply.data ?? []).map(({ promotionId, promotionName, products }) => ({
      id: promotionId,
      name: promotionName,
      products: (products ?? []).map(toProduct),
    }))
  );
}

const PAGE_SIZE = 18;

/** A page of a promotion's products. The server doesn't say how many there are: after a full page, others may follow. */
export async function fetchPromoted(promotionId: string, page: number): Promise<ListPage<Product> | undefined> {
  const reply = await rest.getJSON<{ content?: PromotedProduct[] | null } | null>({
    url: format(router.HTTP_PRODUCT_GETPROMOTIONDETAIL, promotionId),
    params: { pagesize: PAGE_SIZE, pageindex: page },
    isAwaited: page === 1,
    error: showError,
  });
  if (!reply) return undefined;
  const rows = (reply.data?.content ?? []).map(toProduct);
  const known = (page - 1) * PAGE_SIZE + rows.length;
  return { rows, total: rows.length === PAGE_SIZE ? known + 1 : known };
}

export const openPromotion = ({ id, name }: Promotion) =>
  open(`pages/promotionDetail.html?${new URLSearchParams({ promotionId: `${id}`, promotionName: name })}`);
