/**
 * One phone of the soak: a process with all services of the signed-in mode and no screens, on files of its own. It
 * does what it is told and says what a person would have been told.
 */
import { connectFloors } from '@/app/connections';
import { bootstrapParty, getPendingUpgradeUpload } from '@/app/party/bootstrap';
import { disposePartyServices } from '@/app/party/disposal';
import { triggerPartySyncPhases } from '@/app/party/syncPhases';
import { claimPhone } from '@/app/personalData';
import { LogoutService } from '@/app/signOut';
import { buildCheckoutPayload } from '@/cards/purchase/checkoutPayload';
import { requireUnpaid } from '@/cards/purchase/paidElsewhere';
import { fromItems, toCheckoutPayload } from '@/commerce/orders';
import { AppError, toAppError } from '@/core/errors/appError';
import { ACTION, NETWORK, Service, UNKNOWN } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { setLogLevel } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { isObject, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { DatabaseManager } from '@/data/database/manager';
import type { Card } from '@/data/records/cards/card';
import type { Offer } from '@/data/records/offers/offer';
import { EntityType } from '@/data/records/person/sharing';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { MachineHold } from '@/payments/machine/hold';
import type { PaymentMethod } from '@/payments/methods';
import { clock } from '@/platform/clock';
import { standIns } from '@/platform/standIns';
import { shouldAutoDefer } from '@/remote/api/retry';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getRemoteService } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';
import { findTransfer } from '@/sharing/gifts';
import { type Answer, type Order, PAGE, type PhoneState } from './orders';

declare global {
  /** Spares the next phones the compiling of what this one has used. */
  var keepCode: (() => void) | undefined;
}

/** Seconds of waiting pass in a fraction, on this side of the network alone. */
const HASTE = 10;
const BAG = 'default';
/** Beside a network and a server in trouble: an answer that couldn't be read, say. */
const UNSURE: readonly string[] = [UNKNOWN.UNKNOWN_GENERIC, NETWORK.REQUEST_CIRCUIT_OPEN, ACTION.ACTION_PROCESSING];
const MODELS = ['Card', 'Offer', 'Person', 'WidgetData'] as const;

const { setTimeout: wait } = globalThis;
globalThis.setTimeout = ((work: () => void, ms = 0, ...rest: []) =>
  wait(work, ms > 100 ? ms / HASTE : ms, ...rest)) as typeof setTimeout;

const { monotonic } = clock;
// Or a server that is spared for a minute would keep people waiting ten times as long as it does.
clock.monotonic = () => monotonic() * HASTE;

let services: PartyServices;

async function start(): Promise<void> {
  await DatabaseManager.initialize();
  await NetworkMonitor.initialize();
  const isReady = new Promise((resolve) => globalEventEmitter.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  void triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
}

async function signIn({ token, personId }: Order): Promise<void> {
  await claimPhone(String(personId));
  await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token });
  await SecureStorageService.setOnboarded(true);
  await start();
  // The answer to a code brings the person along, and nobody does anything before.
  while (!services.personService.getPersonId()) {
    await getSyncEngine().sync('Person', { force: true });
    await delay(500);
  }
  globalThis.keepCode?.();
}

/** What can't be sent is told; who stays signs out another time. */
async function signOut({ stays }: Order): Promise<unknown> {
  const unsent = await LogoutService.sendUnsent();
  if (unsent > 0 && stays) return { unsent, hasLeft: false };
  await LogoutService.flush({ leavesUnsent: unsent > 0 });
  await LogoutService.endSession();
  await LogoutService.logout();
  await disposePartyServices();
  return { unsent, hasLeft: true };
}

async function findBalance(cardId: string): Promise<PaymentMethod> {
  const methods = await services.paymentService.getAvailableMethods({ cardId });
  const balances = methods.filter(({ type }) => type === 'storedvalue');
  const [method] = balances.sort((one, other) => (other.amount ?? 0) - (one.amount ?? 0));
  if (!method) throw new AppError({ code: Service.PAYMENT.PAYMENT_FAILED, message: 'No balance' });
  return method;
}

async function balanceLeg(cardId: string, amount: number) {
  const { type, provider, key, payee } = await findBalance(cardId);
  const credentials = { personId: services.personService.getPersonId() };
  return { method: type, provider, key, payee, amount, currency: 'SGD', cardId, credentials };
}

async function payBill({ cardId: id, amount, orderId }: Order): Promise<unknown> {
  const cardId = String(id);
  const card = await services.cardRepository.findById(cardId);
  const personId = services.personService.getPersonId();
  const context = { masterId: String(card?.masterId), personId, order: { id: String(orderId) } };
  const [result] = await services.paymentService.processPayments([await balanceLeg(cardId, Number(amount))], context);
  return { success: result?.success === true, code: result?.error?.code };
}

