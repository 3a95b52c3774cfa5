import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { startTestRemote } from '@/remote/testing/testRemote';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { merchantId } from '../../tools/backend/world/cardMasters';
import { personId } from '../../tools/backend/world/people';
import { ProductWidget, ShopWidget } from './shopWidgets';

const cardMaster = { id: 'm1', merchantId: merchantId('needlegroove') };

beforeAll(() => globalI18nManager.init());

it.each([
  { param: { category: 'vinyl' }, label: '3 Products' },
  { param: { query: 'brush' }, label: '1 Product' },
])('shows products once there are any, and how many: $label', async ({ param, label }) => {
  await (await startTestRemote()).signIn(personId('priya'));
  const { widget } = await buildWidget(ProductWidget, { kind: 'product', param }, {}, { cardMaster });
  expect(widget.visible).toBe(false);
  await until(() => widget.visible);
  expect(widget.label).toBe(label);
});

it('counts what a shop sells, and opens it also when nobody can tell', async () => {
  const { backend, signIn } = await startTestRemote();
  await signIn(personId('priya'));
  const build = async (more: PlainObject) => (await buildWidget(ShopWidget, { kind: 'shop' }, {}, more)).widget;
  const shop = await build({ cardMaster });
  await shop.preload();
  await until(() => shop.badge !== null);
  expect(shop.badge).toMatchObject({ valid: 5 });

  backend.faults.add({ call: 'Shop.search', fault: { kind: 'status', status: 422 } });
  const other = await build({ cardMaster });
  await other.preload();
  await until(() => backend.received('Shop.search').length > 1);
  expect([await other.qualify(), await (await build({})).qualify()]).toEqual([true, false]);
});
