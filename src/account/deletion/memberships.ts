/** Which cards stand in the way of leaving, and which go with the account. */
import { getRealmInstance } from '@/data/database/handle';
import { type Card, CardModel, CardQuery, CardState, isCardOffered } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard, isManagedCard, isOrvikID } from '@/data/records/cards/cardMaster';

export interface CardInfo {
  readonly id: string;
  readonly name: string;
  readonly endTime: Date | null;
  readonly imageUrl?: string;
}

export interface Memberships {
  /** They still count, so that support has to end them. */
  readonly active: readonly CardInfo[];
  readonly others: readonly CardInfo[];
}

function infoOf({ id, endTime }: Card, { name, images }: CardMaster): CardInfo {
  const [picture] = images.flatMap(({ front, thumbnail }) => front || thumbnail || []);
  return { id, name: name || 'Unnamed Card', endTime, imageUrl: picture };
}

/** Fails when they can't be read: nobody may take that for none. */
export function readMemberships(): Memberships {
  const database = getRealmInstance();
  const cards = database.objects<Card>('Card').filtered(CardQuery.held);
  // A card that somebody has sent is a question yet, which goes with the account.
  const effective = cards.filtered(CardQuery.effective).filter((card) => {
    CardModel.setupStringifyObjectsWrappers(card);
    return !isCardOffered(card);
  });
  const active = new Set(effective.map(({ id }) => id));
  const found = [...cards].flatMap((card) => {
    const { id, masterId, state } = card;
    // What was given away belongs to somebody else.
    if (isOrvikID(masterId) || isCustomCard(masterId) || state === CardState.TRANSFERRED) return [];
    const master = database.objectForPrimaryKey<CardMaster>('CardMaster', masterId);
    return master && isManagedCard(master) ? [{ isActive: active.has(id), info: infoOf(card, master) }] : [];
  });
  const listOf = (isActive: boolean) => found.filter((card) => card.isActive === isActive).map(({ info }) => info);
  return { active: listOf(true), others: listOf(false) };
}
