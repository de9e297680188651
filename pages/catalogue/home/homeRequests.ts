import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { open } from '../../../app/views';
import { withoutNulls } from '../../../records/absent';
import type { Product } from '../../../records/product';
import { showError } from '../../../services/ui';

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

export async function fetchCarousel(): Promise<Banner[] | undefined> {
  const reply = await rest.getJSON<Banner[] | null>({ url: router.HTTP_AGENT_GETCORPADIMAGES, error: showError });
  return reply && (reply.data ?? []);
}

/** Adverts stand in two places of the home screen. */
export async function fetchAdverts(advertisementPlace: 1 | 2): Promise<Banner[] | undefined> {
  const url = router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST;
  const reply = await rest.getJSON<Banner[] | null>({ url, params: { advertisementPlace }, error: showError });
  return reply && (reply.data ?? []);
}

/** Opens the promotions behind a picture, if there are any. */
export async function openPromotions(banner: Banner, of: 'carousel' | 'advert' = 'advert'): Promise<void> {
  const path =
    of === 'carousel' ? router.HTTP_PRODUCT_CAROUSELIMAGEPROMOTION : router.HTTP_PRODUCT_ADVERTISEMENTIMAGEPROMOTION;
  const reply = await rest.getJSON<number[] | null>({ url: format(path, banner.id), error: showError });
  if (!reply?.data?.length) return;
  const query = new URLSearchParams({ ids: reply.data.join(), title: banner.memo ?? '', imgUrl: banner.imageUrl });
  await open(`pages/brandPromotion.html?${query}`);
}

export async function fetchNotices(): Promise<Notice[] | undefined> {
  const reply = await rest.postData<{ content?: Notice[] } | null>({
    url: router.HTTP_AGENT_GETAGENTNOTICES,
    params: { conditions: [], pager: { pageIndex: 1, pageSize: 7 } },
  });
  return reply && (reply.data?.content ?? []);
}

/** The first dozen of all products, or of those that the supplier recommends. */
export async function fetchProducts(recommended: boolean): Promise<Product[] | undefined> {
  const reply = await rest.getJSON<{ data?: Product[] } | null>({
    url: recommended ? router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS : router.HTTP_PRODUCT_GETMUPPRODUCTS,
    params: { pageIndex: 1, pageSize: 12, needPrice: recommended ? undefined : true },
  });
  return reply && (withoutNulls(reply.data?.data) ?? []);
}
