/** What the bridge asks of the signed-in mode's services. */
import type { ActionRunner } from '@/actions/types';
import type { EventBus } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { PersonContext, PersonContextType } from '@/data/records/person/personInsights';
import type { Place } from '@/data/records/places/place';
import type { WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import type { BagService } from '@/shared/bag/bagService';
import type { ProductConfigurator } from '@/shared/bag/productConfigurator';

export interface BridgeServices {
  eventEmitter: EventBus;
  actionService: ActionRunner;
  bagService: BagService;
  productConfigurator: ProductConfigurator;
  cardRepository: { findById(id: string): Promise<Card | null> };
  cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  messageRepository: {
    findById(id: string): Promise<{ readonly cardId?: string | null } | null>;
    /** `renew` gets what the message keeps for its page, and answers what takes its place. */
    saveStates(id: string, renew: (states: PlainObject) => PlainObject): Promise<unknown>;
  };
  personService: { getPersonId(): string };
  personRepository: {
    getPersonContexts(personId: string, type?: PersonContextType): Promise<readonly PersonContext[]>;
  };
  placeListService: { getPlacesForCard(cardId: string, country: string): Promise<readonly Place[]> };
  remoteService: { clean(source?: string): void };
  widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId' | 'addFields' | 'delete'>;
}
