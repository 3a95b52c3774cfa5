import type { Page } from 'playwright-core';
import { objectsIn } from '@/core/util/objects';
import { partOf } from '../../tools/backend/records';
import { type PersonKey, personId } from '../../tools/backend/world/people';
import type { Journey } from './journey';

/** The person was told of all offers, tickets and stamps that they have: none of them comes up by itself. */
export function hasHeardAll({ backend: { records } }: Journey, person: PersonKey): void {
  const owner = personId(person);
  const notified = new Date().toISOString();
  for (const offer of records.live('offer', owner)) {
    records.put({ id: offer.id, _model: 'offer', when: { ...partOf(offer, 'when'), notified } }, owner);
  }
  for (const { id, transactions } of records.live('reward', owner)) {
    const told = objectsIn(transactions).map((stamp) => ({ notifiedAt: notified, ...stamp }));
    records.put({ id, _model: 'reward', transactions: told }, owner);
  }
}

/** The phone lies in a pocket for a moment, and hears the news when it comes out. */
export const lookAway = (page: Page): Promise<void> =>
  page.evaluate(() => {
    orvikDevice?.sendToBackground();
    orvikDevice?.bringToForeground();
  });
