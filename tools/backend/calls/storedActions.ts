/**
 * Commands and invitations that wait for a person. They only travel down, so the end of one has
 * to be learned from what the person does: the answer to an invitation, or the call that the
 * command makes.
 */
import { getText, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../call';
import { partOf, type Row } from '../records';

function end(peer: Peer, personId: string, isDone: (action: Row) => boolean): void {
  for (const { id } of peer.records.live('action', personId).filter(isDone)) peer.records.remove('action', id);
}

const ANSWERS = new Set(['accepted', 'declined']);

/** Learns from an application event that the person has answered. */
export function noteAnswer(peer: Peer, personId: string, event: PlainObject): void {
  const id = getText(event, 'data.context.engageId');
  if (id && event.object === 'engagement' && ANSWERS.has(String(event.action)))
    end(peer, personId, (action) => action.id === id);
}

/** A call was made for the offer: whatever was to make it has done so. */
export const noteOfferCall = (peer: Peer, personId: string, verb: string, offerId: string): void =>
  end(peer, personId, (action) => {
    const command = partOf(action, 'data');
    const { id, offerId: named } = partOf(command, 'data');
    return String(command.object).startsWith('offer') && command.action === verb && (named ?? id) === offerId;
  });
