import { getSearchAddress } from './searchAddress';
import { getSuggestAddress, readSuggestions } from './suggestions';

const SHOP = 'https://shop.test/search';

it.each([
  ['M&M  red', { url: `${SHOP}?q={{query}}` }, `${SHOP}?q=M%26M+red`],
  [
    'M&M red',
    { url: SHOP, qs: { q: '{{query}}', sort: ['new'], page: { size: 5 } } },
    `${SHOP}?q=M%26M+red&sort%5B0%5D=new&page%5Bsize%5D=5`,
  ],
  [' ', { url: `${SHOP}?q={{query}}` }, null],
  ['red', { url: 'javascript:{{query}}' }, null],
  ['red', { url: 'https:// shop.test', qs: { q: '{{query}}' } }, null],
  ['red', undefined, null],
])('looks for %j by %j at %s', (typed, settings, address) => {
  expect(getSearchAddress({ default: settings }, typed)).toBe(address);
});

it('asks the shop for suggestions, of one vendor where the brand shares the shop', () => {
  const config = { url: `${SHOP}/`, suggest: { vendorFilter: ' Acme ' } };
  const address = getSuggestAddress(config, 'red shoes ');
  expect(address).toEqual({
    url: `${SHOP}/suggest.json?q=red%20shoes%20Acme&resources[type]=product,query&resources[limit]=10`,
    origin: 'https://shop.test',
  });
  const product = (title: string, vendor: string, url = 'products/x') => ({ title, vendor, url, price: 12 });
  const products = [product('Red', 'ACME'), product('Blue', 'Other'), { title: 'Nowhere', vendor: 'acme' }, null];
  const queries = [{ text: 'red boots', url: 'https://other.test/boots' }, { text: 5 }];
  const body = JSON.stringify({ resources: { results: { products, queries } } });
  expect(readSuggestions(body, config, 'https://shop.test')).toEqual({
    products: [{ title: 'Red', url: 'https://shop.test/products/x', vendor: 'ACME', price: '12' }],
    queries: [{ text: 'red boots', url: 'https://other.test/boots' }],
    collections: [],
  });
  expect([{}, { suggest: {} }].map((none) => getSuggestAddress(none, 'red'))).toEqual([null, null]);
});
