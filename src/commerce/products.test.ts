import { startTestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../tools/backend/world/people';
import { getProduct, getProductsByCategory, lookupByVariant, searchProducts } from './products';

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
