/**
 * Cards that came from somebody else. The giver's card keeps an entry of each share, and what
 * the receiver does with theirs is noted there, so that the giver sees it.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row, type StoredRow } from '../../records';

export const sharingsOf = ({ sharings }: PlainObject): PlainObject[] =>
  Array.isArray(sharings) ? sharings.filter(isObject) : [];

interface Share {
  source: StoredRow;
  entry: PlainObject;
}

function shareOf(peer: Peer, received: Row): Share | null {
  const { sharingId } = partOf(received, 'sharer');
  for (const source of sharingId ? peer.records.all(received._model) : []) {
    const entry = sharingsOf(source.row).find(({ id }) => id === sharingId);
    if (entry) return { source, entry };
  }
  return null;
}

function changeEntry(peer: Peer, { source, entry }: Share, when: PlainObject, more: PlainObject = {}): Row {
  const changed = { ...entry, when: { ...partOf(entry, 'when'), ...when } };
  const sharings = sharingsOf(source.row).map((sharing) => (sharing.id === entry.id ? changed : sharing));
  return peer.records.put({ id: source.row.id, _model: source.row._model, sharings, ...more }, source.owner);
}

/** The money has gone over with the friend's yes: it must not lie on two cards. */
const emptied = ({ storedValue }: Row): PlainObject =>
  isObject(storedValue) ? { storedValue: { ...storedValue, balance: 0 } } : {};

/** Notes for the giver what became of the share; nothing for a card that nobody shared. */
export function noteShare(peer: Peer, received: Row, event: 'accepted' | 'declined' | 'registered', at: string): void {
  const share = shareOf(peer, received);
  if (!share || partOf(share.entry, 'when')[event]) return;
  const isTransfer = share.entry.mode === 'transfer';
  const gone = { state: 'transferred', ...emptied(share.source.row) };
  const changes = event === 'declined' ? { state: 'active' } : gone;
  const source = changeEntry(peer, share, { [event]: at }, isTransfer ? changes : {});
  if (event === 'declined' && isTransfer) tellOfReturn(peer, share, source);
}

/** The giver has it again, and nothing else would say so. */
function tellOfReturn(peer: Peer, { source: { owner }, entry }: Share, { id, _model, cardId = id }: Row): void {
  const model = _model === 'card' ? 'Card' : 'Offer';
  const payload = { fetch: [{ model, ids: [id] }], nav: { route: [{ card: { id: cardId } }] } };
  const body = "Didn't take your gift. It's yours again.";
  if (owner) peer.push(owner, { title: partOf(entry, 'recipient').name, body, payload });
}

/**
 * Takes the share back, and with it what the receiver has of it: nothing before they are with us. Too late once they
 * have accepted.
 */
export function cancelShare(peer: Peer, { id, _model }: Row, sharingId: string): Row {
  const source = peer.records.find(_model, id);
  const entry = source && sharingsOf(source.row).find((sharing) => sharing.id === sharingId);
  if (!entry) throw new ApiFailure(404, 'share_not_found');
  const { accepted, cancelled, declined } = partOf(entry, 'when');
  if (cancelled || declined) return source.row;
  if (accepted) throw new ApiFailure(409, 'request_conflict', 'Already accepted', { sync: [source.row] });
  const received = peer.records.all(_model).find(({ row }) => partOf(row, 'sharer').sharingId === sharingId);
  if (received) peer.records.remove(_model, received.row.id);
  const isTransfer = entry.mode === 'transfer';
  return changeEntry(
    peer,
    { source, entry },
    { cancelled: new Date().toISOString() },
    isTransfer ? { state: 'active' } : {},
  );
}

/** The person leaves: what they gave and nobody has taken yet is taken back, what they were given goes back. */
export function endShares(peer: Peer, personId: string): void {
  const isOpen = ({ when }: PlainObject) => !isObject(when) || Object.keys(when).every((event) => event === 'received');
  for (const row of ['card', 'offer'].flatMap((model) => peer.records.live(model, personId))) {
    for (const { id } of sharingsOf(row).filter(isOpen)) cancelShare(peer, row, String(id));
    const share = shareOf(peer, row);
    if (share && isOpen(share.entry)) noteShare(peer, row, 'declined', new Date().toISOString());
  }
}

/**
 * A friend's card holds money for the person only from their yes on: until then the friend can have it back. One that
 * is deleted or given away holds none.
 */
export function requireYes(card: Row): Row {
  const { accepted } = partOf(card, 'when');
  if (card.deletedAt) throw new ApiFailure(404, 'card_not_found', 'The card is deleted');
  if (card.state === 'transferring' || card.state === 'transferred')
    throw new ApiFailure(409, 'request_conflict', 'The card is given away');
  if (partOf(card, 'sharer').sharingId && !accepted)
    throw new ApiFailure(409, 'request_conflict', 'The card is not accepted yet');
  return card;
}

/** Refuses what can no longer be answered; the refusal brings the receiver's card as it is now. */
export function requireOpenShare(peer: Peer, received: Row): void {
  if (!partOf(received, 'sharer').sharingId) return;
  const share = shareOf(peer, received);
  const refuse = (code: string) => new ApiFailure(409, code, code, { sync: [received] });
  const isGiverGone = peer.records.find('person', share?.source.owner ?? '')?.row.deletedAt;
  if (!share || isGiverGone) throw refuse('share_not_found');
  if (partOf(share.entry, 'when').cancelled) throw refuse('share_recalled');
  const { personId } = partOf(share.entry, 'recipient');
  if (personId && personId !== received.personId) throw refuse('share_inconsistent');
}
