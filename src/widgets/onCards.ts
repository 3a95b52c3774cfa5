/**
 * What people find on their cards. They get to a record from a card that the wallet shows, by one of its widgets. A
 * widget that waits for a check-in or for its hour counts, because it will be there; one of another country or step
 * of the card doesn't.
 */
import { getCountry } from '@/core/locale/locale';
import { serializeForSync } from '@/data/records/base/stringified';
import { type Card, isBeingGiven, isCardEffective } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { CardWidgetSchema, WidgetSchema } from '@/data/records/cards/widget';
import { MessageKind, MessageQuery } from '@/data/records/message';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { RewardQuery } from '@/data/records/rewards/rewardQuery';
import type { Database, Stored } from '@/platform/database/types';
import { readDefinitions } from './definitions/cardDefinitions';
import { isOfCard } from './definitions/filters';
import { type RecordType, shownKinds, shownType } from './kinds';
import type { WidgetDefinition } from './types';

export interface OnCard {
  readonly cardId: string | null;
  readonly kind?: string | null;
}

const QUERIES = { Offer: OfferQuery, Reward: RewardQuery, Message: MessageQuery };
export type Which = keyof typeof MessageQuery;

/** $0 is the time. */
export const queryOf = (type: RecordType, which: Which): string => QUERIES[type][which];

interface Known {
  readonly master: CardMaster;
  readonly country: string;
  readonly definitions: readonly WidgetDefinition[];
}
/** A record that has changed is another object. */
const knownCards = new WeakMap<Card, Known>();

function definitionsOf(card: Card, master: CardMaster): readonly WidgetDefinition[] {
  const country = getCountry();
  const before = knownCards.get(card);
  if (before?.master === master && before.country === country) return before.definitions;
  const ofMaster = master.widgets.map((widget) => serializeForSync(widget, WidgetSchema.stringified));
  const ofCard = card.widgets.map((widget) => serializeForSync(widget, CardWidgetSchema.stringified));
  const definitions = readDefinitions(ofMaster, ofCard, card.id, country).filter(
    (definition) => definition.visible && shownType(definition) && isOfCard(definition, card, country),
  );
  knownCards.set(card, { master, country, definitions });
  return definitions;
}

export function isOnItsCard(database: Database, type: RecordType, { cardId, kind }: OnCard): boolean {
  const card = cardId ? database.objectForPrimaryKey<Card>('Card', cardId) : null;
  // What is on its way to a friend can only be taken back.
  if (!card || !isCardEffective(card) || isBeingGiven(card)) return false;
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', card.masterId);
  // A new card can come before its program.
  if (!master) return true;
  return definitionsOf(card, master).some(
    (definition) =>
      shownType(definition) === type &&
      // Old messages name no kind.
      (type === 'Reward' || shownKinds(definition).includes(kind ?? MessageKind.MESSAGE)),
  );
}

/** Those of the records to which people get. What belongs to no card needs none. */
export function withinReach<T extends OnCard>(
  database: Database,
  type: RecordType,
  records: readonly Stored<T>[],
): Stored<T>[] {
  // A card can have hundreds of one kind.
  const known = new Map<string, boolean>();
  return records.filter((record) => {
    if (!record.cardId) return true;
    const place = `${record.cardId} ${record.kind}`;
    const isThere = known.get(place) ?? isOnItsCard(database, type, record);
    known.set(place, isThere);
    return isThere;
  });
}

export const findRecords = <T extends OnCard>(database: Database, type: RecordType, which: Which): Stored<T>[] =>
  withinReach(database, type, database.objects<T>(type).filtered(queryOf(type, which), new Date()));
