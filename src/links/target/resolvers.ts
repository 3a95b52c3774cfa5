/** Look-ups for links and codes, which name little. Each answers a few plain facts, and no live record. */
import { type Card, CardQuery, CardState } from '@/data/records/cards/card';
import type { Message } from '@/data/records/message';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { PlaceList } from '@/data/records/places/placeList';
import type { Database, Results } from '@/platform/database/types';
import { queryOf } from '@/widgets/onCards';

interface Facts {
  readonly id: string;
  readonly cardId?: string | null;
  readonly state?: string | null;
}

type Type = Parameters<typeof queryOf>[0];

const factsOf = ({ id, cardId, state }: Facts): Facts => ({ id, cardId, state });
const IS_TICKET = `kind == "${OfferKind.TICKET}"`;

/** Those that are good for something come first. */
const bestFirst = <T extends Facts>(records: Results<T>, good: Results<T>): Facts[] =>
  [...good, ...records.filter(({ id }) => !good.some((one) => one.id === id))].map(factsOf);

export function createResolvers(database: Database) {
  const shown = <T extends Facts>(type: Type, query: string, id: string): Results<T> =>
    database.objects<T>(type).filtered(queryOf(type, 'shown'), new Date()).filtered(query, id);
  const ofProgram =
    (type: Type, among = 'id != null') =>
    (masterId: string): Facts[] => {
      const given = shown(type, `masterId == $0 && ${among}`, masterId);
      return bestFirst(given, given.filtered(queryOf(type, 'open'), new Date()));
    };
  const onCard =
    (type: Type, newest: string, among = 'id != null') =>
    (cardId: string): Facts[] =>
      shown(type, `cardId == $0 && ${among}`, cardId)
        .filtered(queryOf(type, 'open'), new Date())
        .sorted(newest, true)
        .map(factsOf);
  return {
    card: {
      findByMasterId: (masterId: string): Facts[] => {
        const held = database.objects<Card>('Card').filtered(`${CardQuery.held} && masterId == $0`, masterId);
        return bestFirst(held, held.filtered(`state == "${CardState.ACTIVE}"`));
      },
    },
    offer: { findByMasterId: ofProgram('Offer'), findByCardId: onCard('Offer', 'when.issued') },
    ticket: {
      findByMasterId: ofProgram('Offer', IS_TICKET),
      findByCardId: onCard('Offer', 'when.issued', IS_TICKET),
    },
    reward: { findByMasterId: ofProgram('Reward'), findByCardId: onCard('Reward', 'createdAt') },
    message: {
      findByCardId: onCard('Message', 'when.sent'),
      /** Links that people share end a template's id after so many letters. */
      findByTemplateId: (ending: string): Facts[] =>
        shown<Message>('Message', 'templateId != $0', '')
          .filter(({ templateId }) => templateId.endsWith(ending))
          .map(factsOf),
    },
    place: {
      findByMasterId: (masterId: string): Facts[] => {
        const lists = database
          .objects<PlaceList>('PlaceList')
          .filtered('deletedAt == null && ANY masterIds == $0', masterId);
        const ids = lists.flatMap((list) => [...list.ids]);
        return database.objects<Facts>('Place').filtered('deletedAt == null && id IN $0', ids).map(factsOf);
      },
    },
  };
}
