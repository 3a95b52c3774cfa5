/** Which of a card's records its widgets show. */
import { type PlainObject, textsIn } from '@/core/util/objects';
import { MessageKind } from '@/data/records/message';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { WidgetDefinition } from './types';
import { WidgetKind } from './vocabulary';

const OFFERS = { type: 'Offer', kinds: Object.values(OfferKind) } as const;
const LETTERS = { type: 'Message', kinds: [MessageKind.MESSAGE, MessageKind.RECEIPT] } as const;
const RECORDS: Readonly<Partial<Record<WidgetKind, { type: RecordType; kinds: readonly string[] }>>> = {
  [WidgetKind.OFFER]: OFFERS,
  [WidgetKind.TICKET]: OFFERS,
  [WidgetKind.MESSAGE]: LETTERS,
  [WidgetKind.RECEIPT]: LETTERS,
  [WidgetKind.REWARD]: { type: 'Reward', kinds: [] },
};

export type RecordType = 'Offer' | 'Message' | 'Reward';

export const shownType = ({ kind }: Pick<WidgetDefinition, 'kind'>): RecordType | undefined => RECORDS[kind]?.type;

/** The kinds of offers or messages that a widget shows: the named ones, else all, less those that it leaves out. */
export function shownKinds({ kind, param }: { readonly kind: WidgetKind; readonly param: PlainObject }): string[] {
  const named = textsIn(param.kinds);
  const excluded = textsIn(param.excludeKinds);
  return (named.length > 0 ? named : (RECORDS[kind]?.kinds ?? [])).filter((one) => !excluded.includes(one));
}
