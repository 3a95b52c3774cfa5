/** What people can do with a line of a bag. */
import { getText } from '@/core/util/objects';
import type { BagItem } from '../bagRecord';
import type { BagPolicy } from './bagPolicy';
import { isAllowed } from './validation';

export const isInjectedGift = ({ tags = [], price, injected }: BagItem): boolean =>
  tags.includes('notforsale') || (price === 0 && injected === true);

const isBooking = ({ kind, metadata }: BagItem): boolean => kind === 'booking' || metadata?.category === 'booking';

export function shouldShowQuantityControls(item: BagItem, policy: BagPolicy | undefined): boolean {
  if (isInjectedGift(item) || item.status?.soldout === true) return false;
  if (!policy) return true;
  const { itemQuantity, hideQuantity } = policy.options ?? {};
  const unit = getText(item.unitPriceMeasure, 'unit') ?? 'item';
  const isHidden = itemQuantity === false || (Array.isArray(hideQuantity) && hideQuantity.includes(unit));
  return !isBooking(item) && !isHidden && isAllowed(policy, 'quantityChangeAttempted');
}

/** What can't be ordered as it is has to go, whatever the rules say. */
export const isItemRemovable = (policy: BagPolicy | undefined): boolean =>
  !policy || isAllowed(policy, 'itemRemovalAttempted');

export const isItemConfigurable = (item: BagItem, policy: BagPolicy | undefined): boolean =>
  Boolean(policy?.options?.itemConfig) &&
  !isBooking(item) &&
  item.status?.soldout !== true &&
  [item.options, item.bundles].some((groups) => groups?.length);
