/** Leads to the card's offers; those of a kind with a widget of its own are left to that one. */
import { countUnreadOffers } from '@/data/records/badgeCounts';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferOpen, OfferQuery } from '@/data/records/offers/offerQuery';
import type { Database, Results } from '@/platform/database/types';
import type { ScreenAhead } from '@/shared/ui/navigation/screenAhead';
import { shownKinds } from '@/widgets/kinds';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetBadge } from '@/widgets/types';

const countOpen = (offers: Results<Offer>, now: number): number =>
  offers.filter((offer) => isOfferOpen(offer, now)).length;

export class OffersWidget extends RecordsWidget<Offer> {
  protected readonly words: 'widgets.offer' | 'widgets.ticket' = 'widgets.offer';
  protected override readonly recordsName = 'offers';

  protected get kinds(): string[] {
    return shownKinds(this.definition);
  }

  protected find(database: Database, now: Date): Results<Offer> {
    return database
      .objects<Offer>('Offer')
      .filtered(OfferQuery.shown, now)
      .filtered('cardId == $0 && kind IN $1', this.cardId, this.kinds)
      .sorted('createdAt', true);
  }

  protected count(offers: Results<Offer>, now: number): WidgetBadge | null {
    return badgeOf(countUnreadOffers(offers, now), countOpen(offers, now));
  }

  protected override describe(offers: Results<Offer>) {
    return { activeCount: countOpen(offers, Date.now()) };
  }

  /** Hundreds of offers take a moment to sort and draw. */
  override get screenAhead(): ScreenAhead | undefined {
    const { cardId, key: widgetKey, kinds } = this;
    return { name: 'OfferDetail', params: { cardId, widgetKey, kinds, ahead: this.id }, shows: 'Offer' };
  }

  protected open(offerId?: string): void {
    this.navigate({ route: 'OfferDetail', params: { offerId, ...this.screenAhead?.params } });
  }
}

export class TicketsWidget extends OffersWidget {
  protected override readonly words = 'widgets.ticket';

  override get screenAhead(): undefined {
    return undefined;
  }

  protected override open(ticketId?: string): void {
    const { cardId, key: widgetKey, label: title } = this;
    const tickets = this.records?.map(({ id }) => ({ id }));
    this.navigate({ route: 'TicketDetail', title, params: { cardId, widgetKey, ticketId, tickets } });
  }
}
