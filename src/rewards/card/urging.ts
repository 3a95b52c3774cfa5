/** What is still to be done for a reward, and why it is worth it. */
import type { Translate } from '@/core/i18n/translate';

interface Missing {
  readonly stamps: number;
  /** What the stamps are collected for. */
  readonly name: string;
  /** What one stamp costs, and all that are missing; nothing where they aren't given for money. */
  readonly amount?: string;
  readonly spend?: string;
}

export function urgeOn({ stamps, name, amount, spend }: Missing, t: Translate): { title: string; subtitle: string } {
  const subtitle = t('rewards.card.upsellStampsToGo', { count: stamps });
  if (stamps === 1) {
    const title = t('rewards.card.upsellNextVisit', { name });
    return { title, subtitle: amount ? t('rewards.card.upsellSpendFinal', { amount }) : subtitle };
  }
  if (stamps === 2) {
    const title = spend ? t('rewards.card.upsellAwayFrom', { spend, name }) : t('rewards.card.upsellStampsAway');
    return { title, subtitle };
  }
  const title = amount ? t('rewards.card.perStamp', { amount }) : t('rewards.card.upsellCollectToEarn', { name });
  return { title, subtitle };
}
