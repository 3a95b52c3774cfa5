/** How anybody who does not own the navigator asks it to go somewhere. */
import type { Asker } from '@/actions/asker';
import type { Events } from '@/core/events/catalogue';
import type { CardTarget } from './target/cardTarget';
import type { RecordKind } from './words';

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
  /** Who has written the request, or any part of it, unless that is the product. */
  readonly asker?: Asker;
  /** For the screen that opens. */
  readonly [more: string]: unknown;
}

/** What the router has to know of a screen, which says so itself. */
export interface ScreenFacts {
  /** It lies over the card that it belongs to, which is the way back. */
  readonly overCard?: boolean;
  /**
   * Codes, links and brands' pages lead here, too, and may hand it texts under these names. Without it they don't.
   */
  readonly takes?: readonly string[];
  /** For a screen that shows one offer, ticket, stamp card or message of a card. */
  readonly entity?: {
    readonly kinds: readonly RecordKind[];
    /** The parameter that names the thing. */
    readonly param: 'offerId' | 'ticketId' | 'rewardSetId' | 'messageId';
    /** By this event the screen hears of another one, and turns to it. Others are opened anew. */
    readonly turnsBy?: typeof Events.OFFER_NAVIGATE | typeof Events.TICKET_NAVIGATE;
  };
}

/** What somebody wants of a card whose screen shows already, or is about to. */
export interface CardWish {
  readonly widgetKey?: string;
  /** An offer, a message of that widget. */
  readonly entityId?: string;
  /** Handed to the widget. */
  readonly navParam?: object;
  /** The phone lacks it. The card can be used while it is fetched. */
  readonly coming?: CardTarget;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NAVIGATION_REQUESTED]: NavigationRequest;
    [Events.WIDGET_OPEN_REQUESTED]: CardWish & { cardId: string };
    [Events.OFFER_NAVIGATE]: { cardId: string; offerId: string };
    [Events.TICKET_NAVIGATE]: { cardId: string; ticketId: string };
  }
}
