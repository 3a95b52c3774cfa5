/** Lina, who has a shop's card and everything to pay with, for tests of what becomes of the money. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { PaymentMethod } from '@/payments/methods';
import type { PaymentLeg, PaymentResult } from '@/payments/payment';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { PaymentCapabilityDetector } from '@/settings/capabilities/payment';
import { cardId, personId } from '../../../tools/backend/world/people';
import { bootstrapParty, getPendingUpgradeUpload, resetPartyBootstrap } from '../party/bootstrap';
import { disposePartyServices } from '../party/disposal';
import { triggerPartySyncPhases } from '../party/syncPhases';
import { startTestApp, type TestApp } from './testApp';

// Nobody looks at sheets here.
jest.mock('@/payments/machine/openMachineSheet', () => ({}));
jest.mock('@/payments/sheet/openPaymentSheet', () => ({}));
jest.mock('@/payments/recovery/recoverySheet', () => ({}));
jest.mock('@/shared/ui/overlays/showDialog', () => ({}));

export const SHOP = cardId('lina', 'morrowbean');
export const PAYER = personId('lina');
export const newCard = { type: 'card', provider: 'stripe', personId: PAYER, source: 'payment_sheet' } as const;

export let app: TestApp;
export let services: Awaited<ReturnType<typeof bootstrapParty>>;

export async function start(): Promise<void> {
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
}

/** As after a killed process: nothing is left but what was stored. */
export async function restart(): Promise<void> {
  await disposePartyServices();
  resetPartyBootstrap();
  await start();
}

beforeEach(async () => {
  await SecureStorageService.deleteCredentials(SecurityDomain.PAYMENT, `${PAYER}.methods`);
  app = await startTestApp();
  await app.signIn('lina');
  const storedValue = { balance: 30, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  app.backend.records.put({ id: cardId('lina', 'cinevane'), _model: 'card', storedValue }, PAYER);
  PaymentCapabilityDetector.resetCache();
  standIns.setNativePay(true);
  standIns.setDevice({ isPackageInstalled: async () => true });
  await start();
});
afterEach(disposePartyServices);

export async function checkOut(sku = 'huila', unitPrice = 24) {
  const { bagService } = services;
  await bagService.addItem(SHOP, 'default', { sku, variantId: sku, title: sku, unitPrice });
  const bag = await bagService.refresh(SHOP, 'default');
  if (!bag) throw new Error('No bag');
  const order = { cardId: SHOP, bagData: bag.toJSON(), mode: 'orderpay', userId: PAYER } as const;
  return bagService.prepareCheckout(order);
}
export type Checkout = Awaited<ReturnType<typeof checkOut>>;

export const methods = (): Promise<readonly PaymentMethod[]> =>
  services.paymentService.getAvailableMethods({ cardId: SHOP });

export async function methodOf(type: string): Promise<PaymentMethod> {
  const found = (await methods()).find((method) => method.type === type);
  if (!found) throw new Error(`Nobody can pay by ${type}`);
  return found;
}

/** As the payment sheet builds it. */
export function legOf(
  { type, provider, key, payee, paymentMethodId, customerId }: PaymentMethod,
  amount: number,
): PaymentLeg {
  const credentials = { personId: PAYER, paymentMethodId, customerId };
  return { method: type, provider, key, payee, amount, currency: 'SGD', cardId: SHOP, credentials };
}

export async function pay({ payload, checkoutId }: Checkout, type: string, amount?: number): Promise<PaymentResult> {
  const leg = legOf(await methodOf(type), amount ?? payload.order.totalPrice);
  const bag = { cardId: SHOP, bagName: 'default', checkoutId };
  return services.paymentService.processOrderPayment(payload, [leg], payload.order.masterId, bag);
}

export const itemsInBag = async (): Promise<number> =>
  (await services.bagService.getBagByName(SHOP, 'default'))?.toJSON().items.length ?? 0;
export const ordersOf = (status: string) =>
  app.backend.records.live('purchase', PAYER).filter((purchase) => purchase.status === status).length;

/** Orders that stand, orders that were cancelled, things in the bag, orders that the phone still asks about. */
export const state = async () => [
  ordersOf('completed'),
  ordersOf('cancelled'),
  await itemsInBag(),
  services.openOrders.count,
];
export const PAID = [1, 0, 0, 0];
export const UNPAID = [0, 1, 1, 0];

export const amountOf = (storedValue: unknown): number => Number(getValue(storedValue, 'balance'));

/** What the link that a wallet opens is turned into. */
export function comeBack(correlationId: string, changes: object = {}): void {
  bus.emit(Events.PAYMENT_REDIRECT_RECEIVED, { correlationId, success: true, ...changes });
}

export const nextRedirect = () =>
  new Promise<{ correlationId: string }>((resolve) => {
    const stop = bus.on(Events.PAYMENT_REDIRECT_REQUIRED, (redirect) => {
      stop();
      resolve(redirect);
    });
  });
export const recovery = () =>
  new Promise<{ success: boolean }>((resolve) => {
    const stop = bus.on(Events.PAYMENT_RECOVERY_COMPLETED, (end) => {
      stop();
      resolve(end);
    });
  });
