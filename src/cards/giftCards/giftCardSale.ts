import { getBrandName } from '@/cards/cardNames';
import type { BalanceStyle } from '@/cards/face/types';
import type { CardHints } from '@/cards/list/routes';
import { allowedMethodsOf } from '@/cards/pricings';
import { buildCheckoutPayload } from '@/cards/purchase/checkoutPayload';
import { SaleRefusal, SaleRefused } from '@/cards/purchase/refusals';
import type { Sale } from '@/cards/purchase/sell';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';
import type { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { type GiftCardDenomination, imageAt } from './denominations';

export interface DenominationSelection {
  readonly denomination: GiftCardDenomination;
  readonly quantity: number;
}

/** Ways to pay that every chosen amount allows; any when none of them names some. */
function commonMethods(selections: readonly DenominationSelection[]): readonly PaymentMethodType[] | undefined {
  const lists = selections.flatMap(({ denomination }) => {
    const allowed = allowedMethodsOf(denomination);
    return allowed ? [allowed] : [];
  });
  const [first, ...others] = lists;
  const common = first?.filter((method) => others.every((list) => list.includes(method)));
  if (common?.length === 0) throw new SaleRefused(SaleRefusal.NO_METHODS);
  return common;
}

export function prepareGiftCardOrder(
  master: CardMaster,
  personId: string,
  selections: readonly DenominationSelection[],
): Sale {
  const [currency, ...others] = new Set(selections.map(({ denomination }) => denomination.currency));
  if (others.length > 0) throw new SaleRefused(SaleRefusal.TWO_CURRENCIES);
  const items = selections.map(({ denomination, quantity }) => {
    const { title, sku, variantId, productId, unitPrice, imageIndex } = denomination;
    const front = imageAt(master.images, imageIndex)?.front;
    const custom = { imageIndex: String(imageIndex) };
    return { title, sku, variantId, productId, quantity, unitPrice, custom, ...(front && { images: [front] }) };
  });
  return {
    checkoutPayload: buildCheckoutPayload({ master, personId, items, currency }),
    items: items.map(({ title, quantity, unitPrice, images = [], custom }) => ({
      title,
      quantity,
      price: unitPrice,
      images,
      imageIndex: custom?.imageIndex,
    })),
    allowedMethodTypes: commonMethods(selections),
    isMoney: true,
    brandName: getBrandName(master),
  };
}

interface GiftCardProgram extends Pick<CardMaster, 'name'> {
  readonly brand?: Pick<NonNullable<CardMaster['brand']>, 'short'> | null;
  readonly images: ArrayLike<CardMasterImage>;
}

export interface GiftCardHintParams extends CardHints {
  readonly morphOnBack: true;
}

/** What the page of a card that was just bought is drawn from, until its record is there. */
export function buildGiftCardHintParams(
  { brand, name, images }: GiftCardProgram,
  imageIndex: number,
  balance?: number,
  balanceStyle?: BalanceStyle,
): GiftCardHintParams {
  const { front, thumbnail, width, height, irregularShape } = images[imageIndex] ?? {};
  return {
    source: front ? { uri: front } : undefined,
    preview: thumbnail ? { uri: thumbnail } : undefined,
    imageNaturalSize: width && height ? { width, height } : undefined,
    irregularShape: irregularShape ?? false,
    cardName: brand?.short ?? name ?? undefined,
    balance,
    balanceStyle,
    morphOnBack: true,
  };
}
