import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { startTestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../../tools/backend/world/people';
import {
  getProduct,
  getProductsByCategory,
  getVariantPrice,
  isVariantInStock,
  lookupByVariant,
  searchProducts,
} from './products';

async function openShop(answer?: unknown) {
  const remote = await startTestRemote(answer === undefined ? {} : { handlers: { 'Shop.search': () => answer } });
  await remote.signIn(personId('mira'));
  return remote;
}

it('finds products by words, category and id, and what is left of their variants', async () => {
  const { backend } = await openShop();
  const [espresso] = await getProductsByCategory(' coffee ');
  expect(espresso).toMatchObject({ title: 'Espresso', unitPrice: 3.6, merchantId: expect.any(String) });
  expect(await searchProducts(' flat ', espresso?.merchantId)).toMatchObject([{ title: 'Flat white' }]);
  expect(await getProduct(espresso?.id ?? '')).toEqual(espresso);
  expect(await getProduct('nothing')).toBeNull();
  expect(await lookupByVariant(['ryecookie'], 'beans')).toMatchObject([{ variantId: 'ryecookie', remain: 3 }]);
  expect(await lookupByVariant([])).toEqual([]);
  expect(backend.received('Product.lookup.variant')).toHaveLength(1);
});

it('says when a shop is asked, and what comes of it', async () => {
  await openShop();
  const heard: unknown[] = [];
  const names = Object.values(Events).filter((event) => event.startsWith('product.'));
  const releases = names.map((event) => bus.on<string>(event, (facts) => heard.push([event, facts])));
  await searchProducts(' flat ');
  await getProduct('nothing');
  await searchProducts(' ').catch(() => undefined);
  for (const release of releases) release();
  expect(heard).toEqual([
    ['product.search.started', { query: ' flat ' }],
    ['product.search.completed', { query: ' flat ', resultCount: 0 }],
    ['product.get.started', { productId: 'nothing' }],
    ['product.not.found', { productId: 'nothing' }],
    ['product.search.failed', { query: ' ', error: 'Search query is required' }],
  ]);
});

it('knows what a variant costs and whether there is enough of it', () => {
  const tea = { id: 't', title: 'Tea', unitPrice: 3, category: '', images: [], tags: [] };
  const product = { ...tea, variants: [{ id: 'green', price: 4, inventory: '2' }] };
  expect(['green', 'black'].map((id) => getVariantPrice(product, id))).toEqual([4, 3]);
  expect([2, 3].map((quantity) => isVariantInStock(product, 'green', quantity))).toEqual([true, false]);
  expect(isVariantInStock(product, 'black', 0)).toBe(false);
});

it('takes nothing for sold out or free whose numbers a shop writes as texts', async () => {
  const stock = [{ variantId: 'green', remain: '2', price: '4.5' }];
  const remote = await startTestRemote({ handlers: { 'Product.lookup.variant': () => stock } });
  await remote.signIn(personId('mira'));
  expect(await lookupByVariant(['green'])).toMatchObject([{ remain: 2, unitPrice: 4.5 }]);
});

it.each<[string, unknown, readonly object[]]>([
  ['a list', [{ name: 'Tea', price: 3 }], [{ title: 'Tea', unitPrice: 3, category: 'uncategorized', images: [] }]],
  [
    'data',
    { data: [{ productId: 'p', title: 'Tea', unitPrice: 0, price: 3, tags: null }] },
    [{ id: 'p', unitPrice: 0 }],
  ],
  ['something else', { data: {} }, []],
])('reads shops that answer with %s', async (_case, answer, products) => {
  await openShop(answer);
  expect(await searchProducts('tea')).toMatchObject(products);
});

it('refuses an empty question, and an answer that makes no sense', async () => {
  const { backend } = await openShop([null]);
  await expect(searchProducts('  ')).rejects.toMatchObject({ code: 'validation_required' });
  expect(backend.received('Shop.search')).toEqual([]);
  await expect(searchProducts('tea')).rejects.toMatchObject({ code: 'validation_format' });
});
