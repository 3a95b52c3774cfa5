/**
 * Tells the backend how to misbehave and what happens in its world, for those who are no test in
 * its process: `curl localhost:4600/control -d '{"call":"Sync","times":2,"fault":{"kind":"delay","ms":3000}}'`.
 *
 * - `fault`, with `call` and `times`: see http/faults.ts; `clear` ends them all
 * - `expireTokens`, `expireLinks`, `expireSessions`: sign-ins, links to own pictures and sign-ons at
 *   brands' sites lapse; `tokenLifetimeSeconds` is for the next sign-ins
 * - `put`, with `owner`: a record changes, such as a badge
 * - `publish`: the applet of that key gets a new version
 * - `socket`: live connections whose path begins so hear `say`, break (`drop`) or are closed (`close`)
 * - `crowd`: somebody with 500 cards moves in
 * - `paid`: the bank or the wallet reports the order of this id as paid
 * - `push`: somebody's phones get a message, see pushes.ts
 * - `till`: see till.ts
 * - `machine`: see calls/commerce/machines.ts
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Peer } from './call';
import { obeyMachine } from './calls/commerce/machines';
import { reportPaid } from './calls/commerce/orderDesk';
import { ApiFailure } from './http/failure';
import { type Fault, type Faults, isFault } from './http/faults';
import type { Sockets } from './http/sockets';
import { sendPush } from './pushes';
import type { Records } from './records';
import { newsOf, obeyTill } from './till';
import { publishApplet } from './web/applets';
import { crowd } from './world/crowd';

function faultOf(value: PlainObject): Fault {
  if (isFault(value)) return value;
  throw new ApiFailure(422, 'request_validation_error', 'No such fault');
}

/** A record as the server would change it: a badge, another offer. */
function putRow(row: PlainObject, owner: unknown, records: Records): void {
  const { id, _model } = row;
  if (typeof id !== 'string' || typeof _model !== 'string')
    throw new ApiFailure(422, 'request_validation_error', 'A record needs "id" and "_model"');
  records.put({ ...row, id, _model }, typeof owner === 'string' ? owner : null);
}

export function obey(order: PlainObject, faults: Faults, sockets: Sockets, peer: Peer): void {
  const { records, tokens, links, sessions } = peer;
  if (order.clear) faults.clear();
  if (order.expireTokens) tokens.expireAll();
  if (order.expireLinks) links.expireAll();
  if (order.expireSessions) sessions.expireAll();
  if (typeof order.publish === 'string') publishApplet(records, order.publish);
  if (isObject(order.put)) putRow(order.put, order.owner, records);
  if (order.socket !== undefined) sockets.obey(order);
  const changed = order.till ? obeyTill(order, peer) : undefined;
  const push = order.push === true && changed ? newsOf(changed) : order.push;
  if (isObject(push)) sendPush(push, peer);
  if (order.machine) obeyMachine(order, peer);
  if (typeof order.paid === 'string') reportPaid(peer, order.paid);
  if (order.crowd) for (const { row, owner } of crowd()) records.put(row, owner);
  if (typeof order.tokenLifetimeSeconds === 'number') tokens.lifetimeSeconds = order.tokenLifetimeSeconds;
  if (!isObject(order.fault)) return;
  faults.add({
    fault: faultOf(order.fault),
    call: typeof order.call === 'string' ? order.call : undefined,
    times: typeof order.times === 'number' ? order.times : undefined,
  });
}
