import { logger } from '@/core/log/logger';
import type { PaymentMethod } from '@/payments/methods';
import type { Bag } from '../../bag';

const log = logger('BagScreen');

/**
 * With what the person can pay for a bag. Whoever has opened it may want some types only; one who wants none of
 * those that there are leaves them all.
 */
export function offeredMethods<Method extends Pick<PaymentMethod, 'key' | 'type'>>(
  methods: readonly Method[],
  { discountsApplied }: Pick<Bag, 'discountsApplied'>,
  types: readonly string[] = [],
): readonly Method[] {
  // An offer that has lowered the price can't pay as well.
  const used = new Set(discountsApplied.map(({ offerId }) => offerId));
  const free = methods.filter(({ key }) => !used.has(key));
  if (types.length === 0 || free.length === 0) return free;
  const wanted = free.filter(({ type }) => types.includes(type));
  if (wanted.length > 0) return wanted;
  const available = free.map(({ type }) => type);
  log.warn('paymentMethods whitelist matched no available methods; ignoring filter', { whitelist: types, available });
  return free;
}
