/** What the codes on tables do. The server knows that, too. */
import type { PlainObject } from '@/core/util/objects';
import type { BrandKey } from './brands';
import { masterId, placeListId } from './cardMasters';
import { places } from './places';

export function storeOf(brand: BrandKey): string {
  const list = places().find(({ row }) => row.id === placeListId(brand));
  return Array.isArray(list?.row.ids) ? String(list.row.ids[0]) : '';
}

/** What somebody sits at, and for how many minutes. */
export function table(brand: BrandKey, number: number, ttl = 120) {
  const spot = {
    placeId: storeOf(brand),
    type: 'table',
    name: `Table ${number}`,
    resourceId: `${brand}-table-${number}`,
    position: [{ key: 'table', label: 'Table', value: number }],
    ttl,
  };
  return { spot, type: 'dinein', cardMasterIds: [masterId(brand)] };
}

const orderAt = (data: PlainObject) => ({ object: 'order', action: 'at', data });

/** By the ids that their codes carry. */
export const tableCommands = () => ({
  // The card comes up, and the menu on it.
  'umaroku-12': orderAt({
    ...table('umaroku', 12),
    nav: [{ card: { masterId: masterId('umaroku') } }, { lunch: true }],
  }),
  'umaroku-14': orderAt(table('umaroku', 14)),
  'umaroku-15': orderAt(table('umaroku', 15, 1)),
  'morrowbean-3': orderAt(table('morrowbean', 3)),
});
