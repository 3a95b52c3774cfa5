import { type Asker, LED_WORD, SCANNED_WORD } from '@/actions/asker';
import type { ActionService } from '@/actions/service/actionService';
import type { EventBus } from '@/core/events/bus';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { SpotSession } from '@/location/spots/types';

type Found<T> = Promise<T | null | undefined>;

/** Codes can be read and made without these; only what a code asks for may need them. */
export interface CodeCollaborators {
  readonly cardRepository?: {
    findById(id: string): Found<Card>;
    /** Newest first. */
    findByMasterIds(masterIds: readonly string[]): Promise<readonly Card[]>;
  };
  readonly spotSessionManager?: { getActiveSession(cardId: string): Promise<SpotSession | undefined> };
  readonly cardMasterService?: {
    findById(id: string): Found<CardMaster>;
    getQualified(
      masterId: string,
      personId: string,
    ): Promise<{
      readonly qualified: boolean;
      readonly reasons: readonly string[];
      readonly existing: { readonly cardIds: readonly string[] };
      readonly excluded?: { readonly cardIds: readonly string[] };
    }>;
  };
  readonly personService?: { getPerson(): { readonly id: string } | null };
}

export interface CodeServices extends CodeCollaborators {
  readonly eventEmitter: EventBus;
  readonly actionService: Pick<
    ActionService,
    'addPendingAction' | 'execute' | 'fetchDefinition' | 'fetchIntent' | 'findById' | 'resolveContext' | 'sendIntent'
  >;
}

/** From where a code was scanned. */
export interface CodeOrigin {
  /** Who has handed it over, where that wasn't the person. */
  readonly asker?: Asker;
  /** "scan": the app's own scanner or reader has just read it. "link": it was opened like any other link. */
  readonly way?: 'scan' | 'link';
  readonly cardContext?: { readonly id: string; readonly masterId: string };
  readonly spotContext?: { readonly id?: string; readonly placeId?: string; readonly name?: string };
}

/** Whose word it is what the server has behind a code. */
export const wordOfProduct = (way: CodeOrigin['way']): Asker | undefined =>
  way && (way === 'scan' ? SCANNED_WORD : LED_WORD);

/** Where the person is checked in, for the server and for placeholders. */
export async function findSpot(
  { spotContext }: CodeOrigin,
  cards: readonly Card[],
  { spotSessionManager }: CodeCollaborators,
): Promise<CodeOrigin['spotContext']> {
  // Widgets may know no more than a name; the card's own check-in then says more.
  if (spotContext?.placeId) return spotContext;
  for (const { id } of cards) {
    const session = await spotSessionManager?.getActiveSession(id);
    if (session) return session.spot;
  }
  return spotContext;
}
