import { AppError } from '@/core/errors/appError';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { Bag } from '../bag';
import { checkOut, tellOfFailure } from './order/checkout';

beforeAll(() => globalI18nManager.init());
beforeEach(() => OverlayManager.clear());

const bagOf = (quantity: number) =>
  new Bag({ cardId: 'card', items: [{ id: 'tea', title: 'Tea', quantity }], currency: { code: 'SGD' } });

it.each([
  { what: 'has ordered', isOrdered: true, left: null, message: /^Your order is in/ },
  { what: 'has ordered some of', isOrdered: false, left: bagOf(1), message: /^Your bag has changed/ },
  { what: 'has emptied', isOrdered: false, left: null, message: /^Your bag has changed/ },
])('says that another phone $what the bag that somebody wants to order', async ({ isOrdered, left, message }) => {
  const bags = { hearOfOrders: async () => undefined, isOrdered: async () => isOrdered };
  const order = { bags, shown: bagOf(2), reread: async () => left } as never;
  const refused = new AppError({ code: 'order_price_mismatch' });
  for (const work of [() => checkOut(order), () => tellOfFailure(refused, order, () => undefined)]) {
    expect(await work()).toBeUndefined();
    expect(OverlayManager.getItems()).toMatchObject([{ props: { message: expect.stringMatching(message) } }]);
    OverlayManager.clear();
  }
});

it('asks for patience while an order is on its way, and calls nothing wrong', async () => {
  await tellOfFailure(new AppError({ code: 'bag_locked' }), {} as never, () => undefined);
  expect(standIns.shownAlerts).toEqual([]);
  expect(OverlayManager.getItems()).toMatchObject([
    { props: { message: 'Your bag is being checked out. One moment, please.' } },
  ]);
});
