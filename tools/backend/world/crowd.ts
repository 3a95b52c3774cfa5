/**
 * Somebody with 500 cards of 80 brands, for measurements and for whoever wants to see what that
 * looks like. Not part of the usual world, which every start and every device would pay for.
 */
import { type BrandKey, brandEntries } from './brands';
import type { Brand } from './brands/brand';
import { cardMaster } from './cardMasters';
import { DAY, iso, startOfDay, type WorldRow, worldId } from './ids';
import { brandCard, memberCard, preferences } from './wallet';

const BRAND_COUNT = 80;
const CARD_COUNT = 500;

const FIRST = ['Amber', 'Bright', 'Cobble', 'Dapper', 'Ember', 'Feather', 'Gentle', 'Hazel', 'Ivory', 'Juniper'];
const SECOND = ['brook', 'field', 'gate', 'hatch', 'kettle', 'lark', 'mill', 'stone'];

export const CROWD = { personId: worldId('person', 'crowd'), mobile: '886912345678' };

/** Borrows the pictures of the drawn brands, under links of its own: a device loads as many as of 80 brands. */
function furtherBrand(key: string, index: number, brand: Brand): WorldRow {
  const name = `${FIRST[index % FIRST.length]}${SECOND[index % SECOND.length]}`;
  const like = { ...brand, name, programme: `${name} Club`, art: brand.art ?? key, faces: brand.faces ?? [key] };
  const { row, owner } = cardMaster(`further-${index}`, like);
  return { owner, row: JSON.parse(JSON.stringify(row).replaceAll('.webp', `.webp?brand=${index}`)) };
}

export function crowd(now = Date.now()): WorldRow[] {
  const today = startOfDay(now);
  const { personId, mobile } = CROWD;
  const drawn = brandEntries();
  const all = Array.from({ length: Math.ceil(BRAND_COUNT / drawn.length) }, () => drawn)
    .flat()
    .slice(0, BRAND_COUNT)
    .map(([key, brand]: [BrandKey, Brand], index) => ({ key, brand, index, isFurther: index >= drawn.length }));
  const holder = { id: personId, seed: 'crowd', name: 'Wei Lin', isMember: true };
  const cards = Array.from({ length: CARD_COUNT / BRAND_COUNT + 1 }, (_, round) =>
    all.map(({ key, brand, index, isFurther }) => {
      const holding = { brand: isFurther ? `further-${index}` : key, name: `card ${round}` };
      return brandCard(holder, holding, brand, round * BRAND_COUNT + index, today);
    }),
  );
  const person = {
    id: personId,
    _model: 'person',
    givenName: 'Wei',
    familyName: 'Lin',
    registeredAt: iso(today - DAY),
  };
  const phoneList = [
    { id: worldId('phone', 'crowd'), fullNumber: mobile, number: mobile, type: 'mobile', valid: true },
  ];
  const own = [
    { id: worldId('account', 'crowd'), _model: 'account', personId, mobile },
    { ...person, phoneList, addressList: [] },
    memberCard(personId, 'crowd', today),
    preferences('crowd', 'TW'),
    ...cards.flat().slice(0, CARD_COUNT),
  ];
  return [
    ...all.flatMap(({ key, brand, index, isFurther }) => (isFurther ? [furtherBrand(key, index, brand)] : [])),
    ...own.map((row) => ({ owner: personId, row })),
  ];
}
