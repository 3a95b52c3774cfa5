/** The states in which people hold their cards, beyond the usual one. */
import type { PlainObject } from '@/core/util/objects';
import type { BrandKey } from './brands';
import { DAY, iso, worldId } from './ids';

export interface Holding {
  brand: BrandKey;
  /** Tells a further card of the brand from the first. */
  name?: string;
  change?: (today: number) => PlainObject;
  /** What the card's token says of who holds it. */
  holder?: PlainObject;
}

const sent = (today: number) => ({ issued: iso(today - 3 * DAY), notified: iso(today - 2 * DAY) });

export const pinned = (today: number): PlainObject => ({
  tags: { system: [], user: [`top:${today - DAY}`], category: [], keyword: [] },
});

export const hidden = (today: number): PlainObject => ({ hiddenAt: iso(today - 9 * DAY) });

export const ended = (today: number): PlainObject => ({ endTime: iso(today - 5 * DAY) });

/** Sent by the brand, and neither accepted nor declined. */
export const invited = (today: number): PlainObject => ({
  state: 'pending',
  when: sent(today),
  flow: { steps: ['register', 'done'], at: 0 },
});

export const accepted = (today: number): PlainObject => ({
  ...invited(today),
  when: { ...sent(today), accepted: iso(today - DAY) },
});

export const toPay = (today: number): PlainObject => ({
  state: 'pending',
  when: sent(today),
  flow: { steps: ['payment', 'register', 'done'], at: 0 },
});

/** Bought as a gift that is still to be given. */
export const toGive =
  (step: 'share' | 'shareoruse') =>
  (today: number): PlainObject => ({
    when: { ...sent(today), paid: iso(today - 3 * DAY) },
    flow: { steps: ['payment', step, 'done'], at: 1 },
    shareModes: ['transfer'],
  });

/** With money on it. */
export const loaded = (): PlainObject => ({
  storedValue: { balance: 25, currency: { code: 'SGD', symbol: 'S$', precision: 2 } },
});

/** Of use only in an app that nobody has yet. */
export const outdated = (): PlainObject => ({ minAppVersion: '99.0.0' });

interface Gift {
  /** Keys and names of the people of the world. */
  from: readonly [key: string, name: string];
  to: readonly [key: string, name: string, mobile: string];
  brand: BrandKey;
  mode: 'invite' | 'transfer';
}

const KENJI_TO_NOOR: Gift = {
  from: ['kenji', 'Kenji Arai'],
  to: ['noor', 'Noor Aziz', '60123456789'],
  brand: 'umaroku',
  mode: 'invite',
};
const PRIYA_TO_NOOR: Gift = { ...KENJI_TO_NOOR, from: ['priya', 'Priya Raman'], brand: 'pixelyard', mode: 'transfer' };

const giftId = ({ from, to, brand }: Gift): string => worldId('sharing', from[0], to[0], brand);

const given =
  (gift: Gift) =>
  (today: number): PlainObject => {
    const [key, name, mobile] = gift.to;
    const sharing = {
      id: giftId(gift),
      sourceType: 'card',
      sourceId: worldId('card', gift.from[0], gift.brand),
      generation: 0,
      mode: gift.mode,
      recipient: { personId: worldId('person', key), name, mobile },
      when: {},
      createdAt: iso(today - 2 * DAY),
    };
    return { sharings: [sharing], shareModes: [gift.mode] };
  };

const received =
  (gift: Gift) =>
  (today: number): PlainObject => {
    const [key, name] = gift.from;
    const id = giftId(gift);
    return {
      ...invited(today),
      sharer: { id, sharingId: id, personId: worldId('person', key), name, mode: gift.mode },
    };
  };

/** Kenji has invited Noor to his ramen bar, and keeps his card. */
export const inviting = given(KENJI_TO_NOOR);
export const invitedByKenji = received(KENJI_TO_NOOR);

/** Priya gives Noor a gift card, which is still on its way. */
export const passingOn = (today: number): PlainObject => ({
  ...toGive('share')(today),
  ...given(PRIYA_TO_NOOR)(today),
  state: 'transferring',
});
export const giftOfPriya = (today: number): PlainObject => ({
  ...received(PRIYA_TO_NOOR)(today),
  flow: { steps: ['done'], at: 0 },
});
