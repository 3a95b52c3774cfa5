import type { CardFaceData } from '@/cards/CardFront';
import { getFullMasterName } from '@/cards/cardNames';
import { brandNotation, extractBalanceStyle } from '@/cards/face/balance';
import { toFaceImage } from '@/cards/face/images';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type GiftCardDenomination, imageAt } from './denominations';

/** The card as it will be: with its amount printed on it, in programs that print balances. */
export function denominationFace(master: CardMaster, denomination: GiftCardDenomination): CardFaceData {
  const { key, faceValue, currency, imageIndex } = denomination;
  const { style } = master.storedValue ?? {};
  const balanceStyle = extractBalanceStyle(style);
  const face = { id: `${master.id} ${key}`, image: toFaceImage(imageAt(master.images, imageIndex)) };
  if (!balanceStyle) return face;
  return {
    ...face,
    front: {
      fullCardName: getFullMasterName(master),
      showCardName: false,
      balance: faceValue,
      balanceCurrency: currency,
      balanceSymbol: brandNotation(master.storedValue, currency).symbol,
      balancePrecision: Number.isInteger(faceValue) ? 0 : undefined,
      balanceFormat: style?.format ?? undefined,
      balanceStyle,
    },
  };
}
