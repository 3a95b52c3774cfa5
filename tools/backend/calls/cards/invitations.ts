/** Cards that a brand or a friend has sent: told of, accepted or declined, and activated by a code. */
import type { Call, Handlers, Peer } from '../../call';
import { mobileKey } from '../../codes';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { flowOf, momentOf, ownCard } from './ownCards';
import { noteShare, requireOpenShare } from './shares';

function accept(call: Call, peer: Peer): { sync: Row[] } {
  const card = ownCard(call, peer);
  requireOpenShare(peer, card);
  if (card.deletedAt) throw new ApiFailure(404, 'card_not_found', 'The card is gone', { sync: [card] });
  const when = partOf(card, 'when');
  if (when.accepted) return { sync: [card] };
  const accepted = momentOf(call);
  const flow = flowOf(card);
  const { id, _model } = card;
  const at = Math.max(flow.at, 0);
  const isComplete = flow.steps[at] === 'done';
  const changes = { when: { ...when, accepted }, flow: { ...flow, at }, ...(isComplete && { state: 'active' }) };
  const changed = peer.records.put({ id, _model, ...changes }, String(card.personId));
  noteShare(peer, changed, 'accepted', accepted);
  return { sync: [changed] };
}

function decline(call: Call, peer: Peer): { sync: Row[] } {
  const card = ownCard(call, peer);
  const when = partOf(card, 'when');
  if (when.declined) return { sync: [card] };
  requireOpenShare(peer, card);
  // A no that waited in a phone for the network must not undo the yes that was said on another one meanwhile.
  if (when.accepted || when.registered || when.paid)
    throw new ApiFailure(409, 'request_conflict', 'The card is accepted', { sync: [card] });
  const declined = momentOf(call);
  const { id, _model } = card;
  const changes = { when: { ...when, declined }, state: 'cancelled', deletedAt: declined };
  const changed = peer.records.put({ id, _model, ...changes }, String(card.personId));
  noteShare(peer, changed, 'declined', declined);
  return { sync: [changed] };
}

/** Those of the ids that are the caller's cards; a card may have gone since the app listed it. */
function ownCards(call: Call, peer: Peer, field: string): Row[] {
  const { personId } = call.requirePerson();
  const ids = call.fields[field];
  return (Array.isArray(ids) ? ids : []).flatMap((id) => {
    const stored = peer.records.find('card', String(id));
    return stored?.owner === personId ? [stored.row] : [];
  });
}

/** Sets the time of an event that each card meets once. */
function note(event: string, at: string, cards: readonly Row[], peer: Peer): void {
  for (const card of cards) {
    const { id, _model, personId } = card;
    const when = partOf(card, 'when');
    if (!when[event]) peer.records.put({ id, _model, when: { ...when, [event]: at } }, String(personId));
  }
}

/** The app moves the card on by itself and uploads that; the answer brings no row, or the card would move twice. */
function activate(call: Call, peer: Peer): object {
  const card = ownCard(call, peer);
  const mobile = mobileKey(call.requiredText('mobile'));
  peer.codes.redeem(peer.codes.tokenFor(mobile), call.requiredText('code'));
  const { id, _model } = card;
  const activated = momentOf(call);
  const changes = { state: 'active', activeTime: activated, when: { ...partOf(card, 'when'), activated } };
  peer.records.put({ id, _model, ...changes }, String(card.personId));
  return {};
}

export const invitationCalls: Handlers = {
  'Cards.accept': accept,
  'Cards.decline': decline,
  'Cards.notified': (call, peer) => {
    note('notified', momentOf(call), ownCards(call, peer, 'idList'), peer);
    return {};
  },
  'Cards.fetch': (call, peer) => {
    note('received', momentOf(call), ownCards(call, peer, 'ids'), peer);
    return {};
  },
  'Cards.requestActivate': (call, peer) => {
    ownCard(call, peer);
    peer.codes.request(call.requiredText('mobile'));
    return {};
  },
  'Cards.activate': activate,
};
