import { toWidget } from '@/actions/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { WidgetKind } from '@/widgets/vocabulary';

const SELLING: readonly string[] = [WidgetKind.SHOPIFY, WidgetKind.BAG];

/** Leads to where the card's brand sells: its storefront, else the bag. Undefined for a brand without either. */
export function useShop(cardId: string | null | undefined): (() => void) | undefined {
  const master = useCardMaster(useCard(cardId, ['masterId'])?.masterId, ['widgets']);
  const widgets = master?.widgets ?? [];
  const [widget] = SELLING.flatMap((kind) => widgets.find((one) => one.kind === kind) ?? []);
  const widgetKey = widget?.key;
  if (!cardId || !widgetKey) return undefined;
  return () => void globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, toWidget({ cardId, widgetKey }), 'offers');
}
