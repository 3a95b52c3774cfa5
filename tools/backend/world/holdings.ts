/** The states in which people hold their cards, beyond the usual one. */
import type { PlainObject } from '@/core/util/objects';
import type { BrandKey } from './brands';
import { DAY, iso } from './ids';

export interface Holding {
  brand: BrandKey;
  /** Tells a further card of the brand from the first. */
  name?: string;
  change?: (today: number) => PlainObject;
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

/** Of use only in an app that nobody has yet. */
export const outdated = (): PlainObject => ({ minAppVersion: '99.0.0' });