/** Lays one more thing into the bag and pays all that lies there. */
async function orderBag({ cardId: id, sku }: Order): Promise<unknown> {
  const { bagService, paymentService, personService } = services;
  const [cardId, userId] = [String(id), personService.getPersonId()];
  const item = { sku: String(sku), variantId: String(sku), title: String(sku), unitPrice: 24 };
  await bagService.addItem(cardId, BAG, item);
  const bag = await bagService.refresh(cardId, BAG);
  if (!bag) throw new Error('No bag');
  const { payload, checkoutId } = await bagService.prepareCheckout({
    cardId,
    userId,
    bagData: bag.toJSON(),
    mode: 'orderpay',
  });
  try {
    const leg = await balanceLeg(cardId, payload.order.totalPrice);
    const { masterId } = payload.order;
    const result = await paymentService.processOrderPayment(payload, [leg], masterId, {
      cardId,
      bagName: BAG,
      checkoutId,
    });
    if (result.success) await bagService.finalizeCheckout(checkoutId, result);
    else await bagService.cancelCheckout(checkoutId, 'Failed');
    return { success: result.success, code: result.error?.code };
  } catch (cause) {
    // As the sheet does.
    await bagService.cancelCheckout(checkoutId, 'Failed');
    throw cause;
  }
}

/** Money on a card, which the staff of a shop takes. */
async function topUp({ cardId: id, shopId, masterId: shop, amount, orderId }: Order): Promise<unknown> {
  const [cardId, masterId] = [String(id), String(shop)];
  const personId = services.personService.getPersonId();
  const item = { title: 'Top-up', sku: 'top-up', quantity: 1, unitPrice: Number(amount) };
  const facts = { masterId, personId, cardId, currency: 'SGD', orderId: String(orderId) };
  const payload = toCheckoutPayload({ order: fromItems({ ...facts, items: [item] }), cardId });
  const leg = { method: 'manual', provider: 'raderuro', amount: Number(amount), currency: 'SGD', masterId };
  const paid = { ...leg, cardId: String(shopId), credentials: { personId } };
  const { success, error } = await services.paymentService.processOrderPayment(payload, [paid], masterId);
  return { success, code: error?.code };
}

/** As the screen of a programme sells its membership. */
async function join({ masterId: id, price: unitPrice, cardId }: Order): Promise<unknown> {
  const [masterId, price] = [String(id), Number(unitPrice)];
  const personId = services.personService.getPersonId();
  await requireUnpaid({ masterId });
  const items = [{ title: 'Club', sku: 'club', quantity: 1, unitPrice: price }];
  const payload = buildCheckoutPayload({ master: { id: masterId, commerce: null }, personId, items, currency: 'SGD' });
  const method = await findBalance(String(cardId));
  const { status, result } = await services.paymentSheet.payWith([{ method, amount: price }], {
    order: { mode: 'orderpay', payload },
    context: { masterId, personId },
  });
  return { status, code: result?.error?.code };
}

async function openMachine({ machineId, masterId, cardId: id, amount }: Order): Promise<unknown> {
  const cardId = String(id);
  const personId = services.personService.getPersonId();
  const request = {
    machine: { id: String(machineId), type: 'vending' },
    amount: Number(amount),
    currency: 'SGD',
    cardId,
    masterId: String(masterId),
    personId,
    methods: [await findBalance(cardId)],
    mustConfirm: false,
    isFast: false,
  };
  const hold = new MachineHold(request, services, new AbortController().signal);
  await hold.authorise();
  const { error } = hold.read();
  const { isOpen } = await hold.leave();
  if (!isOpen && error) throw error;
  return { isOpen };
}

