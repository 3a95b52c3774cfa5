import { Events } from '@/core/events/catalogue';
import { getText, type PlainObject } from '@/core/util/objects';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import type { SignOnRequest } from '@/shared/signOn/events';
import type { StoreSelectorRequest } from '@/shared/ui/listener/requests';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { consumeLaunch } from '../page/launches';
import { ShopifyWidget } from './shopifyWidget';

const SHOP = 'https://shop.test/{{place.id}}';
const HARBOUR = { id: 'harbour', name: 'Harbour', external: { crm: { storeId: 's7' } } };

async function build(param: PlainObject, more: PlainObject = {}, choice: PlainObject | null = HARBOUR) {
  const bags = new BagsInMemory();
  const services = {
    bagService: bags,
    widgetDataRepository: { findByKeyAndCardId: async () => null },
    cardMasterRepository: { findById: async () => null },
    permissionRepository: {},
  };
  const fields = { kind: 'shopify', key: 'shop', label: 'Shop', param: { uri: SHOP, ...param } };
  const built = await buildWidget(ShopifyWidget, fields, services, more);
  built.bus.on(Events.WIDGET_STORE_SELECTOR_SHOW, ({ onSelect, onCancel }: StoreSelectorRequest) => {
    if (choice) onSelect?.(choice as unknown as Parameters<typeof onSelect>[0]);
    else onCancel?.();
  });
  built.bus.on(Events.NAVIGATION_REQUESTED, (request) => consumeLaunch(getText(request, 'params.launchId') ?? ''));
  return { ...built, bags };
}

it('opens the page of the store that was chosen, which the card calls as everywhere else', async () => {
  const cardMaster = { id: 'm1', widgets: [{ kind: 'place', param: { category: 'kitchen' } }] };
  const { widget, heard } = await build({ storeSelector: { category: 'shop' } }, { cardMaster });
  await widget.onPress();
  expect(heard(Events.WIDGET_STORE_SELECTOR_SHOW)).toMatchObject([{ category: 'kitchen', plural: 'places' }]);
  const params = { url: 'https://shop.test/harbour', bagName: 'default' };
  expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject([{ route: 'AppletScreen', params }]);
});

it('opens nothing when no store was chosen', async () => {
  const { widget, heard } = await build({ storeSelector: {} }, {}, null);
  await widget.onPress();
  expect([heard(Events.NAVIGATION_REQUESTED), heard(Events.WIDGET_CLOSED).length]).toEqual([[], 1]);
});

it.each([
  { why: 'of another store', location: { placeId: 'hill' }, count: 0 },
  { why: 'of this store', location: { placeId: 's7' }, count: 1 },
  { why: 'of no store', location: undefined, count: 1 },
])('keeps in the bag $count things that were put there for a visit $why', async ({ location, count }) => {
  const { widget, bags } = await build({ storeSelector: {} });
  bags.put('c1', { name: 'default', items: [{ id: 'a' }], through: { location } });
  await widget.onPress();
  expect((await bags.getBagByName('c1', 'default'))?.items).toHaveLength(count);
});

it('signs the person in while the shop opens, with their name as a text only', async () => {
  const sso = { uri: 'https://shop.test/login', script: { login: "type('{{person.givenName}}')" } };
  const person = { givenName: "O'Brien" };
  const { widget, bus, heard } = await build({ uri: 'https://shop.test', sso }, { person });
  await widget.onPress();
  const [request] = heard(Events.WIDGET_SSO_WEBVIEW_OPEN) as SignOnRequest[];
  expect(request).toMatchObject({ injectJS: "type('O\\'Brien')", successUri: 'https://shop.test', timeout: 5000 });
  expect(heard(Events.NAVIGATION_REQUESTED)).toHaveLength(1);
  bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId: widget.id });
});
