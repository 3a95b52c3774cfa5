import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { currencyCodeOf } from '@/data/records/cards/cardMaster';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** Of the card that holds the stamps: its sign, its picture, its colours, and in what it counts money. */
export function useBrand(cardId: string | null | undefined) {
  const { mode } = useTheme();
  const card = useCard(cardId, ['masterId']);
  const master = useCardMaster(card?.masterId, ['brand', 'discover', 'payments']);
  const { logos, style, color } = master?.brand ?? {};
  return {
    logoUrl: logos?.[0]?.thumbnail || logos?.[0]?.front,
    heroUrl: master?.discover?.preview?.heroImages[0],
    color: style?.dark?.primary || color || undefined,
    /** What its screens stand on. */
    ground: style?.[mode]?.background || undefined,
    currency: master ? currencyCodeOf(master) : undefined,
  };
}
