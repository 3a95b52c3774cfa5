import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { startTestRemote } from '@/remote/testing/testRemote';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { merchantId } from '../../tools/backend/world/cardMasters';
import { personId } from '../../tools/backend/world/people';
import { ProductWidget, ShopWidget } from './shopWidgets';

const PAGE = 'https://needlegroove.test';
const MENU = { key: 'menu', kind: 'web', param: { uri: PAGE } };
const COUNTER = { key: 'counter', kind: 'applet', applet: { key: 'a', body: { uri: PAGE, param: { bag: true } } } };
const cardMaster = { id: 'm1', merchantId: merchantId('needlegroove'), widgets: [MENU, COUNTER] };
const card = { id: 'c1', masterId: 'm1', widgets: [] };

beforeAll(() => globalI18nManager.init());

it.each([
  { param: { category: 'vinyl' }, label: '3 Products' },
  { param: { query: 'brush' }, label: '1 Product' },
])('shows products once there are any, and how many: $label', async ({ param, label }) => {
  await (await startTestRemote()).signIn(personId('priya'));
  const { widget } = await buildWidget(ProductWidget, { kind: 'product', param }, {}, { card, cardMaster });
  expect(widget.visible).toBe(false);
  await until(() => widget.visible);
  expect(widget.label).toBe(label);
});

const buildShop = (master: PlainObject) =>
  buildWidget(ShopWidget, { kind: 'shop' }, {}, { card, cardMaster: { ...cardMaster, ...master } });

it('counts what a shop sells, and stays also when nobody can tell', async () => {
  const { backend, signIn } = await startTestRemote();
  await signIn(personId('priya'));
  const { widget: shop } = await buildShop({});
  await shop.preload();
  await until(() => shop.badge !== null);
  expect(shop.badge).toMatchObject({ valid: 5 });

  backend.faults.add({ call: 'Shop.search', fault: { kind: 'status', status: 422 } });
  const { widget: other } = await buildShop({});
  await other.preload();
  await until(() => backend.received('Shop.search').length > 1);
  expect(await other.qualify()).toBe(true);
});

it('leads to where the card sells, and has no place on a card that sells nothing', async () => {
  const { widget, heard } = await buildShop({});
  await widget.onPress();
  expect(heard(Events.WIDGET_OPEN_REQUESTED)).toEqual([{ cardId: 'c1', widgetKey: 'counter' }]);
  expect(await (await buildShop({ widgets: [MENU] })).widget.qualify()).toBe(false);
});
