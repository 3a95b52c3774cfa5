/** The cards that a call may speak of: those of the person who calls. */
import type { PlainObject } from '@/core/util/objects';
import type { Call, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';

/** Also one that was deleted: a repeated call still gets its answer. */
export function ownCard(call: Call, peer: Peer, id = call.requiredText('id')): Row {
  const { personId } = call.requirePerson();
  const stored = peer.records.find('card', id);
  if (stored?.owner !== personId) throw new ApiFailure(404, 'card_not_found');
  return stored.row;
}

/** The time that the device names, unless its clock runs ahead. */
export const momentOf = (call: Call): string =>
  new Date(Math.min(Number(call.fields.at) || call.receivedAt, call.receivedAt)).toISOString();

export interface Flow {
  steps: string[];
  /** Below 0 before the first step. */
  at: number;
}

export function flowOf(card: PlainObject): Flow {
  const { steps, at } = partOf(card, 'flow');
  return { steps: Array.isArray(steps) ? steps.map(String) : [], at: Number(at) || 0 };
}

/** The flow behind a finished step; one that is further on already stays there. */
export function flowPast(step: string, flow: Flow): Flow {
  const next = flow.steps.indexOf(step) + 1;
  return { ...flow, at: Math.min(Math.max(flow.at, next), Math.max(flow.steps.length - 1, 0)) };
}
