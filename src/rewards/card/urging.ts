/** What is still to be done for a reward, and why it is worth it. */
import type { Translate } from '@/core/i18n/translate';

interface Missing {
  readonly stamps: number;
  /** What one stamp costs, and all that are missing; nothing where they aren't given for money. */
  readonly amount?: string;
  readonly spend?: string;
}

export function urgeOn({ stamps, amount, spend }: Missing, t: Translate): { title: string; subtitle?: string } {
  const toGo = t('rewards.card.upsellStampsToGo', { count: stamps });
  if (stamps === 1) {
    return {
      title: t('rewards.card.upsellNextVisit'),
      subtitle: amount && t('rewards.card.upsellSpendFinal', { amount }),
    };
  }
  if (stamps === 2) {
    const title = spend ? t('rewards.card.upsellAwayFrom', { spend }) : t('rewards.card.upsellStampsAway');
    return { title, subtitle: toGo };
  }
  const how = amount ? t('rewards.card.perStamp', { amount }) : t('rewards.card.upsellCollectToEarn');
  return { title: toGo, subtitle: how };
}
