/** The cards in people's wallets, and their preferences there. */
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { PlainObject } from '@/core/util/objects';
import { partOf, type Row } from '../records';
import type { Brand } from './brands/brand';
import { CUSTOM_CARD, ORVIK_ID } from './cardMasters';
import type { Holding } from './holdings';
import { DAY, iso, worldId } from './ids';
import { digits, memberNumber } from './numbers';
import { currency, signupSteps } from './programmes/paid';
import { welcomeOffer } from './programmes/registration';

interface Holder {
  id: string;
  /** Begins what the ids of the person's records are made of. */
  seed: string;
  name: string;
  /** Else a brand has sent the card to somebody who has not signed in yet. */
  isMember: boolean;
  /** What brands were told at their registrations. */
  answers?: PlainObject;
}

const flowOf = (brand: Brand, isMember: boolean) => {
  const steps = signupSteps(brand);
  return { flow: { steps, at: isMember ? steps.length - 1 : 0 } };
};

export function brandCard(
  { id: personId, seed, name, isMember, answers }: Holder,
  holding: Omit<Holding, 'brand'> & { brand: string },
  brand: Brand,
  index: number,
  today: number,
): Row {
  const further = holding.name ? [holding.name] : [];
  const number = memberNumber([seed, holding.brand, ...further].join(' '), brand.barcode, brand.numberFormat);
  const joined = iso(today - (40 + index * 37) * DAY);
  const card = {
    id: worldId('card', seed, holding.brand, ...further),
    _model: 'card',
    masterId: worldId('cardmaster', holding.brand),
    personId,
    number,
    ...(brand.barcode !== BarcodeType.NONE && { barcode: number }),
    barcodeType: brand.barcode,
    displayName: name,
    state: isMember ? 'active' : 'pending',
    preIssued: !isMember,
    imageIndex: 0,
    startTime: joined,
    ...(holding.brand === 'aerolune' && { endTime: iso(today + 19 * DAY) }),
    when: isMember
      ? { issued: joined, notified: joined, accepted: joined, registered: joined, activated: joined }
      : { issued: joined },
    ...(brand.managed && flowOf(brand, isMember)),
    ...(brand.sells === 'giftcard' && { storedValue: { balance: 36.5, currency } }),
    _lastUsed: iso(today - index * DAY),
    ...holding.change?.(today),
  };
  if (!partOf(card, 'when').registered) return { ...card, ...welcomeOffer(holding.brand, brand) };
  return { ...card, ...(brand.managed && answers && { formData: answers }) };
}

const ownCard = (personId: string, seed: readonly string[], since: number) => ({
  id: worldId('card', ...seed),
  _model: 'card',
  personId,
  state: 'active',
  imageIndex: 0,
  startTime: iso(since),
  _lastUsed: iso(since),
});

/** The product's own card, which everybody has from the first sign-in on. */
export const memberCard = (personId: string, seed: string, since: number): Row => ({
  ...ownCard(personId, [seed, 'orvik'], since),
  masterId: ORVIK_ID,
  number: digits(`${seed} orvik`, 12),
  barcodeType: 'QRCODE',
});

export function libraryCard(personId: string, seed: string, since: number): Row {
  const number = digits(`${seed} library`, 10);
  return {
    ...ownCard(personId, [seed, 'library'], since),
    masterId: CUSTOM_CARD,
    number,
    barcode: number,
    barcodeType: 'CODE128',
    displayName: 'City Library',
    formData: { cardName: 'City Library', cardNumber: number },
    imageIndex: 2,
  };
}

export const preferences = (seed: string, country: string): Row => ({
  id: worldId('usersettings', seed),
  _model: 'usersettings',
  bioAuth: true,
  discover: { cards: true, regions: country ? [{ type: 'country', name: country, country }] : [] },
  card: { view: 'big' },
});
