/** Messages that the app asks for, and what its person has done with them. */
import { generateId } from '@/core/util/ids';
import { isObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf, type Row } from '../records';
import { ownCard } from './cards/ownCards';
import { mergedMembers } from './sync';

const ownMessages = (call: Call, peer: Peer): Row[] => peer.records.live('message', call.requirePerson().personId);

/** The marks and states of a message as the phone has them; what the phone doesn't name stays. */
function update(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const stored = peer.records.find('message', call.requiredText('id'));
  if (stored?.owner !== personId) throw new ApiFailure(404, 'request_not_found');
  const { when, localStates, deletedAt } = call.fields;
  const changes = {
    ...(isObject(when) && { when: { ...partOf(stored.row, 'when'), ...when } }),
    ...(isObject(localStates) && mergedMembers({ localStates }, call.fields, stored.row)),
    ...(typeof deletedAt === 'string' && { deletedAt }),
  };
  peer.records.put({ id: stored.row.id, _model: 'message', ...changes }, personId);
  return {};
}

/** The brand writes the letter of the template once more, to this card. */
function request(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const card = ownCard(call, peer, call.requiredText('cardId'));
  const templateId = call.requiredText('messageId');
  const template = peer.records.all('message').find(({ row }) => row.templateId === templateId)?.row;
  const master = peer.records.find('cardmaster', call.requiredText('id'))?.row;
  if (!template || !master || card.masterId !== master.id || template.merchantId !== master.merchantId)
    return { messageIds: [] };
  const sent = new Date().toISOString();
  const row = {
    ...template,
    id: generateId(),
    personId,
    cardId: card.id,
    when: { sent, issued: sent, rsrcUpdated: sent },
  };
  return { messageIds: [peer.records.put(row, personId).id] };
}

export const messageCalls: Handlers = {
  'Message.fetch': (call, peer) => {
    const ids = Array.isArray(call.fields.ids) ? call.fields.ids : [];
    return { sync: ownMessages(call, peer).filter(({ id }) => ids.includes(id)) };
  },
  'Message.update': update,
  'Message.request': request,
};
