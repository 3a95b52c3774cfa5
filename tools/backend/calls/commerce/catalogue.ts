/** What the brands' shops answer about their products. */
import type { Call, Handlers, Peer } from '../../call';
import type { Row } from '../../records';

export const catalogue = ({ records }: Peer): Row[] =>
  records.all('product').flatMap(({ row }) => (row.deletedAt ? [] : [row]));

const textsIn = (list: unknown): string[] => (Array.isArray(list) ? list.map(String) : []);

export const shopCalls: Handlers = {
  'Shop.search': (call: Call, peer: Peer) => {
    const query = call.requiredText('query').toLowerCase();
    const merchant = call.text('merchantId');
    const found = catalogue(peer).filter(({ id, title, merchantId }) =>
      id === query ? true : merchantId === merchant && (query === '*' || String(title).toLowerCase().includes(query)),
    );
    return { products: found };
  },
  'Shop.searchCategories': (call, peer) => {
    const wanted = textsIn(call.fields.categories);
    return { products: catalogue(peer).filter(({ category }) => wanted.includes(String(category))) };
  },
  'Product.lookup.variant': (call, peer) => {
    const ids = textsIn(call.fields.ids);
    return catalogue(peer)
      .filter(({ variantId, sku }) => ids.includes(String(variantId)) || ids.includes(String(sku)))
      .map(({ inventory, ...product }) => ({ ...product, remain: inventory }));
  },
};
