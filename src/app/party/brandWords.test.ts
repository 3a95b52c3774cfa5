import { describeEngagement } from '@/cards/records/engagement';
import { deriveZarboWelcomeOffer } from '@/cards/registration/invitation/welcomeOffer';
import { toPolicyOffer } from '@/commerce/service/policy';
import { globalI18nManager } from '@/core/i18n/manager';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { toVoucherMethod } from '@/payments/service/listing';

const ja = { name: 'お茶', title: 'お茶一杯', description: 'ポットでどうぞ。' };
const offer = {
  ...{ id: 'tea', name: 'Tea', title: 'A cup of tea', description: 'By the pot.' },
  images: [{ url: 'tea.png' }],
  discount: { kind: 'fixed', value: 5, currency: 'SGD' },
  globalize: { default: 'en', t: { ja } },
} as unknown as Offer;
const card = { id: 'card', masterId: 'shop', welcomeOffer: offer } as unknown as Card;
const shop = { id: 'shop', images: [], welcomeOffer: offer } as unknown as CardMaster;

it.each<[where: string, read: () => unknown, words: object]>([
  ['among the ways to pay', () => toVoucherMethod(offer, {}), { name: ja.title }],
  ['in the bag', () => toPolicyOffer(offer), { name: ja.name, title: ja.title }],
  [
    'with a card that was sent',
    () => describeEngagement(card, shop).data.options.welcomeOffer,
    { name: ja.name, summary: ja.description },
  ],
  ['with an invitation to join', () => deriveZarboWelcomeOffer(shop), { name: ja.name, summary: ja.description }],
])("speaks the person's language %s", async (_where, read, words) => {
  await globalI18nManager.init();
  await globalI18nManager.changeLanguage('ja');
  expect(read()).toMatchObject(words);
});
