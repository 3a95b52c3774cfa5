/** Why a person can't get a card. The texts are codes that travel in results and errors; people read translations. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';

export const Refusal = {
  LIMIT_REACHED: 'Quantity limit reached',
  EXCLUDED: 'Excluded by policy',
  NOTHING_TO_RENEW: 'No cards eligible for renewal',
  NOTHING_TO_UPGRADE: 'No eligible cards for upgrade',
} as const;
export type Refusal = (typeof Refusal)[keyof typeof Refusal];

const TEXTS: Readonly<Record<Refusal, TranslationKey>> = {
  [Refusal.LIMIT_REACHED]: 'card.refusals.limitReached',
  [Refusal.EXCLUDED]: 'card.refusals.excluded',
  [Refusal.NOTHING_TO_RENEW]: 'card.refusals.nothingToRenew',
  [Refusal.NOTHING_TO_UPGRADE]: 'card.refusals.nothingToUpgrade',
};

export const refusalText = (reason: Refusal): string => translate(TEXTS[reason]);
