/** Requests name records of all kinds by nothing but their ids. This finds what it is, and to which card program it belongs. */
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { WidgetData } from '@/data/records/cards/widgetData';
import type { Offer } from '@/data/records/offers/offer';
import { getRealmInstance } from '../database/handle';

export interface AnyRecord {
  /** Nothing for what belongs to no program. What was given to the person without a card is theirs alone: its program is an empty one. */
  readonly masterId?: string;
  readonly card?: Card;
  readonly offer?: Offer;
}

interface Belonging {
  readonly cardId?: string | null;
  readonly merchantId?: string | null;
}

/** The person has been given them. */
const GIVEN = ['Reward', 'Message'];
const OTHERS = ['Action', 'Place', 'WidgetData'];

export function findAnyRecord(id: string): AnyRecord | undefined {
  const database = getRealmInstance();
  const find = <T>(type: string, key: string) => database.objectForPrimaryKey<T>(type, key) ?? undefined;
  const card = find<Card>('Card', id);
  if (card) return { card, masterId: card.masterId };
  if (find('CardMaster', id)) return { masterId: id };
  const offer = find<Offer>('Offer', id);
  const given = offer ?? GIVEN.flatMap((type) => find<Belonging>(type, id) ?? [])[0];
  const isOrder = 'key == "order" && _data CONTAINS $0';
  const belonging: Belonging | undefined =
    given ??
    OTHERS.flatMap((type) => find<Belonging>(type, id) ?? [])[0] ??
    // An order stands in its card's list.
    database.objects<WidgetData>('WidgetData').filtered(isOrder, id)[0];
  if (!belonging) return undefined;
  const { cardId, merchantId } = belonging;
  const masterId = cardId
    ? find<Card>('Card', cardId)?.masterId
    : merchantId && database.objects<CardMaster>('CardMaster').filtered('merchantId == $0', merchantId)[0]?.id;
  return { offer, masterId: masterId || (given ? '' : undefined) };
}
