import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { CardTopWidgets } from '@/widgets/grid/CardTopWidgets';
import { useCardWidgets } from './useCardWidgets';

/** What the card can do now. Fills the room that it is given. */
export function CardWidgets({ cardId }: { readonly cardId: string }) {
  const card = useCard(cardId);
  const { topWidgets, hasFailed } = useCardWidgets(card, useCardMaster(card?.masterId));
  return <CardTopWidgets widgets={topWidgets} hasFailed={hasFailed} />;
}
