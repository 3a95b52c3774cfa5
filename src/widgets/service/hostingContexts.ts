/** Which cards widgets speak of where they stand, and how they are shown there. */
import { type Card, isCardHeld } from '@/data/records/cards/card';
import { WIDGET_LAYOUTS } from '../grid/useWidgetLayout';
import { WidgetHostingLevel } from '../vocabulary';

interface Cards {
  findById(id: string): Promise<Card | null>;
  /** All that the person ever had. */
  findByPersonId(personId: string): Promise<readonly Card[]>;
}

interface WidgetHostingContext {
  readonly level: WidgetHostingLevel;
  /** A program's id, or a card's. */
  readonly scopeId?: string;
  readonly userId: string;
  readonly dataScope: {
    readonly merchantIds: readonly string[];
    readonly cardIds: readonly string[];
    /** What records of theirs have in common. */
    readonly filters: { readonly masterId?: string; readonly cardId?: string };
  };
  readonly uiPresentation: Pick<
    (typeof WIDGET_LAYOUTS)[WidgetHostingLevel],
    'showMerchantLabels' | 'showCardLabels' | 'groupBy' | 'maxItems'
  >;
}

type DataScope = WidgetHostingContext['dataScope'];

const scopeOf = (cards: readonly Card[], filters: DataScope['filters']): DataScope => ({
  merchantIds: [...new Set(cards.map(({ masterId }) => masterId))],
  cardIds: cards.map(({ id }) => id),
  filters,
});

export class WidgetHostingContextFactory {
  constructor(private readonly cards: Cards) {}

  async createContext(level: WidgetHostingLevel, userId: string, scopeId?: string): Promise<WidgetHostingContext> {
    const { showMerchantLabels, showCardLabels, groupBy, maxItems } = WIDGET_LAYOUTS[level];
    return {
      level,
      scopeId: level === WidgetHostingLevel.APP ? undefined : scopeId,
      userId,
      dataScope: await this.findScope(level, userId, scopeId),
      uiPresentation: { showMerchantLabels, showCardLabels, groupBy, maxItems },
    };
  }

  private async findScope(level: WidgetHostingLevel, userId: string, scopeId?: string): Promise<DataScope> {
    if (level === WidgetHostingLevel.APP) return scopeOf(await this.cards.findByPersonId(userId), {});
    if (level === WidgetHostingLevel.MERCHANT) {
      if (!scopeId) throw new Error('Master ID required for merchant-level hosting');
      const cards = (await this.cards.findByPersonId(userId)).filter((card) => card.masterId === scopeId);
      return { ...scopeOf(cards.filter(isCardHeld), { masterId: scopeId }), merchantIds: [scopeId] };
    }
    if (!scopeId) throw new Error('Card ID required for card-level hosting');
    const card = await this.cards.findById(scopeId);
    if (card?.personId !== userId) throw new Error(`Card ${scopeId} not found or not owned by user`);
    return scopeOf([card], { cardId: scopeId });
  }
}
