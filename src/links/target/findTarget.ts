/**
 * Where a link, a code, a push or an action leads on this phone. They name a card, a program, or only what lies on a
 * card, and cards leave the wallet: this says once what the person has of it.
 */
import { DatabaseManager } from '@/data/database/manager';
import { type Card, isCardHeld } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Widget } from '@/data/records/cards/widget';
import { MessageKind } from '@/data/records/message';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { matches } from '@/platform/database/matches';
import type { Database } from '@/platform/database/types';
import { queryOf } from '@/widgets/onCards';
import { isRecordKind, RECORDS_OF, type RecordKind } from '../words';
import type { CardTarget } from './cardTarget';
import { createResolvers } from './resolvers';

type RecordType = (typeof RECORDS_OF)[RecordKind];

/** What the phone lacks: a record, or any of its type. */
export interface Missing {
  readonly type: RecordType | 'Card';
  readonly id?: string;
}

export interface FoundTarget {
  /** One that the person has. */
  readonly cardId?: string;
  /** The name of the card's widget; none when its program has no such one. */
  readonly widget?: string;
  /** What the widget is, and what it shows one of. */
  readonly kind?: string;
  /** The offer or the message that is meant, unless it is gone. */
  readonly entityId?: string;
  /** All that was named can be shown. */
  readonly isThere: boolean;
  /** May still come. */
  readonly missing?: Missing;
}

interface Entity {
  readonly id: string;
  readonly cardId: string | null;
  readonly kind?: string | null;
}

interface Holder {
  readonly card?: Card;
  readonly missing?: Missing;
}

/** Of a card that has left the wallet, its program may lead on to the one that the person has now. */
function findHolder({ cardId, masterId }: Pick<CardTarget, 'cardId' | 'masterId'>, database: Database): Holder {
  const read = (id: string) => database.objectForPrimaryKey<Card>('Card', id);
  const named = cardId ? read(cardId) : null;
  if (named && isCardHeld(named)) return { card: named };
  if (cardId && !named) return { missing: { type: 'Card', id: cardId } };
  if (!masterId) return {};
  const [held] = createResolvers(database).card.findByMasterId(masterId);
  const card = held && read(held.id);
  return card ? { card } : { missing: { type: 'Card' } };
}

function widgetsOf(card: Card | undefined, database: Database): readonly Widget[] {
  const master = card && database.objectForPrimaryKey<CardMaster>('CardMaster', card.masterId);
  return [...(master?.widgets ?? [])];
}

/** A ticket is an offer, and a receipt a message; each can have a widget of its own. */
function kindOf(type: RecordType, { kind }: Partial<Entity>): RecordKind {
  if (type === 'Reward') return 'reward';
  if (type === 'Offer') return kind === OfferKind.TICKET ? 'ticket' : 'offer';
  return kind === MessageKind.RECEIPT ? 'receipt' : 'message';
}

function findEntity(type: RecordType, { entityId, templateId }: CardTarget, database: Database): Entity | null {
  if (entityId) return database.objectForPrimaryKey<Entity>(type, entityId);
  const [found] = templateId ? createResolvers(database).message.findByTemplateId(templateId) : [];
  return found ? database.objectForPrimaryKey<Entity>(type, found.id) : null;
}

export function findTarget(target: CardTarget): FoundTarget {
  const database = DatabaseManager.getInstance();
  const { card, missing } = findHolder(target, database);
  // Brands call their widgets as they like, and others know only the kind.
  const named = widgetsOf(card, database).find(({ key }) => key === target.widgetKey);
  const wanted = named?.kind ?? target.widgetKind ?? target.widgetKey;
  const placeOn = (on: Card | undefined, kind: string | undefined) => {
    const widgets = widgetsOf(on, database);
    const find = (shown: string | undefined) => {
      const fitting = widgets.filter((widget) => widget.kind === shown);
      return fitting.find(({ key }) => key === target.widgetKey) ?? fitting[0];
    };
    // Without a widget of their own, receipts lie among the letters.
    const widget = find(kind) ?? (kind === 'receipt' ? find('message') : undefined);
    return { cardId: on?.id, widget: widget?.key, kind };
  };
  const { entityId, templateId } = target;
  if (!isRecordKind(wanted) || !(entityId || templateId)) {
    return { ...placeOn(card, wanted), entityId, isThere: card !== undefined, missing };
  }

  const type = RECORDS_OF[wanted];
  const entity = findEntity(type, target, database);
  const kind = kindOf(type, entity ?? { kind: wanted });
  if (!entity) return { ...placeOn(card, kind), entityId, isThere: false, missing: { type, id: entityId } };
  const home = entity.cardId ? findHolder({ cardId: entity.cardId }, database) : {};
  // Of what is gone, the others of its kind are next to it.
  const isShown = matches(entity, queryOf(type, 'shown'), new Date());
  if (!isShown) return { ...placeOn(home.card ?? card, kind), isThere: false };
  if (home.card) return { ...placeOn(home.card, kind), entityId: entity.id, isThere: true };
  // Nobody needs a card to read a message.
  if (type === 'Message' || !entity.cardId) return { kind, entityId: entity.id, isThere: true };
  return { ...placeOn(card, kind), isThere: false, missing: home.missing };
}
