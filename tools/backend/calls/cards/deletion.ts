/**
 * A phone that deletes a card sends it as it knew it. What has been accepted or paid on another phone
 * meanwhile would be lost with the card, and nobody has said yes to that.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { partOf, type Row } from '../../records';

const TAKEN = ['accepted', 'paid', 'registered'] as const;

const balanceOf = (card: PlainObject): number => Number(partOf(card, 'storedValue').balance ?? 0);
const endOf = ({ endTime }: PlainObject): number => (endTime ? Date.parse(String(endTime)) : 0);

function isAbout({ order, touched, cardId }: Row, card: Row): boolean {
  const ids = Array.isArray(touched) ? touched.filter(isObject).map(({ id }) => id) : [];
  return [...ids, cardId, partOf({ order }, 'order').cardId].includes(card.id);
}

/** Whether the phone didn't know what the card holds by now. */
export function isDeletedUnawares(peer: Peer, deleted: PlainObject, card: Row): boolean {
  const master = peer.records.find('cardmaster', String(card.masterId))?.row ?? {};
  // What people enter themselves is theirs to delete.
  if (!deleted.deletedAt || card.deletedAt || partOf(master, 'features').managed !== true) return false;
  const [known, present] = [partOf(deleted, 'when'), partOf(card, 'when')];
  const since = Date.parse(String(deleted.deletedAt));
  return (
    balanceOf(card) > balanceOf(deleted) ||
    endOf(card) > endOf(deleted) ||
    TAKEN.some((event) => present[event] && !known[event]) ||
    peer.records
      .live('purchase', String(card.personId))
      .some((purchase) => Date.parse(String(purchase.createdAt)) > since && isAbout(purchase, card))
  );
}
