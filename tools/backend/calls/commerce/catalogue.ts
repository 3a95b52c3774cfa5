/** What the brands' shops answer about their products. */
import { objectsIn } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../../call';
import type { Row } from '../../records';

export const catalogue = ({ records }: Peer): Row[] =>
  records.all('product').flatMap(({ row }) => (row.deletedAt ? [] : [row]));

/** So many a counter makes while the others wait, and so long it takes for each one more. */
const AT_ONCE = 8;
const EACH_MS = 3 * 60_000;

const textsIn = (list: unknown): string[] => (Array.isArray(list) ? list.map(String) : []);

export const shopCalls: Handlers = {
  'Cards.fulfillmentsAvailability': (call: Call) => {
    const pieces = objectsIn(call.fields.items).reduce((sum, { quantity }) => sum + Number(quantity), 0);
    const wait = Math.max(0, pieces - AT_ONCE) * EACH_MS;
    const startTime = new Date(Date.parse(call.requiredText('from')) + wait).toISOString();
    return { busy: wait > 0, first: { startTime } };
  },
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
