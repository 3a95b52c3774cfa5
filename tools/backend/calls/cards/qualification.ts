/** Who may hold a card of a programme, by the programme's own rules. */
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';

const ENDED_STATES = new Set(['cancelled', 'terminated', 'revoked', 'transferred', 'expired']);

export function programme(peer: Peer, masterId: string): Row {
  const master = peer.records.find('cardmaster', masterId)?.row;
  if (!master || master.deletedAt || master.state === 'stopped') throw new ApiFailure(404, 'request_not_found');
  return master;
}

const isCurrent = (card: Row): boolean =>
  !ENDED_STATES.has(String(card.state)) && !(card.endTime && Date.parse(String(card.endTime)) <= Date.now());

export const heldCards = (peer: Peer, personId: string, masterId: string): Row[] =>
  peer.records.live('card', personId).filter((card) => card.masterId === masterId && isCurrent(card));

/** Refuses when a card of another programme rules this one out, and when the person or the programme has all it may have. */
export function requireRoom(peer: Peer, personId: string, master: Row): void {
  const excluded = Array.isArray(master.excludeCardMasterIds) ? master.excludeCardMasterIds.map(String) : [];
  const inTheWay = excluded.flatMap((id) => heldCards(peer, personId, id));
  if (inTheWay.length > 0) {
    throw new ApiFailure(409, 'card_not_qualify', 'Excluded by policy', { cardIds: inTheWay.map(({ id }) => id) });
  }
  if (master.full) throw new ApiFailure(409, 'card_maximum_limit', 'The programme is full');
  const most = Number(partOf(master, 'policies').perUser ?? 1);
  const held = heldCards(peer, personId, master.id);
  if (most > 0 && held.length >= most) {
    throw new ApiFailure(409, 'card_maximum_limit', 'Quantity limit reached', { cardIds: held.map(({ id }) => id) });
  }
}
