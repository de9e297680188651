import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { withoutNulls } from '../../../records/absent';
import type { Product } from '../../../records/product';
import { toast } from '../../../services/ui';

export interface Banner {
  id: number;
  imageUrl: string;
  /** 1: a link, 2: promotions. */
  carouselType?: number;
  redirectUrl?: string;
  memo?: string;
}

export interface Notice {
  id: number;
  title: string;
  url?: string;
  noticeType?: string;
}

const error = ({ message }: { message?: string }) => toast(message, 'error');

export async function fetchCarousel(): Promise<Banner[]> {
  const reply = await rest.getJSON<Banner[] | null>({ url: router.HTTP_AGENT_GETCORPADIMAGES, error });
  return reply?.data ?? [];
}

/** Adverts stand in two places of the home screen. */
export async function fetchAdverts(advertisementPlace: 1 | 2): Promise<Banner[]> {
  const url = router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST;
  const reply = await rest.getJSON<Banner[] | null>({ url, params: { advertisementPlace }, error });
  return reply?.data ?? [];
}

/** The promotions behind a banner. */
export async function fetchPromotionIds(banner: Banner): Promise<number[]> {
  const path = banner.carouselType
    ? router.HTTP_PRODUCT_CAROUSELIMAGEPROMOTION
    : router.HTTP_PRODUCT_ADVERTISEMENTIMAGEPROMOTION;
  const reply = await rest.getJSON<number[] | null>({ url: format(path, banner.id), error });
  return reply?.data ?? [];
}

export async function fetchNotices(): Promise<{ rows: Notice[]; total: number }> {
  const reply = await rest.postData<{ content?: Notice[]; totalElements?: number } | null>({
    url: router.HTTP_AGENT_GETAGENTNOTICES,
    params: { conditions: [], pager: { pageIndex: 1, pageSize: 7 } },
  });
  return { rows: reply?.data?.content ?? [], total: reply?.data?.totalElements ?? 0 };
}

/** The first dozen of all products, or of those that the supplier recommends. */
export async function fetchProducts(recommended: boolean): Promise<Product[] | undefined> {
  const reply = await rest.getJSON<{ data?: Product[] } | null>({
    url: recommended ? router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS : router.HTTP_PRODUCT_GETMUPPRODUCTS,
    params: { pageIndex: 1, pageSize: 12, needPrice: recommended ? undefined : true },
  });
  return reply && (withoutNulls(reply.data?.data) ?? []);
}
