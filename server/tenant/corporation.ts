/*
 * Answers what the asker's own company says about itself. The company is taken from the asker's
 * account and not from the request, and its name comes from there too, because the seeded records
 * hold none.
 */
import { router } from '../../app/router';
import type { Corporation } from '../../records/corporation';
import { type Endpoint, get } from '../endpoints';

const address = (city: string, area: string, street: string, zipCode: string): Corporation['address'] => ({
  country: '中国',
  city,
  area,
  address: street,
  zipCode,
});

/** What the companies say about themselves, by `corpId`. Who has just registered has said nothing yet. */
export const seed = (): Record<number, Corporation | undefined> => ({
  1001: {
    taxNo: '91330104MA2CGX7T4E',
    alias: 'Hangzhou Yuanhe Beverage & Food Trading Co., Ltd.',
    contact: '400-826-1799',
    email: 'service@yuanhe.example',
    fax: '0571-86910088',
    webUrl: 'https://www.yuanhe.example',
    address: address('杭州市', '钱塘区', '下沙街道金沙大道2006号浙商智谷3幢1201室', '310018'),
  },
  1002: { taxNo: '91330109MA2KD0UH3R', contact: '400-118-5520', email: 'hello@norvale.example' },
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETCORPRATION, ({ world, asker }) => {
    const { corpId, corpName } = asker.account.user;
    // Spreading undefined adds nothing, so a company without a record gets an answer with its name
    // alone.
    return { name: corpName, ...world.corporation[corpId!] };
  }),
];
