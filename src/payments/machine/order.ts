/** An order without items, and the payment that holds its money: what was taken out is charged later. */
import { type CheckoutPayload, fromHold, toCheckoutPayload } from '@/commerce/orders';
import { resolveThrough, type Through } from '@/commerce/through';
import { DestinationType, FulfillmentStatus, FulfillmentType, OrderState } from '@/commerce/vocabulary';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import type { PaymentMethod } from '../methods';
import type { PaymentLeg } from '../payment';
import type { HoldRequest } from './request';

const positionsOf = (spot: PlainObject | undefined): { readonly key: string; readonly value: string }[] =>
  objectsIn(getField(spot, 'position', 'list')).map(({ key, value }) => ({ key: String(key), value: String(value) }));

/** For the reports of whoever runs machines: which one it was, and where. */
function attributionOf({ machine, placeId, through }: HoldRequest): Through | undefined {
  const { id, type, provider, spot } = machine;
  const positions = positionsOf(spot);
  return resolveThrough({
    explicitThrough: through,
    base: {
      type: 'orvik',
      format: 'vending',
      location: {
        placeId,
        position: positions.length > 0 ? positions : [{ key: type, value: id }],
        type: getText(spot, 'type') ?? type,
      },
      context: { referenceId: id, provider },
    },
  });
}

/** A new one for each try: the server has decided on the last. */
export function toHoldOrder(request: HoldRequest): CheckoutPayload {
  const { machine, amount, currency, cardId, masterId, personId, placeId, saveMethod } = request;
  const { spot } = machine;
  const positions = positionsOf(spot).map((position) => ({ ...position, label: position.key }));
  const geo = getField(spot, 'geo', 'object');
  const order = fromHold({
    masterId,
    personId,
    cardId,
    currency,
    amount,
    storeId: placeId,
    state: OrderState.ACTIVE,
    fulfillment: {
      type: FulfillmentType.VENDING,
      status: FulfillmentStatus.PENDING,
      destination: {
        type: machine.type === 'smartfridge' ? DestinationType.SMARTFRIDGE : DestinationType.VENDING,
        machineId: machine.id,
        placeId,
        name: getText(spot, 'name') ?? machine.type,
        street: '',
        city: '',
        state: '',
        postCode: '',
        country: '',
        ...(geo && { geo }),
        ...(positions.length > 0 && { position: positions }),
      },
    },
  });
  const options = { capture: false, skipItems: true, ...(saveMethod !== undefined && { saveMethod }) };
  return toCheckoutPayload({ order, cardId, through: attributionOf(request), ...options });
}

export function toHoldLeg(request: HoldRequest, method: PaymentMethod): PaymentLeg {
  const { machine, amount, currency, cardId, masterId, personId, placeId, payee } = request;
  const { type, provider, key, paymentMethodId, customerId } = method;
  const metadata = { machineId: machine.id, machineType: machine.type, provider: machine.provider };
  return {
    method: type,
    provider,
    amount,
    currency,
    masterId,
    cardId,
    placeId,
    payee: method.payee ?? payee,
    // The balance that was chosen, which can lie on another card than the one that the machine asks for.
    ...(method.cardId && { key }),
    capture: false,
    details: { totalPrice: amount, currency, items: [], intent: { metadata } },
    credentials: { personId, paymentMethodId, customerId },
  };
}
