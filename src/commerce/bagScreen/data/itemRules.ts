/** What can be done with a line of a bag. */
import { getText } from '@/core/util/objects';
import type { BagPolicy } from '../../bagPolicy';
import type { BagItem } from '../../bagRecord';

export const isInjectedGift = ({ tags = [], price, injected }: BagItem): boolean =>
  tags.includes('notforsale') || (price === 0 && injected === true);

const isBooking = ({ kind, metadata }: BagItem): boolean => kind === 'booking' || metadata?.category === 'booking';

export function shouldShowQuantityControls(item: BagItem, policy: BagPolicy | undefined): boolean {
  if (isInjectedGift(item) || item.status?.soldout === true) return false;
  if (!policy) return true;
  const { itemQuantity, hideQuantity } = policy.options ?? {};
  const unit = getText(item.unitPriceMeasure, 'unit') ?? 'item';
  return !isBooking(item) && itemQuantity !== false && !(Array.isArray(hideQuantity) && hideQuantity.includes(unit));
}

export const isItemConfigurable = (item: BagItem, policy: BagPolicy | undefined): boolean =>
  Boolean(policy?.options?.itemConfig) &&
  !isBooking(item) &&
  item.status?.soldout !== true &&
  [item.options, item.bundles].some((groups) => groups?.length);
