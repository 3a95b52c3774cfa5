/**
 * Which of the person's cards a target means. Links, codes, pushes and actions often name only a program, or
 * an offer; cards that have left the wallet open nowhere.
 */
import { filledText } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Card, CardQuery, CardState } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Database } from '@/platform/database/types';
import type { CardTarget } from './cardTarget';

/** Records that lie on a card, by the names that links and widgets have for them. */
export const RECORDS_OF = {
  offer: 'Offer',
  ticket: 'Offer',
  reward: 'Reward',
  stamp: 'Reward',
  message: 'Message',
  receipt: 'Message',
} as const;

export const isRecordKind = (kind: string | undefined): kind is keyof typeof RECORDS_OF =>
  kind !== undefined && Object.hasOwn(RECORDS_OF, kind);

/** The one in use, when there are several. */
export function findCardOfProgram(database: Database, masterId: string): string | undefined {
  const held = database
    .objects<Card>('Card')
    .filtered(`masterId == $0 && ${CardQuery.notDeleted} && ${CardQuery.notHidden}`, masterId);
  return (held.find(({ state }) => state === CardState.ACTIVE) ?? held[0])?.id;
}

type OnCard = Partial<Pick<CardTarget, 'entityId' | 'widgetKey' | 'widgetKind'>>;

function findRecord({ entityId = '', widgetKey, widgetKind = widgetKey }: OnCard, database: Database) {
  if (!isRecordKind(widgetKind)) return null;
  return database.objectForPrimaryKey<{ cardId: string | null }>(RECORDS_OF[widgetKind], entityId);
}

/** The offer or the message that is meant; true when none is. */
export function isOnPhone(target: OnCard): boolean {
  const isRecord = target.entityId && isRecordKind(target.widgetKind ?? target.widgetKey);
  if (!isRecord || !DatabaseManager.checkIsInitialized()) return true;
  return findRecord(target, DatabaseManager.getInstance()) !== null;
}

/** Brands call their widgets as they like: the kind finds one, too. */
export function hasWidget(cardId: string, widget: string): boolean {
  const database = DatabaseManager.getInstance();
  const card = database.objectForPrimaryKey<Card>('Card', cardId);
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', card?.masterId ?? '');
  return [...(master?.widgets ?? []), ...(card?.widgets ?? [])].some(
    ({ key, kind }) => key === widget || kind === widget,
  );
}

/**
 * Nothing when the card is gone, or there is none. An id that the phone doesn't know may be on its way: the
 * card's own screen waits for it.
 */
export function findHeldCard(target: CardTarget): string | undefined {
  if (!DatabaseManager.checkIsInitialized()) return filledText(target.cardId);
  const database = DatabaseManager.getInstance();
  const { masterId } = target;
  const named = filledText(target.cardId) ?? filledText(findRecord(target, database)?.cardId);
  if (!named) return masterId && findCardOfProgram(database, masterId);
  const card = database.objectForPrimaryKey<Card>('Card', named);
  return card?.deletedAt || card?.hiddenAt ? undefined : named;
}
