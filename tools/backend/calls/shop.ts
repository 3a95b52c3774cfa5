/** What the one brand sells that has a shop. */
import type { Call, Handlers } from '../call';
import { merchantId } from '../world/cardMasters';
import { worldId } from '../world/ids';
import { currency } from '../world/programmes/paid';

const SHOP = merchantId('needlegroove');
const PRODUCTS: ReadonlyArray<readonly [title: string, category: string, price: number]> = [
  ['Low Tide, second pressing', 'vinyl', 34],
  ['Songs for a Slow Lift', 'vinyl', 28.5],
  ['The Lighthouse Sessions', 'vinyl', 41],
  ['Record brush', 'care', 12],
  ['Tote for twenty albums', 'bags', 19.9],
];

const rows = PRODUCTS.map(([title, category, unitPrice]) => ({
  id: worldId('product', title),
  merchantId: SHOP,
  title,
  category,
  unitPrice,
  currency: currency.code,
  inventory: 5,
}));

function search(call: Call): object {
  const query = call.requiredText('query').toLowerCase();
  const ofShop = rows.filter((row) => row.merchantId === call.text('merchantId'));
  return { products: query === '*' ? ofShop : ofShop.filter(({ title }) => title.toLowerCase().includes(query)) };
}

function searchCategories({ fields }: Call): object {
  const wanted = Array.isArray(fields.categories) ? fields.categories : [];
  return { products: rows.filter(({ category }) => wanted.includes(category)) };
}

export const shopCalls: Handlers = { 'Shop.search': search, 'Shop.searchCategories': searchCategories };
