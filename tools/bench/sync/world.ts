/** Ten thousand records, as much as a wallet of years: the invented world's, many times over. */
import { type WorldRow, worldId } from '../../backend/world/ids';
import { personId } from '../../backend/world/people';
import { buildWorld, type World } from '../../backend/world/world';
import { COUNTS } from './counts';

export const OWNER = personId('mira');

/** The record itself in the first round, then copies with ids of their own at every depth. */
function copyOf({ row, owner }: WorldRow, round: number): WorldRow {
  if (round === 0) return { row, owner };
  const text = JSON.stringify(row).replace(/"id":"(\w+)"/g, (_, id) => `"id":"${worldId(id, String(round))}"`);
  return { owner, row: JSON.parse(text) };
}

/** What reaches this person's phone: nothing deleted, and none of the news for some countries only. */
const arrives = ({ row, owner }: WorldRow): boolean =>
  (owner === null || owner === OWNER) && !row.deletedAt && !Array.isArray(row.countries);

export function manyRecords(): World {
  const world = buildWorld().filter(arrives);
  const copiesOf = (model: string, count: number): WorldRow[] => {
    const originals = world.filter(({ row }) => row._model === model);
    return Array.from({ length: count }, (_, index) => {
      const original = originals[index % originals.length];
      if (!original) throw new Error(`No ${model} in the world`);
      return copyOf(original, Math.floor(index / originals.length));
    });
  };
  const copies = Object.entries(COUNTS).flatMap(([model, count]) => copiesOf(model, count));
  // Stores travel with the lists that name them, and lists with the person's cards.
  const places = copies.filter(({ row }) => row._model === 'place').map(({ row }) => row.id);
  const lists = copies.filter(({ row }) => row._model === 'placelist');
  const share = Math.ceil(places.length / lists.length);
  const [card] = copies.filter(({ row }) => row._model === 'card');
  for (const [index, { row }] of lists.entries()) {
    Object.assign(row, { masterIds: [card?.row.masterId], ids: places.slice(index * share, (index + 1) * share) });
  }
  return [...world.filter(({ row }) => row._model === 'account' || row._model === 'person'), ...copies];
}
