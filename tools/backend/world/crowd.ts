/**
 * Somebody with 500 cards of 80 brands, for measurements and for whoever wants to see what that
 * looks like. Not part of the usual world, which every start and every device would pay for.
 */
import { brandEntries } from './brands';
import type { Brand } from './brands/brand';
import { cardMaster } from './cardMasters';
import { DAY, iso, startOfDay, type WorldRow, worldId } from './ids';
import { brandCard, memberCard, preferences } from './wallet';

const BRAND_COUNT = 80;
const CARD_COUNT = 500;

const FIRST = ['Amber', 'Bright', 'Cobble', 'Dapper', 'Ember', 'Feather', 'Gentle', 'Hazel', 'Ivory', 'Juniper'];
const SECOND = ['brook', 'field', 'gate', 'hatch', 'kettle', 'lark', 'mill', 'stone'];

export const CROWD = { personId: worldId('person', 'crowd'), mobile: '886912345678' };

/** A brand more, with the pictures of a drawn one. */
function likeDrawn(key: string, brand: Brand, index: number): Brand {
  const name = `${FIRST[index % FIRST.length]}${SECOND[Math.floor(index / FIRST.length) % SECOND.length]}`;
  return { ...brand, name, programme: `${name} Club`, art: brand.art ?? key, faces: brand.faces ?? [key] };
}

/** Under links of its own, so that a device loads and keeps as many pictures as of brands that differ. */
const withOwnLinks = ({ row, owner }: WorldRow): WorldRow => ({
  owner,
  row: JSON.parse(JSON.stringify(row).replaceAll('.webp', `.webp?brand=${row.id}`)),
});

const repeated = <Item>(items: readonly Item[], count: number): Item[] =>
  Array.from({ length: Math.ceil(count / items.length) }, () => items)
    .flat()
    .slice(0, count);

export function crowd(now = Date.now()): WorldRow[] {
  const today = startOfDay(now);
  const { personId, mobile } = CROWD;
  const drawn = brandEntries();
  const brands = repeated(drawn, BRAND_COUNT).map(([key, brand], index) =>
    index < drawn.length ? { key, brand } : { key: `further-${index}`, brand: likeDrawn(key, brand, index) },
  );
  const holder = { id: personId, seed: 'crowd', name: 'Wei Lin', isMember: true };
  const cards = repeated(brands, CARD_COUNT).map(({ key, brand }, index) =>
    brandCard(holder, { brand: key, name: String(index) }, brand, index, today),
  );
  const phone = { id: worldId('phone', 'crowd'), fullNumber: mobile, number: mobile, type: 'mobile', valid: true };
  const person = { givenName: 'Wei', familyName: 'Lin', phoneList: [phone], addressList: [] };
  const own = [
    { id: worldId('account', 'crowd'), _model: 'account', personId, mobile },
    { ...person, id: personId, _model: 'person', registeredAt: iso(today - DAY) },
    memberCard(personId, 'crowd', today),
    preferences('crowd', 'TW'),
    ...cards,
  ];
  return [
    ...brands.slice(drawn.length).map(({ key, brand }) => withOwnLinks(cardMaster(key, brand))),
    ...own.map((row) => ({ owner: personId, row })),
  ];
}
