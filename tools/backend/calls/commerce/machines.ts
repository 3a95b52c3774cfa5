/**
 * Machines open when the money for what may be taken is held, and charge what was taken when their door closes.
 *
 * At the control address: `{"machine":"UM-0417","state":"busy"}` puts one into another state (see world/machines.ts);
 * `{"machine":"UM-0417","taken":2}` closes the door of an open one, after so many things were taken out.
 */
import { Service } from '@/core/errors/codes';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { cents } from '../../money';
import { partOf, type Row } from '../../records';
import { MACHINES, type MachineState } from '../../world/machines';
import { receiptRow } from '../../world/receipts';
import { programme } from '../cards/qualification';
import type { Trade } from './orderDesk';
import { giveBackParts, takeParts } from './parts';

const REFUSALS: Readonly<Partial<Record<string, string>>> = {
  busy: Service.ORDER.ORDER_MACHINE_BUSY,
  away: Service.ORDER.ORDER_MACHINE_UNAVAILABLE,
  open: Service.ORDER.ORDER_MACHINE_DOOR_OPENED,
} satisfies Partial<Record<MachineState, string>>;

const machineOf = (order: PlainObject): string => getText(order, 'fulfillment.destination.machineId') ?? '';

const put = (peer: Peer, id: string, changes: PlainObject): Row =>
  peer.records.put({ id, _model: 'machine', ...changes }, null);
const stateOf = (peer: Peer, id: string): unknown =>
  peer.records.find('machine', id)?.row.state ?? MACHINES[id]?.state ?? 'away';

const openerOf = (peer: Peer, id: string): string | null | undefined =>
  peer.records.find('purchase', String(peer.records.find('machine', id)?.row.purchaseId))?.owner;

export const machineTrade: Trade = {
  read(call, peer) {
    const order = call.record('order');
    const machine = machineOf(order);
    const state = stateOf(peer, machine);
    const isOwn = openerOf(peer, machine) === call.requirePerson().personId;
    // Whoever has opened the door pays for what is taken: to everybody else the machine is busy.
    const refusal = REFUSALS[state === 'open' && !isOwn ? 'busy' : String(state)];
    if (refusal) throw new ApiFailure(409, refusal);
    return order;
  },
  fulfil(peer, order, { id: purchaseId }) {
    put(peer, machineOf(order), { state: 'open', purchaseId });
    return [];
  },
};

/** What wasn't needed goes back to the balance that it was held on; a fridge that held nothing takes it now. */
function charge(peer: Peer, purchase: Row, owner: string, due: number): void {
  const [part] = Array.isArray(purchase.parts) ? purchase.parts : [];
  const order = partOf(purchase, 'order');
  const held = Number(partOf({ part }, 'part').amount ?? 0);
  const id = getText({ part }, 'part.id') ?? String(order.cardId);
  const rest = cents(due - held) / 100;
  const change = { model: 'card', id, amount: Math.abs(rest) } as const;
  const hasBalance = Object.keys(partOf(peer.records.find('card', id)?.row ?? {}, 'storedValue')).length > 0;
  if (rest < 0 && part) giveBackParts(peer, [change], owner);
  if (rest > 0 && hasBalance) takeParts(peer, [change], owner);
}

function close(peer: Peer, id: string, taken: number): void {
  const purchaseId = String(peer.records.find('machine', id)?.row.purchaseId);
  const purchase = peer.records.find('purchase', purchaseId);
  const { item } = MACHINES[id] ?? {};
  if (!purchase?.owner || !item) throw new ApiFailure(422, 'request_validation_error', 'No such open machine');
  const { row, owner } = purchase;
  const due = cents(item.price * taken) / 100;
  charge(peer, row, owner, due);
  put(peer, id, { state: 'ready', purchaseId: null });
  if (taken === 0) return;
  const order = partOf(row, 'order');
  const items = [{ title: item.title, quantity: taken, price: due }];
  const master = programme(peer, String(order.masterId));
  peer.records.put(
    receiptRow({ ...order, items, totalPrice: due }, master, { id: purchaseId, personId: owner }),
    owner,
  );
}

export function obeyMachine({ machine, state, taken }: PlainObject, peer: Peer): void {
  const id = String(machine);
  if (!Object.hasOwn(MACHINES, id)) throw new ApiFailure(422, 'request_validation_error', 'No such machine');
  if (typeof taken === 'number') close(peer, id, taken);
  else put(peer, id, { state });
}
