/** The one object through which people pay: it lists their methods, runs payments and keeps their cards. */
import { noteLines, type OpenOrders } from '@/commerce/openOrders';
import type { CheckoutPayload } from '@/commerce/orders';
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { PAYMENT, Service, VALIDATION } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import type { EventBus } from '@/core/events/bus';
import { logger } from '@/core/log/logger';
import { requireCurrency } from '@/core/money/money';
import { Provider } from '@/core/providers/vocabulary';
import { generateId } from '@/core/util/ids';
import { getField, getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, ORVIK_ID } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { OfferService } from '@/offers/offerService';
import type { RemoteService } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';
import { isDirect, isNativePayMethod, PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { DeviceCapabilityService } from '@/settings/capabilities/service';
import { CapabilityType } from '@/settings/capabilities/vocabulary';
import type { PaymentMethod, PaymentMethodConfig, PaymentMethodQuery } from './methods';
import type {
  OrderedBag,
  PaidSubject,
  PaymentLeg,
  PaymentResult,
  PlainPayment,
  RunOptions,
  SavedPaymentMethod,
  SetupRequest,
  SetupResult,
} from './payment';
import type { PendingPayment, PendingPayments } from './pendingPayments';
import type { BasePaymentProvider } from './providers/provider';
import { isApplePayBridgeSupported, isGooglePayBridgeSupported } from './providers/walletSheets';
import { buildCorrelationId, findTemplate } from './redirects';
import { type Attempt, cancelAttempt, commitPayment, createPaymentMethod, type PaymentName } from './serverCalls';
import { type ConfigurationQuery, type ConfigurationSources, PaymentConfigurations } from './service/configuration';
import {
  brandOf,
  inOrder,
  isHeld,
  isPayingCard,
  isPayingVoucher,
  narrow,
  toBalanceMethod,
  toConfiguredMethod,
  toSavedCardMethod,
  toVoucherMethod,
} from './service/listing';
import { createPaymentProvider, getPaymentMethodConfig, resolvePaymentCredentials } from './service/providers';
import { type PaymentPlan, PaymentRun, requireLegs, sortPaymentsByPart } from './service/run';
import { getSavedMethods, type MethodChanges, SavedMethods } from './service/savedMethods';
import { cancelHold, cancelLeftHolds, type Hold } from './stripe/holds';
import type { ShowPage } from './stripe/stripeProvider';

const log = logger('PaymentService');
const GUEST = 'guest';

export interface PaymentSources extends ConfigurationSources {
  readonly eventEmitter: EventBus;
  readonly remoteService: RemoteService;
  readonly deviceCapabilityService: Pick<DeviceCapabilityService, 'getCapabilityByType'>;
  readonly offerRepository: { findActiveOffersByCardId(cardId: string): Promise<readonly Offer[]> };
  readonly offerService: Pick<OfferService, 'acceptGifts'>;
  readonly cardRepository: ConfigurationSources['cardRepository'] & {
    findByPersonId(personId: string): Promise<readonly Card[]>;
  };
  readonly cardMasterRepository: ConfigurationSources['cardMasterRepository'] & {
    findByWallets(
      masterIds: readonly string[],
      wallets: readonly string[],
      excludedIds?: readonly string[],
    ): Promise<readonly CardMaster[]>;
  };
  readonly personService: { getPerson(): { readonly id: string } | null };
  readonly openOrders: OpenOrders;
  readonly pendingPayments: PendingPayments;
}

interface BalanceTransfer {
  readonly masterId: string;
  readonly personId: string;
  readonly cardId: string;
  readonly amount: number;
  readonly toCardId?: string;
  readonly toMobile?: string;
  readonly idempotencyKey?: string;
}

/** Vouchers that pay, and offers that have made it cheaper. */
const offersIn = ({ legs, body }: PaymentPlan): readonly string[] => [
  ...legs.flatMap(({ method, key }) => (method === PaymentMethodType.VOUCHER && key ? key : [])),
  ...objectsIn(getValue(body, 'order.discounts')).flatMap(({ offerId }) =>
    typeof offerId === 'string' ? offerId : [],
  ),
];

const missing = (field: string): AppError =>
  new AppError({ code: VALIDATION.VALIDATION_REQUIRED, source: Source.VALIDATION, details: { field } });

/** One that can't be offered, such as a voucher without a currency, leaves the others alone. */
function eachOf<From, To>(all: readonly From[], convert: (one: From) => To): To[] {
  return all.flatMap((one) => {
    try {
      return [convert(one)];
    } catch (cause) {
      log.warn('A payment method can’t be offered', {}, cause);
      return [];
    }
  });
}

export class PaymentService {
  private readonly configurations: PaymentConfigurations;
  private readonly savedMethods: SavedMethods;
  /** A second press pays nothing more: it gets the same end. */
  private readonly runs = new SharedRuns<PaymentResult[]>();

  constructor(
    private readonly sources: PaymentSources,
    private readonly showPage: ShowPage,
  ) {
    this.configurations = new PaymentConfigurations(sources);
    this.savedMethods = new SavedMethods(sources.eventEmitter);
  }

  dispose(): void {
    this.configurations.dispose();
  }

  // --- what people can pay with

  /** Best first; empty when there is no way to pay, for whatever reason. */
  async getAvailableMethods(query: PaymentMethodQuery): Promise<readonly PaymentMethod[]> {
    try {
      const methods = await this.findMethods(query);
      const { types = [] } = query;
      return narrow(methods, query.explicitPayments).filter(({ type }) => types.length === 0 || types.includes(type));
    } catch (cause) {
      const { cardId, cardMasterId, placeId } = query;
      log.error('getAvailableMethods failed', { cardId, cardMasterId, placeId }, toAppError(cause));
      return [];
    }
  }

  getAvailableVouchers(query: PaymentMethodQuery): Promise<readonly PaymentMethod[]> {
    return this.getAvailableMethods({ ...query, types: [PaymentMethodType.VOUCHER] });
  }

  getStoredValueCards(query: PaymentMethodQuery): Promise<readonly PaymentMethod[]> {
    return this.getAvailableMethods({ ...query, types: [PaymentMethodType.STOREDVALUE] });
  }

  /** The same ones as the server knows them now: a balance or a voucher may have been spent elsewhere meanwhile. */
  async renewMethods(methods: readonly PaymentMethod[], query: PaymentMethodQuery): Promise<readonly PaymentMethod[]> {
    if (!methods.some(isHeld)) return methods;
    await Promise.allSettled(['Card', 'Offer'].map((model) => getSyncEngine().sync(model, { force: true })));
    const known = new Map((await this.getAvailableMethods(query)).map((method) => [method.key, method]));
    return methods.flatMap((method) => (isHeld(method) ? (known.get(method.key) ?? []) : method));
  }

  /** Of the given types, or of all, those that this phone can pay with. */
  async getSupportedMethods(types?: readonly string[]): Promise<readonly string[]> {
    try {
      const capability = await this.sources.deviceCapabilityService.getCapabilityByType(CapabilityType.PAYMENT);
      const supported: readonly string[] = capability?.support ?? [];
      return types ? types.filter((type) => supported.includes(type)) : supported;
    } catch (cause) {
      log.warn('What the phone can pay with is unknown', {}, cause);
      return [];
    }
  }

  readonly resolvePaymentCredentials = resolvePaymentCredentials;
  readonly getPaymentMethodConfig = getPaymentMethodConfig;
  resolvePaymentConfiguration = (query: ConfigurationQuery) => this.configurations.resolve(query);

  private async findMethods(query: PaymentMethodQuery): Promise<PaymentMethod[]> {
    const { cardRepository, cardMasterRepository } = this.sources;
    const { cardId, placeId, country, fulfillmentType } = query;
    const card = cardId ? await cardRepository.findById(cardId) : null;
    if (cardId && !card) throw new Error(`Card not found: ${cardId}`);
    const masterId = card?.masterId ?? query.cardMasterId;
    if (!masterId) throw new Error('Either cardId or cardMasterId must be provided');
    const personId = query.personId || card?.personId;
    const [supported, { settings }, master] = await Promise.all([
      this.getSupportedMethods(),
      this.configurations.resolve({ masterId, placeId, country }),
      cardMasterRepository.findById(masterId),
    ]);
    const paid = filledCode(query.currency);
    const usual = paid ?? filledCode(getValue(master?.payments, 'currency.code'));

    const ready: PaymentMethod[] = [];
    const toSetUp: PaymentMethod[] = [];
    for (const [type, config] of Object.entries(settings.config)) {
      if (!config || isExcluded(config, fulfillmentType)) continue;
      if (type === PaymentMethodType.VOUCHER || type === PaymentMethodType.STOREDVALUE) {
        // A balance of another currency would count one to one.
        const held = await this.findHeld(type, config, { card, master });
        const { payee } = settings;
        const usable = held.filter(({ currency }) => !usual || currency === usual);
        ready.push(...usable.map((method) => ({ ...method, payee })));
        continue;
      }
      if (
        !isPayable(type, config, supported, settings.intentTemplates) ||
        (type === PaymentMethodType.CARD && personId === GUEST)
      )
        continue;
      const [method] = eachOf([paid ?? filledCode(config.currencyCode) ?? usual], (code) => {
        const currency = requireCurrency(code, 'PaymentService.getAvailableMethods');
        return toConfiguredMethod({ type, config, currency, master, payee: settings.payee });
      });
      if (!method) continue;
      if (type !== PaymentMethodType.CARD || !personId) {
        ready.push(method);
        continue;
      }
      const saved = await getSavedMethods(personId, type, config.provider);
      if (saved.length === 0) toSetUp.push({ ...method, requiresSetup: true });
      ready.push(...saved.map((one) => toSavedCardMethod(method, one, saved)));
    }
    return inOrder(ready, toSetUp);
  }

  /** Vouchers of the card, and balances of all cards of the person. */
  private async findHeld(
    type: 'voucher' | 'storedvalue',
    config: PaymentMethodConfig,
    { card, master }: { readonly card: Card | null; readonly master: CardMaster | null },
  ): Promise<PaymentMethod[]> {
    if (!card) return [];
    try {
      if (type === 'storedvalue') return await this.findBalances(card.personId, config);
      const offers = await this.sources.offerRepository.findActiveOffersByCardId(card.id);
      return eachOf(offers.filter(isPayingVoucher), (offer) => toVoucherMethod(offer, config, brandOf(master)));
    } catch (cause) {
      log.warn(`Methods of type ${type} can't be listed`, { cardId: card.id }, cause);
      return [];
    }
  }

  private async findBalances(personId: string, config: PaymentMethodConfig): Promise<PaymentMethod[]> {
    if (!personId) return [];
    const { cardRepository, cardMasterRepository } = this.sources;
    const cards = (await cardRepository.findByPersonId(personId)).filter(isPayingCard);
    const masterIds = [...new Set(cards.map(({ masterId }) => masterId))];
    const { wallets = [], excludeCardMasterIds = [] } = config;
    const masters =
      wallets.length > 0
        ? await cardMasterRepository.findByWallets(masterIds, wallets, excludeCardMasterIds)
        : await Promise.all(masterIds.map((id) => cardMasterRepository.findById(id)));
    const byId = new Map(masters.flatMap((master) => (master ? [[master.id, master] as const] : [])));
    const accepted = wallets.length > 0 ? cards.filter(({ masterId }) => byId.has(masterId)) : cards;
    return eachOf(accepted, (card) => toBalanceMethod(card, byId.get(card.masterId) ?? null, config));
  }

  // --- paying

  /**
   * Pays an order with one or more methods. Settles only when the server has decided, so that whoever tries
   * again never pays twice: a lost answer is asked for until there is one, which can take long. "processing"
   * is a payment that the person still makes elsewhere. Once it is paid, the bag is emptied.
   */
  processOrderPayment(
    payload: CheckoutPayload,
    legs: readonly PaymentLeg[],
    masterId: string,
    origin?: OrderedBag | PaidSubject,
  ): Promise<PaymentResult>;
  processOrderPayment(
    payload: CheckoutPayload,
    legs: readonly PaymentLeg[],
    masterId: string,
    options: Required<RunOptions>,
  ): Promise<PaymentResult | PlainObject>;
  async processOrderPayment(
    payload: CheckoutPayload,
    legs: readonly PaymentLeg[],
    masterId: string,
    { dryRun, ...origin }: Partial<OrderedBag> & PaidSubject & RunOptions = {},
  ): Promise<PaymentResult | PlainObject> {
    if (!masterId) throw missing('masterId');
    requireLegs(legs);
    const { order, type, idempotencyKey, ...body } = payload;
    const plan: PaymentPlan = {
      legs: legs.map((leg) => ({ ...leg, details: { ...leg.details, type } })),
      call: 'orderPay',
      body: { ...body, type, order, masterId },
      idempotencyKey,
      type,
      note: {
        orderId: order.id,
        masterId,
        type,
        personId: this.personId(legs, payload.personId),
        payerId: payload.personId,
        ...origin,
        ...(origin.bagName && { items: noteLines(order.items) }),
        ...this.noted(legs, order.totalPrice, order.currency),
      },
    };
    if (dryRun) return (await this.prepare(plan)).prepare();
    const last = (await this.run(plan)).at(-1);
    if (!last) throw missing('payments');
    return last;
  }

  /** Pays something that is no order: a result for each leg, up to the first that fails. */
  processPayments(legs: readonly PaymentLeg[], context?: PlainPayment): Promise<readonly PaymentResult[]>;
  processPayments(
    legs: readonly PaymentLeg[],
    context: PlainPayment,
    options: Required<RunOptions>,
  ): Promise<readonly PaymentResult[] | PlainObject>;
  async processPayments(
    legs: readonly PaymentLeg[],
    context: PlainPayment = {},
    { dryRun }: RunOptions = {},
  ): Promise<readonly PaymentResult[] | PlainObject> {
    requireLegs(legs);
    const [first] = legs;
    const masterId = context.masterId ?? first?.masterId;
    if (!masterId) throw missing('masterId');
    const personId = this.personId(legs, context.personId);
    const order = { ...(context.order ?? first?.details), id: getText(context.order, 'id') || generateId() };
    const total = legs.reduce((sum, { amount }) => sum + amount, 0);
    const plan: PaymentPlan = {
      legs: legs.map((leg) => ({ masterId, placeId: context.placeId, ...leg })),
      call: 'pay',
      body: { masterId, personId, order, options: context.options },
      type: 'product',
      note: {
        orderId: order.id,
        masterId,
        personId,
        isPlainPayment: true,
        subject: context.subject,
        ...this.noted(legs, total, first?.currency ?? ''),
      },
    };
    return dryRun ? (await this.prepare(plan)).prepare() : this.run(plan);
  }

  private run(plan: PaymentPlan): Promise<PaymentResult[]> {
    return this.runs.run(plan.note.orderId, async () => {
      const results = await (await this.prepare(plan)).pay();
      if (results.at(-1)?.success) {
        const accepted = this.sources.offerService.acceptGifts(offersIn(plan));
        accepted.catch((cause: unknown) => log.warn('A gift that was paid with is not accepted', {}, cause));
      }
      return results;
    });
  }

  private async prepare(plan: PaymentPlan): Promise<PaymentRun> {
    const legs = sortPaymentsByPart(plan.legs).map((leg) => ({ ...leg, masterId: leg.masterId ?? plan.note.masterId }));
    const parts = await Promise.all(legs.map(async (leg) => ({ leg, provider: await this.createProvider(leg) })));
    const { settingsService } = this.sources;
    const correlationIdOf = ({ provider, method }: PaymentLeg, paymentId: string): string =>
      buildCorrelationId(getValue(settingsService.getPayments(), 'intentTemplates'), { provider, method, paymentId });
    return new PaymentRun(plan, parts, this.sources, correlationIdOf);
  }

  private get surroundings() {
    return { remoteService: this.sources.remoteService, showPage: this.showPage };
  }

  private async createProvider(leg: PaymentLeg): Promise<BasePaymentProvider> {
    const { provider, masterId, cardId, placeId, country } = leg;
    const query = { masterId, cardId, placeId, country, preferredProvider: provider };
    const { settings } = await this.configurations.resolve(query);
    return createPaymentProvider(leg, settings, this.surroundings);
  }

  /** Also of an order for somebody without an account: the phone has to find out for itself what becomes of it. */
  private personId(legs: readonly PaymentLeg[], given: string | undefined): string {
    const known = this.sources.personService.getPerson()?.id;
    return known ?? given ?? legs.find(({ credentials }) => credentials?.personId)?.credentials?.personId ?? '';
  }

  private noted(legs: readonly PaymentLeg[], total: number, currency: string) {
    const main = sortPaymentsByPart(legs).at(-1);
    return { total, currency, payee: main?.payee, method: main?.method, sentAt: new Date().toISOString() };
  }

  // --- a payment alone, for whoever knows it by its name

  /**
   * Ends an attempt whose payment is still open. Never fails: what the server doesn't hear now it is asked about
   * later.
   */
  async cancelAttempt(attempt: Attempt): Promise<void> {
    const { openOrders, remoteService } = this.sources;
    const { orderId } = attempt;
    try {
      // With a noted order its bag gets free, too.
      if (openOrders.find(orderId)) await openOrders.settle(orderId, { isWanted: true });
      else await cancelAttempt(remoteService, attempt);
    } catch (cause) {
      log.warn('An attempt to pay stays open', { orderId, code: toAppError(cause).code });
    }
  }

  /** For money that isn't paid at once; what is can only be paid back. */
  async cancelPayment(masterId: string, personId: string, payment: PaymentName): Promise<void> {
    if (isDirect(payment.method)) throw new Error('Direct payment methods cannot be cancelled (already succeeded)');
    await this.sources.remoteService.call('Cards', 'payCancel', { masterId, personId, payment });
    const details = { masterId, cancelled: true };
    const code = Service.PAYMENT.PAYMENT_CANCELED;
    emitError(new AppError({ code, source: Source.BACKEND, details }), 'payment.cancel');
  }

  /** Gives back what is held on a card. Never fails. */
  cancelPreflight({ reason, ...hold }: Hold & { readonly reason: string }): Promise<void> {
    return cancelHold(this.sources.remoteService, hold, reason);
  }

  /**
   * As it is given: nobody is asked, and nothing is sent again. What becomes of it is found out as with any other
   * payment.
   */
  async processCardMasterPayment(
    masterId: string,
    payerId: string,
    payments: readonly PlainObject[],
    order: PlainObject & { readonly id: string },
    options?: PlainObject,
  ): Promise<void> {
    const { openOrders, remoteService } = this.sources;
    const note = {
      orderId: order.id,
      masterId,
      personId: this.personId([], payerId),
      payerId,
      isPlainPayment: true,
      total: getField(order, 'totalPrice', 'number') ?? 0,
      currency: getText(order, 'currency') ?? '',
      sentAt: new Date().toISOString(),
    };
    const body = { masterId, personId: payerId, payments, order, options };
    await openOrders.submit(note, () => remoteService.call('Cards', 'pay', body));
  }

  async commitCardMasterPayment(masterId: string, personId: string, payment: PaymentName): Promise<void> {
    const { openOrders, remoteService } = this.sources;
    await commitPayment(remoteService, { masterId, personId, payment });
    await openOrders.settleAll();
  }

  async createPaymentMethod(
    masterId: string,
    personId: string,
    method: PlainObject,
    options?: PlainObject,
  ): Promise<void> {
    await createPaymentMethod(this.sources.remoteService, { masterId, personId, method, options });
  }

  /** Gives back what a phone that died has left held. Never fails. */
  cancelLeftHolds(): Promise<void> {
    return cancelLeftHolds(this.sources.remoteService, this.sources.personService.getPerson()?.id);
  }

  /**
   * Moves a balance to another card or to somebody's number, once, however often the phone has to send it. Whoever
   * tries again because no answer came sends the same transfer, which may have arrived. The phone's owner is asked
   * before, with the sum: what is noted here goes out.
   */
  async sendPayment({ idempotencyKey, ...transfer }: BalanceTransfer): Promise<void> {
    if (!(transfer.amount > 0)) throw new Error('Amount must be greater than 0 for sendPayment');
    const { remoteService, pendingPayments, cardRepository } = this.sources;
    const { masterId, personId, cardId, amount: totalPrice, toMobile: payee } = transfer;
    const card = await cardRepository.findById(cardId);
    const id = `transfer-${generateId()}`;
    const body = { ...transfer, ...(idempotencyKey && { idempotencyKey }) };
    const pending: PendingPayment = {
      correlationId: id,
      orderId: id,
      paymentId: '',
      method: PaymentMethodType.STOREDVALUE,
      provider: '',
      masterId,
      personId,
      totalPrice,
      payee,
      currency: card?.storedValue?.currency?.code ?? '',
      isOrderPayment: false,
      type: 'product',
      createdAt: Date.now(),
      transfer: body,
    };
    const sending = { idempotencyKey, isConfirmed: true };
    await pendingPayments.during(pending, () => remoteService.call('Cards', 'paySend', body, sending));
  }

  // --- saved methods

  getSavedMethods(personId: string, type?: string, provider?: string): Promise<readonly SavedPaymentMethod[]> {
    return getSavedMethods(personId, type, provider);
  }

  removeSavedMethod(personId: string, provider: string, id: string): Promise<void> {
    return this.savedMethods.remove(personId, provider, id);
  }

  updateSavedMethod(
    personId: string,
    provider: string,
    id: string,
    changes: MethodChanges,
  ): Promise<SavedPaymentMethod> {
    return this.savedMethods.update(personId, provider, id, changes);
  }

  /** At the provider; `removeSavedMethod` forgets it here. One that is gone there already has to go here, too. */
  async deletePaymentMethod(masterId: string, personId: string, method: PlainObject): Promise<void> {
    try {
      await this.sources.remoteService.call('Cards', 'paymentMethodsDelete', { masterId, personId, method });
    } catch (cause) {
      if (!AppError.is(cause, PAYMENT.PAYMENT_METHOD_NOT_FOUND)) throw cause;
    }
  }

  /** Lets the person add a card, for every brand. Fails with `PAYMENT_CANCELED` when they close the sheet. */
  async setupPaymentMethod(request: SetupRequest): Promise<SetupResult> {
    const { provider: preferredProvider, type: method, personId, source } = request;
    const { settings } = await this.configurations.resolve({ masterId: ORVIK_ID, preferredProvider });
    const wanted = { provider: preferredProvider, method, masterId: ORVIK_ID };
    const provider = await createPaymentProvider(wanted, settings, this.surroundings);
    const result = await provider.setupPaymentMethod({ ...request, masterId: ORVIK_ID });
    // Somebody else's phone by now.
    if (personId && this.sources.personService.getPerson()?.id !== personId) return { ...result, success: false };
    if (result.success && result.paymentMethod && personId) {
      await this.savedMethods.add(personId, result.paymentMethod, source);
    }
    return result;
  }
}

const filledCode = (code: unknown): string | undefined => (typeof code === 'string' && code ? code : undefined);

const isExcluded = ({ fulfillments = [] }: PaymentMethodConfig, wanted: string | undefined): boolean =>
  Boolean(wanted) && fulfillments.length > 0 && !fulfillments.includes(wanted ?? '');

const isPayable = (
  type: string,
  config: PaymentMethodConfig,
  supported: readonly string[],
  templates: unknown,
): type is PaymentMethodType =>
  supported.includes(type) && (!isNativePayMethod(type) || takesWallet(type, config, templates));

/** The seller may have switched it off at the card processor; others take it where their template says how. */
function takesWallet(type: string, config: PaymentMethodConfig, templates: unknown): boolean {
  const { provider = '', enableApplePay, enableGooglePay } = config;
  const isApple = type === PaymentMethodType.APPLEPAY;
  if (provider === Provider.STRIPE) return (isApple ? enableApplePay : enableGooglePay) !== false;
  const hasSheet = isApple ? isApplePayBridgeSupported() : isGooglePayBridgeSupported();
  return hasSheet && findTemplate(templates, type, provider) !== undefined;
}

declare module '@/core/services' {
  interface PartyServices {
    paymentService: PaymentService;
  }
}
