/**
 * Tells the backend how to misbehave, for those who are no test in its process:
 * `curl localhost:4600/control -d '{"call":"Sync","times":2,"fault":{"kind":"delay","ms":3000}}'`.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Peer } from './call';
import { ApiFailure } from './http/failure';
import { type Fault, type Faults, isFault } from './http/faults';
import { crowd } from './world/crowd';

function faultOf(value: PlainObject): Fault {
  if (isFault(value)) return value;
  throw new ApiFailure(422, 'request_validation_error', 'No such fault');
}

export function obey(order: PlainObject, faults: Faults, { records, tokens, links }: Peer): void {
  if (order.clear) faults.clear();
  if (order.expireTokens) tokens.expireAll();
  if (order.expireLinks) links.expireAll();
  if (order.crowd) for (const { row, owner } of crowd()) records.put(row, owner);
  if (typeof order.tokenLifetimeSeconds === 'number') tokens.lifetimeSeconds = order.tokenLifetimeSeconds;
  if (!isObject(order.fault)) return;
  faults.add({
    fault: faultOf(order.fault),
    call: typeof order.call === 'string' ? order.call : undefined,
    times: typeof order.times === 'number' ? order.times : undefined,
  });
}
