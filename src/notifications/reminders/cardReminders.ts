import { translate } from '@/core/i18n/translate';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { reminderIds } from './ids';
import { type Candidate, onDay, type Preference, resolveNotifImagePath, spread, TEN_AM } from './reminder';

export type RemindedCard = Pick<Card, 'id' | 'masterId' | 'endTime'> & {
  readonly imageIndex?: number | null;
  readonly cardImage?: { readonly front?: string | null } | null;
  readonly when?: Partial<NonNullable<Card['when']>> | null;
  readonly flow?: Card['flow'] | null;
};
export type Brand = Pick<CardMaster, 'id' | 'name'> & {
  readonly images?: ReadonlyArray<{ readonly front?: string | null }> | null;
  readonly brand?: { readonly short?: string | null } | null;
  readonly options?: { readonly noExpiryReminder?: boolean | null } | null;
};

/** How many days after somebody has taken a card. */
const UNREGISTERED_AFTER = [2, 7, 30];

export const brandName = (master?: Brand): string => master?.brand?.short || master?.name || '';

/** "in 3 days" */
export const inDays = (days: number): string =>
  days === 0 ? translate('reminders.today') : translate('reminders.inDays', { count: days });

export function planCard(card: RemindedCard, master: Brand | undefined, { days, timeOfDay }: Preference): Candidate[] {
  const { id: cardId, when, flow, endTime } = card;
  const shared = {
    title: brandName(master),
    image: resolveNotifImagePath(card.cardImage?.front || master?.images?.[card.imageIndex ?? 0]?.front),
    about: { model: 'Card', ids: [cardId], cardId },
    nav: { route: [{ card: { id: cardId } }] },
  } as const;
  const accepted = when?.accepted;
  if (accepted && !when.registered && flow?.steps?.includes(StepType.REGISTER)) {
    return UNREGISTERED_AFTER.map((count): Candidate => {
      const id = reminderIds.cardReg(cardId, count);
      const fireAt = spread(onDay(accepted, count, TEN_AM), id);
      const body = () => translate('reminders.card.registration', { count });
      return { ...shared, id, kind: 'registration', fireAt, body };
    }).filter(({ fireAt }) => !endTime || fireAt < endTime);
  }
  if (!endTime || master?.options?.noExpiryReminder || days < 0) return [];
  const id = reminderIds.cardExpiry(cardId);
  const fireAt = spread(onDay(endTime, -days, timeOfDay), id);
  if (fireAt >= endTime) return [];
  const body = () => translate('reminders.card.expiry', { when: inDays(days) });
  return [{ ...shared, id, kind: 'expiry', fireAt, body }];
}
