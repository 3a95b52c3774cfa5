/**
 * Gives cards their widgets, and takes them away some seconds after the card has left the screen: a card
 * that is opened again at once finds them as they were.
 */

import type { EventBus } from '@/core/events/bus';
import type { BaseWidget } from '../baseWidget';
import type { WidgetContext } from '../types';
import { CardWidgets, type SessionHolds, type WidgetProgress } from './cardWidgets';
import type { WidgetFactory } from './widgetFactory';
import type { WidgetRegistry } from './widgetRegistry';

const LINGER_MS = 5000;

interface CardOnScreen {
  readonly widgets: CardWidgets;
  /** Running once the card has left. */
  leaving?: ReturnType<typeof setTimeout>;
}

export class WidgetService {
  private readonly cards = new Map<string, CardOnScreen>();
  private isDisposed = false;

  constructor(
    private readonly factory: WidgetFactory,
    readonly registry: WidgetRegistry,
    private readonly bus: Pick<EventBus, 'emit'>,
    private readonly sessions: SessionHolds,
  ) {}

  getActiveWidgetsForCard(cardId: string): readonly BaseWidget[] {
    return this.cards.get(cardId)?.widgets.live ?? [];
  }

  getActiveWidgets(): readonly BaseWidget[] {
    return [...this.cards.values()].flatMap(({ widgets }) => widgets.live);
  }

  /** For a card that comes on screen. Widgets that are still there stay the same objects. */
  async getWidgetsForCard(
    cardId: string,
    context: WidgetContext,
    progress?: WidgetProgress,
  ): Promise<readonly BaseWidget[]> {
    if (this.isDisposed) return [];
    const card = this.cards.get(cardId) ?? {
      widgets: new CardWidgets(this.factory, this.registry, this.sessions, this.bus),
    };
    this.cards.set(cardId, card);
    this.cancelPendingDestroy(cardId);
    return card.widgets.refresh(context, true, progress);
  }

  /** For one that is on screen. With `clearFailed`, widgets that had no place on it before are tried again. */
  async refreshWidgetsForCard(
    cardId: string,
    context: WidgetContext,
    { clearFailed = false }: { readonly clearFailed?: boolean } = {},
  ): Promise<readonly BaseWidget[]> {
    return this.cards.get(cardId)?.widgets.refresh(context, clearFailed) ?? [];
  }

  destroyWidgetsForCard(cardId: string): void {
    const card = this.cards.get(cardId);
    if (!card) return;
    clearTimeout(card.leaving);
    card.leaving = setTimeout(() => void this.destroyWidgetsForCardNow(cardId), LINGER_MS);
  }

  async destroyWidgetsForCardNow(cardId: string): Promise<void> {
    this.cancelPendingDestroy(cardId);
    const card = this.cards.get(cardId);
    this.cards.delete(cardId);
    await card?.widgets.end();
  }

  /** Whether the card's widgets were about to end. */
  cancelPendingDestroy(cardId: string): boolean {
    const card = this.cards.get(cardId);
    if (!card?.leaving) return false;
    clearTimeout(card.leaving);
    card.leaving = undefined;
    return true;
  }

  async destroyWidget(widgetId: string): Promise<void> {
    await Promise.all([...this.cards.values()].map(({ widgets }) => widgets.drop(widgetId)));
  }

  /** It stays on its card without holding the person's check-in, until the card's widgets are built anew. */
  async deactivateWidget({ id }: Pick<BaseWidget, 'id'>): Promise<void> {
    await Promise.all([...this.cards.values()].map(({ widgets }) => widgets.deactivate(id)));
  }

  dispose(): void {
    this.isDisposed = true;
    for (const { widgets, leaving } of this.cards.values()) {
      clearTimeout(leaving);
      void widgets.end();
    }
    this.cards.clear();
  }
}

declare module '@/core/services' {
  interface PartyServices {
    widgetService: WidgetService;
  }
}
