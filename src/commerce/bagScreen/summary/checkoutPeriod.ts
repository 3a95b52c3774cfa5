/** Says until when a bag can be ordered, or from when. */

import type { Translate } from '@/core/i18n/translate';
import { formatDateTime } from '@/core/time/formatDateTime';
import { addZero } from '@/core/time/hourMinute';
import type { CheckoutPeriod } from '../../policy/obstacles';

const SECOND = 1000;
/** Up to then people are told how long it takes, before that the day. */
export const COUNTDOWN_FROM_MS = 86_400_000;

export function formatCountdown(milliseconds: number): string {
  const seconds = Math.max(0, Math.floor(milliseconds / SECOND));
  return [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60), seconds % 60].map(addZero).join(':');
}

export function describePeriod(
  { state, deadline }: CheckoutPeriod,
  t: Translate,
  now = Date.now(),
): string | undefined {
  if (state === 'ended') return t('bag.checkoutEnded');
  const remaining = (deadline?.getTime() ?? 0) - now;
  if (!deadline || remaining <= 0) return undefined;
  const isSoon = remaining <= COUNTDOWN_FROM_MS;
  const params = isSoon ? { time: formatCountdown(remaining) } : { date: formatDateTime(deadline).format('L') };
  if (state === 'notStarted') return t(isSoon ? 'bag.checkoutStartsIn' : 'bag.checkoutStartsAt', params);
  return t(isSoon ? 'bag.checkoutEndsIn' : 'bag.checkoutEndsAt', params);
}
