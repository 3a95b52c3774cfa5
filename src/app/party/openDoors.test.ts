/** Machines whose door stands open: whoever has opened it pays for what is taken, and nobody else. */
import { until } from '@/core/testing/until';
import { toHoldLeg, toHoldOrder } from '@/payments/machine/order';
import { standIns } from '@/platform/standIns';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { worldId } from '../../../tools/backend/world/ids';
import { personId } from '../../../tools/backend/world/people';
import { app, methodOf, newCard, PAYER, SHOP, services } from '../testing/payer';

const MACHINE = 'UM-0417';
const holds = () => app.backend.records.live('hold', PAYER).map(({ state }) => state);

beforeEach(async () => {
  standIns.playPayments({ card: { paymentMethodId: 'pm_1', brand: 'Visa', last4: '4242' } });
  await services.paymentService.setupPaymentMethod(newCard);
});

async function standBefore() {
  const placeId = worldId('place', 'umaroku', 'Broth Machine');
  const request = {
    ...{ machine: { id: MACHINE, type: 'vending' }, amount: 20, currency: 'SGD', cardId: SHOP, placeId },
    ...{ masterId: masterId('umaroku'), personId: PAYER, methods: [], mustConfirm: false, isFast: false },
  };
  const [order, leg] = [toHoldOrder(request), toHoldLeg(request, await methodOf('card'))];
  const open = () => services.paymentService.processOrderPayment(order, [leg], request.masterId);
  return { orderId: order.order.id, open };
}

it('calls a machine busy that somebody else has opened, and holds nothing there', async () => {
  app.backend.records.put({ id: 'theirs', _model: 'purchase', status: 'completed' }, personId('mira'));
  app.backend.records.put({ id: MACHINE, _model: 'machine', state: 'open', purchaseId: 'theirs' }, null);
  const { open } = await standBefore();
  await expect(open()).rejects.toMatchObject({ code: 'order_machine_busy' });
  await until(() => holds().join() === 'released');
});

it.each([
  { whose: 'somebody else’s', isOwn: false, held: 'released' },
  { whose: 'one’s own', isOwn: true, held: 'held' },
])('takes an open door for $whose hold, as the order says', async ({ isOwn, held }) => {
  const { orderId, open } = await standBefore();
  const taken = { id: orderId, _model: 'purchase', status: 'completed', intentId: 'pi', touched: [] };
  if (isOwn) app.backend.records.put(taken, PAYER);
  const fault = { kind: 'status', status: 409, code: 'order_machine_door_opened' } as const;
  app.backend.faults.add({ call: 'Cards.orderPay', fault });
  const opened = await open().catch(({ code }) => code);
  if (isOwn) expect(opened).toMatchObject({ success: true });
  else expect(opened).toBe('order_machine_door_opened');
  await until(() => holds().join() === held);
});
