/** Giving cards to other people: to keep one's own and invite them, or to pass it on. */
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../../call';
import { mobileKey } from '../../codes';
import { ApiFailure } from '../../http/failure';
import type { Row } from '../../records';
import { accountOf } from '../accountRows';
import { issueCard, signupSteps } from './issue';
import { ownCard } from './ownCards';
import { programme, requireRoom } from './qualification';
import { cancelShare, requireYes, sharingsOf } from './shares';

const refusal = (cause: unknown): PlainObject => {
  if (!(cause instanceof ApiFailure)) throw cause;
  const code = cause.code === 'card_maximum_limit' ? 'share_already_have' : cause.code;
  return { shared: false, reason: { code, message: code } };
};

/** What moves with a card that is passed on. */
const worthOf = ({ storedValue, imageIndex, endTime }: Row): PlainObject => ({ storedValue, imageIndex, endTime });

/** Makes the receiver's own records, which name who they are from. Begins with what the receiver hears of first. */
export type Issue = (receiverId: string, sharer: PlainObject, mode: string) => readonly [Row, ...Row[]];

const issueLike =
  (peer: Peer, source: Row): Issue =>
  (receiverId, sharer, mode) => {
    const master = programme(peer, String(source.masterId));
    requireRoom(peer, receiverId, master);
    const steps = signupSteps(master).filter((step) => step !== 'payment');
    const card = issueCard(peer, receiverId, master, {
      preIssued: true,
      sharer,
      ...(mode === 'transfer' && worthOf(source)),
      // It begins with the receiver's yes.
      flow: { steps: mode === 'transfer' ? steps : signupSteps(master), at: -1 },
    });
    return [card];
  };

/** Brings it to the receiver's phone. */
function tell(peer: Peer, receiverId: string, giver: unknown, rows: ReturnType<Issue>): void {
  const [{ id, _model, cardId = id, masterId, title }] = rows;
  const name = title ?? peer.records.find('cardmaster', String(masterId))?.row.name;
  peer.push(receiverId, {
    title: giver,
    body: `Has something for you: ${name}`,
    payload: {
      fetch: rows.map((row) => ({ model: row._model === 'card' ? 'Card' : 'Offer', ids: [row.id] })),
      nav: { route: [{ card: { id: cardId } }], engage: { object: _model, param: { id, cardId } } },
    },
  });
}

function give(peer: Peer, source: Row, mode: string, recipient: PlainObject, issue: Issue): PlainObject {
  const mobile = mobileKey(String(recipient.mobile));
  if (mobile.length < 8) throw new ApiFailure(400, 'account_mobile_invalid');
  const receiverId = String(accountOf(mobile, peer).personId);
  if (receiverId === source.personId) throw new ApiFailure(409, 'share_to_self');
  const giver = peer.records.find('person', String(source.personId))?.row;
  const id = generateId();
  const { personId, id: originId } = source;
  const sharer = { id, sharingId: id, personId, name: giver?.fullName, mode, originId };
  tell(peer, receiverId, sharer.name, issue(receiverId, sharer, mode));
  return {
    id,
    sourceType: source.kind === 'ticket' ? 'ticket' : source._model,
    sourceId: source.id,
    originId,
    generation: 0,
    mode,
    recipient: { ...recipient, mobile: `+${mobile}`, personId: receiverId },
    when: {},
    createdAt: new Date().toISOString(),
  };
}

/** The answer says of each receiver whether it went well. `more` is what giving it changes besides the state. */
export function shareWith(call: Call, peer: Peer, source: Row, issue: Issue, more: PlainObject = {}): object {
  const mode = call.text('mode') || 'invite';
  if (mode === 'transfer' && source.state === 'transferring') throw new ApiFailure(409, 'share_already_have');
  const given: PlainObject[] = [];
  const recipients = call.records('recipients').map((recipient) => {
    try {
      given.push(give(peer, source, mode, recipient, issue));
      return { shared: true };
    } catch (cause) {
      return refusal(cause);
    }
  });
  const { id, _model } = source;
  const change = given.length > 0 ? { ...(mode === 'transfer' && { state: 'transferring' }), ...more } : {};
  const sharings = [...sharingsOf(source), ...given];
  return { recipients, sync: [peer.records.put({ id, _model, sharings, ...change }, String(source.personId))] };
}

export const sharingCalls: Handlers = {
  'Cards.shareToMany': (call, peer) => {
    const source = ownCard(call, peer);
    // What is on its way to somebody is refused in words of its own.
    if (source.state !== 'transferring') requireYes(source);
    return shareWith(call, peer, source, issueLike(peer, source));
  },
  'Cards.shareCancel': (call, peer) => ({
    sync: [cancelShare(peer, ownCard(call, peer), call.requiredText('sharingId'))],
  }),
};
