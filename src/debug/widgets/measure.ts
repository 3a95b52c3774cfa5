/** What a card's widgets take to come up, and what there is to know of them. */
import { getPartyServices } from '@/core/services';
import { clock } from '@/platform/clock';
import type { WidgetKind } from '@/widgets/vocabulary';
import { buildWidgetContext } from '@/widgets/widgetContext';

interface Timing {
  readonly key: string;
  readonly kind: WidgetKind;
  readonly milliseconds: number;
  readonly isBuilt: boolean;
}

export interface Measured {
  readonly timings: readonly Timing[];
  readonly total: number;
}

/** Builds them anew, as the card does when it is opened, and lets go of them again. */
export async function measureCard(cardId: string): Promise<Measured> {
  const services = getPartyServices();
  const { cardRepository, cardMasterRepository, widgetService } = services;
  const card = await cardRepository.findById(cardId);
  const master = card && (await cardMasterRepository.findById(card.masterId));
  const context = master && (await buildWidgetContext(card, master, services));
  if (!context) throw new Error('The card or its program is not on the phone');
  await widgetService.destroyWidgetsForCardNow(cardId);
  const timings: Timing[] = [];
  const startedAt = clock.monotonic();
  await widgetService.getWidgetsForCard(cardId, context, {
    onWidgetTiming: (key, kind, milliseconds, isBuilt) => timings.push({ key, kind, milliseconds, isBuilt }),
  });
  const total = Math.round(clock.monotonic() - startedAt);
  widgetService.destroyWidgetsForCard(cardId);
  return { timings, total };
}
