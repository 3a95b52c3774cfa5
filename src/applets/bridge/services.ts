/** What the bridge asks of the signed-in mode's services. */
import type { ActionRunner } from '@/actions/types';
import type { EventBus } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { PersonContext, PersonContextType } from '@/data/records/person/personInsights';
import type { Place } from '@/data/records/places/place';
import type { WidgetDataRepositoryService } from '@/data/repositories/widgetData';

/** Which bag a page works with, and for whom. */
export interface BagOfPage {
  readonly cardId: string;
  readonly bagName: string;
  readonly widgetKey: string;
  readonly widgetParam: PlainObject;
  /** The page's, for whatever the bag opens. */
  readonly sourceId: string;
}

export interface AppletBag {
  /** Null when there is none. */
  get(bag: BagOfPage): Promise<PlainObject | null>;
  /** Carries out one of the bag's bridge actions, and answers what the page gets. */
  change(action: string, params: PlainObject, bag: BagOfPage): Promise<unknown>;
  /** While a checkout works with what the card's bag and order hold, no page may write them. */
  isLocked(cardId: string): boolean;
}

export interface BridgeServices {
  eventEmitter: EventBus;
  actionService: ActionRunner;
  appletBag: AppletBag;
  cardRepository: { findById(id: string): Promise<Card | null> };
  cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  messageRepository: { update(id: string, changes: PlainObject): Promise<unknown> };
  personService: { getPersonId(): string };
  personRepository: {
    getPersonContexts(personId: string, type?: PersonContextType): Promise<readonly PersonContext[]>;
  };
  placeListService: { getPlacesForCard(cardId: string, country: string): Promise<readonly Place[]> };
  remoteService: { clean(source?: string): void };
  widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId' | 'addFields' | 'delete'>;
}

declare module '@/core/services' {
  interface PartyServices {
    appletBag: AppletBag;
  }
}
