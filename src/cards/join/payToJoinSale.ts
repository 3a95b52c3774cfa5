import { getBrandName } from '@/cards/cardNames';
import { allowedMethodsOf, type CardMasterPricing, chargeFor } from '@/cards/pricings';
import { buildCheckoutPayload } from '@/cards/purchase/checkoutPayload';
import { SaleRefusal, SaleRefused } from '@/cards/purchase/refusals';
import type { Sale } from '@/cards/purchase/sell';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { MembershipStatus } from './presentment/ctaPresentment';

export interface PayToJoinRequest {
  readonly master: CardMaster;
  readonly personId: string;
  readonly membershipStatus: MembershipStatus;
  readonly pricingName: string;
  readonly pricing: CardMasterPricing;
  /** The card that is renewed or upgraded. */
  readonly targetCardId?: string;
}

/** The sale of a membership, at the price of this moment. */
export function preparePayToJoinOrder(request: PayToJoinRequest): Sale {
  const { master, personId, membershipStatus, pricingName, pricing, targetCardId } = request;
  const { amount, currency } = chargeFor(pricing, master);
  if (!(amount > 0)) throw new SaleRefused(SaleRefusal.NO_PRICING);
  if (!currency) throw new SaleRefused(SaleRefusal.NO_CURRENCY);
  const needsTarget = membershipStatus === 'renew' || membershipStatus === 'upgrade';
  if (needsTarget && !targetCardId) throw new SaleRefused(SaleRefusal.NO_TARGET);

  const { title, sku, name, variantId, productId } = pricing;
  const brandName = getBrandName(master);
  const item = {
    title: title || pricingName,
    sku: sku || name || pricingName,
    variantId,
    productId,
    quantity: 1,
    unitPrice: amount,
  };
  const image = master.images[0]?.front;
  return {
    checkoutPayload: buildCheckoutPayload({ master, personId, cardId: targetCardId, items: [item], currency }),
    items: [
      {
        title: title || `${master.brand?.short || master.name} - ${pricingName}`,
        quantity: 1,
        price: amount,
        images: image ? [image] : [],
        imageIndex: '0',
      },
    ],
    allowedMethodTypes: allowedMethodsOf(pricing),
    brandName,
  };
}
