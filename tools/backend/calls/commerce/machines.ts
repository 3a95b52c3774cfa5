/** Machines open when the money for what may be taken is held. Some are busy, and one stands open already. */
import { Service } from '@/core/errors/codes';
import { getText } from '@/core/util/objects';
import { ApiFailure } from '../../http/failure';
import type { Trade } from './orderDesk';

const REFUSALS: Readonly<Partial<Record<string, string>>> = {
  'UM-BUSY': Service.ORDER.ORDER_MACHINE_BUSY,
  'UM-OPEN': Service.ORDER.ORDER_MACHINE_DOOR_OPENED,
};

export const machineTrade: Trade = {
  read(call) {
    const order = call.record('order');
    const refusal = REFUSALS[getText(order, 'fulfillment.destination.machineId') ?? ''];
    if (refusal) throw new ApiFailure(409, refusal);
    return order;
  },
  fulfil: () => [],
};
