/**
 * Commands behind codes and links. A printed code names one; a code that works once also carries
 * a token, for which the command is handed out a single time.
 */
import type { Call, Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf, type Row } from '../records';
import { heldCards } from './cards/qualification';

const timeOf = (value: unknown): number => (value ? Date.parse(String(value)) : Number.NaN);

/** People invite each other to a programme by the end of its id. */
const INVITATION_LENGTH = 6;

function invitationOf(code: string, peer: Peer): Row | undefined {
  if (code.length !== INVITATION_LENGTH) return undefined;
  const master = peer.records.all('cardmaster').find(({ row }) => String(row.id).endsWith(code));
  return (
    master && {
      id: code,
      _model: 'intent',
      command: { id: code, object: 'card', action: 'request', data: { masterId: master.row.id } },
    }
  );
}

function intentOf(call: Call, peer: Peer): Row {
  const id = call.requiredText('id');
  const intent = peer.records.find('intent', id)?.row ?? invitationOf(id, peer);
  if (!intent || intent.deletedAt) throw new ApiFailure(404, 'action_not_found');
  if (intent.disabled) throw new ApiFailure(409, 'action_disabled');
  if (timeOf(intent.startTime) > Date.now()) throw new ApiFailure(409, 'action_not_start');
  if (timeOf(intent.endTime) < Date.now()) throw new ApiFailure(409, 'action_has_expired');
  return intent;
}

const REPEATED_MS = 60_000;

/** Only whoever used the token gets its command again, and soon: the first answer may have been lost. */
function spendToken(token: string, intent: Row, personId: string, peer: Peer): void {
  const tokens = Array.isArray(intent.tokens) ? intent.tokens : [];
  if (!tokens.includes(token)) throw new ApiFailure(404, 'action_not_found');
  const used = partOf(intent, 'used');
  const { personId: user, at } = partOf(used, token);
  if (!user) {
    const use = { personId, at: new Date().toISOString() };
    peer.records.put({ id: intent.id, _model: 'intent', used: { ...used, [token]: use } }, null);
  } else if (user !== personId || timeOf(at) < Date.now() - REPEATED_MS) throw new ApiFailure(409, 'action_used');
}

/** The card that the code needs, as the app was told before. */
function requireCard(intent: Row, personId: string, peer: Peer): void {
  const { cardRequired, cardMasterIds } = partOf(partOf(intent, 'definition'), 'data');
  const masters = Array.isArray(cardMasterIds) ? cardMasterIds.map(String) : [];
  const isHeld = masters.some((id) => heldCards(peer, personId, id).length > 0);
  if (cardRequired && !isHeld) throw new ApiFailure(409, 'card_is_required');
}

export const actionCalls: Handlers = {
  /** Of a code that works once only what it needs. */
  'Actions.get': (call, peer) => {
    const { definition, command } = intentOf(call, peer);
    return definition ?? command;
  },

  'Actions.intent': (call, peer) => {
    const { personId } = call.requirePerson();
    const intent = intentOf(call, peer);
    requireCard(intent, personId, peer);
    if (intent.tokens) spendToken(String(call.record('data').o), intent, personId, peer);
    return intent.command;
  },
};
