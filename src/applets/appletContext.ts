/**
 * The situation of a card, by its id. It is kept for a moment, since a card that opens asks for it many
 * times over.
 */
import { getPartyServices } from '@/core/services';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import type { WidgetContext } from '@/widgets/types';
import { buildWidgetContext, type ContextServices } from '@/widgets/widgetContext';

const LIFETIME_MS = 2000;

interface Services extends ContextServices {
  cardRepository: { findById(id: string): Promise<Stored<Card> | null> };
  cardMasterRepository: { findById(id: string): Promise<Stored<CardMaster> | null> };
}

interface AppletContextOptions {
  /** Records that the caller has at hand. */
  readonly card?: Stored<Card>;
  readonly cardMaster?: Stored<CardMaster>;
  /** For whoever has to see a change at once. */
  readonly fresh?: boolean;
}

const kept = new Map<string, { readonly context: WidgetContext; readonly builtAt: number }>();

export const clearAppletContextCache = (cardId: string): void => void kept.delete(cardId);

/** Null when the card or its brand is not here. */
export async function buildAppletContext(
  cardId: string,
  options: AppletContextOptions = {},
): Promise<WidgetContext | null> {
  const known = kept.get(cardId);
  if (known && !options.fresh && Date.now() - known.builtAt < LIFETIME_MS) return known.context;
  const services: Services = getPartyServices();
  const card = options.card ?? (await services.cardRepository.findById(cardId));
  const cardMaster =
    options.cardMaster ?? (card?.masterId ? await services.cardMasterRepository.findById(card.masterId) : null);
  const context = card && cardMaster ? await buildWidgetContext(card, cardMaster, services) : null;
  if (context) kept.set(cardId, { context, builtAt: Date.now() });
  return context;
}
