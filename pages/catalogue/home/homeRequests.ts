/*
 * Fetches what the home screen shows: pictures, notices and products. The two picture lists share
 * one shape, and a tap on such a picture leads through openPromotions to a page of its promotions.
 * Requests made here directly hand their failures to showError, so callers need only deal with a
 * missing result.
 */
import { fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { open, waitHere } from '../../../app/views';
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
  // A missing reply stays undefined, while a reply with null data becomes an empty list, so a
  // caller can tell the two apart.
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
  const reply = await waitHere(
    rest.getJSON<number[] | null>({ url: format(path, banner.id), error: showError, isAwaited: true }),
  );
  // Covers a missing reply, null data and an empty list alike: no page opens then.
  if (!reply?.data?.length) return;
  // Ids [3, 8] travel as the one value "3,8". URLSearchParams escapes the picture's address, whose
  // own "?" or "&" would otherwise break up the query.
  const query = new URLSearchParams({ ids: reply.data.join(), title: banner.memo ?? '', imgUrl: banner.imageUrl });
  await open(`pages/brandPromotion.html?${query}`);
}

export const fetchNotices = () =>
  fetchRows<Notice>({ url: router.HTTP_AGENT_GETAGENTNOTICES, conditions: [], pageSize: 7 });

/** The first dozen of all products, or of those that the supplier recommends. */
export const fetchProducts = (recommended: boolean) =>
  fetchRows<Product>({
    url: recommended ? router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS : router.HTTP_PRODUCT_GETMUPPRODUCTS,
    params: { needPrice: recommended ? undefined : true },
    pageSize: 12,
    quiet: true,
  });
