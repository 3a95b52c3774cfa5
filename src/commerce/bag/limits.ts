/** How much of a thing a bag may hold. */
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import type { BagPolicy, VariantLimit } from '../bagPolicy';
import type { BagItem } from '../bagRecord';

export const invalidOrder = (message: string): AppError => new AppError({ code: Service.ORDER.ORDER_INVALID, message });

function validateVariantLimit(quantity: number, { min, max, increment }: VariantLimit): void {
  if (min != null && quantity < min) throw invalidOrder(`Minimum quantity ${min} required for this item`);
  if (max != null && quantity > max) throw invalidOrder(`Maximum quantity ${max} allowed for this item`);
  if (increment && increment > 0 && quantity % increment !== 0) {
    throw invalidOrder(`Quantity must be in multiples of ${increment}`);
  }
}

/** `items` as they would be. */
function validateClusterLimits(variantId: string, items: readonly BagItem[], policy: BagPolicy): void {
  for (const { variants, max } of policy.limit?.clusters ?? []) {
    if (max == null || !variants?.includes(variantId)) continue;
    const held = items.filter((item) => item.variantId && variants.includes(item.variantId));
    if (held.reduce((sum, { quantity }) => sum + quantity, 0) > max) {
      throw invalidOrder(`Maximum ${max} items allowed across variants: ${variants.join(', ')}`);
    }
  }
}

/** Less of a thing never goes against what several may be together. */
export function validateQuantity(
  { variantId }: Pick<BagItem, 'variantId'>,
  { quantity, before }: { readonly quantity: number; readonly before: number },
  items: readonly BagItem[],
  policy: BagPolicy | undefined,
): void {
  if (!variantId || !policy) return;
  const limit = policy.limit?.variants?.[variantId];
  if (limit) validateVariantLimit(quantity, limit);
  if (quantity > before) validateClusterLimits(variantId, items, policy);
}
