/**
 * Somebody with 500 cards of 80 brands, and with 300 offers on one of them, for measurements and for
 * whoever wants to see what that looks like. Not part of the usual world, which every start and every
 * device would pay for.
 */
import type { Row } from '../records';
import { BRANDS, brandEntries } from './brands';
import type { Brand } from './brands/brand';
import { cardMaster, merchantId } from './cardMasters';
import { DAY, iso, startOfDay, type WorldRow, worldId } from './ids';
import { picture } from './pictures';
import { voucherRow } from './voucher';
import { brandCard, memberCard, preferences } from './wallet';

const BRAND_COUNT = 80;
const CARD_COUNT = 500;
const OFFER_COUNT = 300;
const OFFER_KINDS = ['voucher', 'discount', 'action'];

const FIRST = ['Amber', 'Bright', 'Cobble', 'Dapper', 'Ember', 'Feather', 'Gentle', 'Hazel', 'Ivory', 'Juniper'];
const SECOND = ['brook', 'field', 'gate', 'hatch', 'kettle', 'lark', 'mill', 'stone'];

export const CROWD = { personId: worldId('person', 'crowd'), mobile: '886912345679' };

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

/** One of the cards has all of them, no two alike. */
function offersOf(personId: string, today: number): Row[] {
  const brand = 'cinevane';
  return Array.from({ length: OFFER_COUNT }, (_, index) => ({
    ...voucherRow({
      id: worldId('offer', 'crowd', String(index)),
      masterId: worldId('offermaster', 'crowd', String(index)),
      merchantId: merchantId(brand),
      brand: 'Cinevane',
      personId,
      cardId: worldId('card', 'crowd', brand, String(Object.keys(BRANDS).indexOf(brand))),
      image: picture(`${brand}-hero`),
      kind: OFFER_KINDS[index % OFFER_KINDS.length] ?? 'voucher',
      title: `Evening ${index + 1}`,
      description: 'For any film, in any row, with somebody you like.',
      issuedAt: today - DAY,
      startsAt: today - DAY,
      endsAt: today + (20 + index) * DAY,
      discount: { kind: 'fixed', value: index + 1 },
    }),
    when: { issued: iso(today - DAY), notified: iso(today - DAY) },
  }));
}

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
    ...offersOf(personId, today),
  ];
  return [
    ...brands.slice(drawn.length).map(({ key, brand }) => withOwnLinks(cardMaster(key, brand))),
    ...own.map((row) => ({ owner: personId, row })),
  ];
}
