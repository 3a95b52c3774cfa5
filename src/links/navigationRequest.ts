/** How anybody who does not own the navigator asks it to go somewhere. */
import type { Events } from '@/core/events/catalogue';

export interface NavigationRequest {
  readonly route?: string;
  /** Inside the route's own navigator; without a route, the route itself. */
  readonly screen?: string;
  /** Opened in the app's browser when neither of them is given. */
  readonly url?: string;
  /** A target inside a nested navigator is written as {screen, params} in here, to any depth. */
  readonly params?: object;
  /** Further parameters, below `params`. */
  readonly metadata?: object;
  /** There at once, with a clean way back, whatever lies in between. */
  readonly directNav?: boolean;
  /** A further copy of the route instead of the one that is open. */
  readonly push?: boolean;
  readonly sourceWidgetId?: string;
  readonly sourceWidgetKind?: string;
  /** The widget that asks, and where it stands. */
  readonly key?: string;
  readonly widgetContext?: { readonly cardId?: string };
  /** For the screen that opens. */
  readonly [more: string]: unknown;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NAVIGATION_REQUESTED]: NavigationRequest;
    /** To the card's screen, which shows already. */
    [Events.WIDGET_OPEN_REQUESTED]: {
      cardId: string;
      widgetKey?: string;
      widgetKind?: string;
      entityId?: string;
      readonly [more: string]: unknown;
    };
    [Events.OFFER_NAVIGATE]: { cardId: string; offerId: string };
    [Events.TICKET_NAVIGATE]: { cardId: string; ticketId: string };
  }
}