const DEEDS: Readonly<Record<string, (order: Order) => Promise<unknown>>> = {
  signIn,
  start,
  signOut,
  payBill,
  topUp,
  join,
  openMachine,
  orderBag,
  edit: async ({ place, name, value }) => {
    await services.cardService.updateCard(String(place), { formData: { [String(name)]: value } });
  },
  /** Each phone has an address of its own in the person's list, and moves. */
  move: async ({ name, value }) => {
    const { personService } = services;
    const address = { id: String(name), city: String(value) };
    const isKnown = personService.getPerson()?.addressList.some(({ id }) => id === address.id);
    await (isKnown ? personService.replaceAddress(address) : personService.addAddress(address));
  },
  note: async ({ place, name, value }) => {
    const personId = services.personService.getPersonId();
    const page = { key: PAGE, cardId: String(place), personId };
    await services.widgetDataRepository.addFields({ ...page, data: { [String(name)]: value } });
  },
  use: async ({ offerId }) => {
    const { refusal } = await services.offerService.redeemOffer(String(offerId), services.personService.getPersonId());
    const cause = await refusal;
    if (cause) throw cause;
  },
  send: async ({ cardId, masterId, toCardId, amount }) => {
    const ids = { masterId: String(masterId), cardId: String(cardId), toCardId: String(toCardId) };
    const personId = services.personService.getPersonId();
    await services.paymentService.sendPayment({ ...ids, personId, amount: Number(amount) });
  },
  give: async ({ offerId, name, mobile }) => {
    const thing = { type: EntityType.OFFER, id: String(offerId) };
    const recipient = { name: String(name), mobile: String(mobile) };
    const [receipt] = await services.sharingService.shareToMany(thing, 'transfer', [recipient]);
    if (receipt?.refusal) throw new AppError({ code: receipt.refusal });
  },
  giveCard: async ({ cardId, name, mobile }) => {
    const recipient = { name: String(name), mobile: String(mobile) };
    const thing = { type: EntityType.CARD, id: String(cardId) };
    const [receipt] = await services.sharingService.shareToMany(thing, 'transfer', [recipient]);
    if (receipt?.refusal) throw new AppError({ code: receipt.refusal });
  },
  takeBackCard: async ({ cardId }) => {
    const sharings = await services.sharingService.getSharingsForEntity(String(cardId));
    const open = findTransfer(sharings);
    const { success, code } = await services.sharingService.cancelSharing(open?.id ?? '');
    return { success, code };
  },
  acceptCard: async ({ cardId }) => ({ ...(await services.cardService.acceptCard(String(cardId))) }),
  declineCard: async ({ cardId }) => ({ ...(await services.cardService.declineCard(String(cardId))) }),
  deleteCard: async ({ cardId }) => {
    await services.cardService.deleteCard(String(cardId));
    return { outcome: 'deleted' };
  },
  sync: async () => {
    await Promise.all(MODELS.map((model) => getSyncEngine().sync(model, { force: true })));
  },
  settle,
};

async function bagsOf(cardIds: readonly string[]): Promise<string[]> {
  const bags = await Promise.all(cardIds.map((id) => services.bagService.getBagByName(id, BAG)));
  return bags.flatMap((bag) => bag?.toJSON().items.map(({ sku }) => String(sku)) ?? []);
}

/** Until neither side has anything left, and nothing is open. */
async function settle(): Promise<PhoneState> {
  getRemoteService().resetCircuitBreaker();
  for (let round = 0; round < 20; round += 1) {
    await services.openOrders.settleAll({ patienceMs: 5000 });
    // As whoever opens their bag.
    await services.bagService.hearOfOrders();
    await DeferredOperationsService.forceProcess();
    const results = await Promise.all(MODELS.map((model) => getSyncEngine().sync(model, { force: true })));
    const isQuiet = results.every(({ success, itemCount }) => success && itemCount === 0);
    if (isQuiet && DeferredOperationsService.getPendingCount() === 0 && services.openOrders.count === 0) break;
  }
  const database = DatabaseManager.getInstance();
  const cards = database.objects<Card>('Card').filtered('deletedAt == null');
  const offers = database.objects<Offer>('Offer').filtered('deletedAt == null');
  return {
    cards: Object.fromEntries(
      cards.map(({ id, storedValue, formData }) => [
        id,
        { balance: storedValue?.balance ?? null, answers: isObject(formData) ? { ...formData } : {} },
      ]),
    ),
    offers: Object.fromEntries(
      offers.map(({ id, state, redemption }) => [id, { state, remain: redemption?.remain ?? null }]),
    ),
    bags: await bagsOf(cards.map(({ id }) => id)),
    unsent: {
      records: cards.filtered('_delta.@count > 0').length,
      operations: DeferredOperationsService.getPendingOperations().map(({ operation }) => operation),
      orders: services.openOrders.count,
    },
  };
}

async function obey(order: Order): Promise<Answer> {
  try {
    const result = await DEEDS[order.deed]?.(order);
    return { id: order.id, told: 'yes', result: result as PlainObject | undefined };
  } catch (cause) {
    const error = toAppError(cause);
    const { code, message } = error;
    const isOpen = UNSURE.includes(code) || shouldAutoDefer(error);
    return { id: order.id, told: isOpen ? 'unsure' : 'no', reason: `${code} ${message}`.slice(0, 160) };
  }
}

setLogLevel('error');
// Whoever holds the phone agrees to pay.
standIns.setBiometricSensor({ available: true });
connectFloors();
process.on('message', (order: Order) => void obey(order).then((answer) => process.send?.(answer)));
process.on('disconnect', () => process.exit());
process.send?.({ id: 0, told: 'yes' });
