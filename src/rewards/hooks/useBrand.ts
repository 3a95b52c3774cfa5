import { currencyCodeOf } from '@/commerce/programs';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';

/** Of the card that holds the stamps: its sign, its picture, and in what it counts money. */
export function useBrand(cardId: string | null | undefined) {
  const card = useCard(cardId, ['masterId']);
  const master = useCardMaster(card?.masterId, ['brand', 'discover', 'payments']);
  const logo = master?.brand?.logos[0];
  return {
    logoUrl: logo?.thumbnail || logo?.front,
    heroUrl: master?.discover?.preview?.heroImages[0],
    currency: master ? currencyCodeOf(master) : undefined,
  };
}
