import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { startTestShop } from '../../testing/testShop';
import { goWithoutReceipts } from '../sections/receipt';
import { checkOut } from './checkout';
import { showOrderSheet } from './OrderSheet';

jest.mock('./OrderSheet', () => ({ showOrderSheet: jest.fn() }));

beforeAll(async () => {
  await globalI18nManager.init();
  goWithoutReceipts();
});

const tea = { sku: 'tea', variantId: 'tea', title: 'Tea', unitPrice: 14, quantity: 2 };
const atCounter = { type: 'pickup', pickupType: 'store', location: { id: 'counter', name: 'Counter' } } as const;

it.each([
  { what: 'is not wanted after all', brand: 'umaroku' },
  { what: 'is refused', brand: 'morrowbean' },
] as const)(
  'takes out of the bag what another phone has ordered while an order that $what had locked it',
  async ({ brand }) => {
    const { bags, orders, cardId, personId } = await startTestShop(brand);
    await bags.addItem(cardId, 'default', tea);
    const bag = await bags.updateFulfillment(cardId, 'default', atCounter);
    const orderElsewhere = () => orders.keepOrder(cardId, { ...bag.toJSON(), id: 'elsewhere' } as never);
    jest.mocked(showOrderSheet).mockImplementation(async () => {
      await orderElsewhere();
      return 'cancelled';
    });
    const show = async () => {
      await orderElsewhere();
      return { status: 'failed', result: { error: { code: 'order_price_mismatch' } } };
    };
    const services = {
      personService: { getPersonId: () => personId },
      paymentService: { getAvailableMethods: async () => [{ type: 'card' }] },
      paymentSheet: { show },
    };
    const reread = () => bags.refresh(cardId, 'default');
    const shown = await reread();
    const order = { bags, services, shop: { brandName: 'Shop' }, origin: {}, shown, reread } as never;
    await checkOut(order).catch(() => undefined);
    await until(async () => (await bags.getBagByName(cardId, 'default'))?.items.length === 0);
  },
);
