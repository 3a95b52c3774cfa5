/** "order": what is ordered without a bag, and who orders where they are. */
import { isOnPage, isOutsider } from '@/actions/asker';
import { type CommandRun, OWN_WORDS } from '@/actions/command/baseCommand';
import { resolveCardOnly } from '@/actions/command/commandContext';
import { CommandError } from '@/actions/command/commandError';
import { currencyIn } from '@/actions/command/currency';
import {
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  sealed,
  textIn,
} from '@/actions/command/data';
import { done } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { SheetActionCommand } from '@/actions/command/sheetCommand';
import { askIfThere, spotIn } from '@/actions/command/spot';
import { type CommandHandler, cardOf, refuseStranger, verb, verbOn } from '@/actions/command/verb';
import { detachPlace } from '@/actions/detach';
import type { CommandResult } from '@/actions/types';
import { ActionObject, OrderAction } from '@/actions/vocabulary';
import { chargeFor, getCardMasterPricings } from '@/cards/pricings';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { precisionOf, requireCurrency } from '@/core/money/money';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { Place } from '@/data/records/places/place';
import type { SpotSessionManager } from '@/location/spots/sessions';
import type { PaymentService } from '@/payments/paymentService';
import type { PaymentOutcome, PaymentRequest } from '@/payments/request';
import { untilLeft } from '@/payments/untilLeft';
import type { RemoteService } from '@/remote/service';
import type { BagService } from '@/shared/bag/bagService';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { placeWordsOf } from '@/widgets/placeWords';
import { Bag } from './bag';
import { type OrderOutcome, showOrderSheet } from './bagScreen/order/OrderSheet';
import type { OpenOrders } from './openOrders';
import { readItems } from './orderedItems';
import type { OrderService } from './orderService';
import { type CheckoutPayload, fromItems, type Order, toCheckoutPayload } from './orders';
import { getBagConfigForCardMaster } from './programs';
import { applyOffers } from './service/offers';
import { toPolicyOffer } from './service/policy';
import type { Through } from './through';
import { OrderPaymentType, OrderState } from './vocabulary';

interface OrderServices extends CommandServices {
  readonly bagService: Pick<BagService, 'getCurrentBag'>;
  readonly orderService: Pick<
    OrderService,
    'updateOrderStatusForCard' | 'markOrderAsPaid' | 'submitOrder' | 'keepOrder'
  >;
  readonly openOrders: Pick<OpenOrders, 'submit' | 'leave'>;
  readonly offerRepository: { findValidDiscountOffers(cardId: string): Promise<readonly Offer[]> };
  readonly placeListService: { getPlacesForCard(cardId: string): Promise<readonly Place[]> };
  readonly paymentService: Pick<PaymentService, 'getAvailableMethods'>;
  readonly paymentSheet: { show(request: PaymentRequest): Promise<PaymentOutcome> };
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly spotSessionManager: CommandServices['spotSessionManager'] & Pick<SpotSessionManager, 'checkIn'>;
}

const log = logger('OrderActionCommand');

/** Minutes and metres, where a code says nothing. */
const AT_THE_SPOT = { ttl: 30, radius: 100 } as const;

const refusal = (code: (typeof ACTION)[keyof typeof ACTION], message: string) => new CommandError(code, message);
const missing = (message: string): CommandError => refusal(ACTION.ACTION_CONTEXT_REQUIRED, message);

const throughOf = (data: CommandData) => asWritten(recordIn(data, 'options.through')) as Through | undefined;

const isFree = ({ totalPrice }: Order, data: CommandData): boolean =>
  totalPrice === 0 || (flagIn(data, 'withoutPayment') ?? false);

interface Sale {
  readonly action: string;
  readonly type: OrderPaymentType;
  readonly data: CommandData;
  readonly master: CardMaster;
  readonly run: CommandRun;
  /** Of the words of its lines. */
  readonly speaker?: string;
  /** What a page reads again in the answer. */
  readonly asked?: PlainObject;
}

export class OrderActionCommand extends SheetActionCommand<OrderServices> {
  readonly object = ActionObject.ORDER;
  protected override readonly verbTable = () => import('./orderVerbs');

  /** The code on a table or at a door: the person is there, and sees their card. */
  private readonly at = async (data: CommandData, _run: CommandRun, card: Card): Promise<CommandResult> => {
    const { id: cardId, masterId } = card;
    const navigated = [memberIn(data, 'nav'), memberIn(data, 'to')].some((way) => way !== undefined);
    const spot = await this.checkIn(card, data, { mustSucceed: !navigated });
    if (navigated) {
      const [, widget] = recordsIn(data, 'nav');
      const widgetKey =
        Object.keys(asWritten(widget) ?? {}).find((key) => key !== 'card') ?? (textIn(data, 'to') || undefined);
      const params = { cardId, masterId, morphOnBack: true, ...(widgetKey && { widgetKey }) };
      this.publish(Events.NAVIGATION_REQUESTED, { route: 'CardDetail', params, directNav: true, flowType: 'nfc' });
    }
    if (spot) return done({ action: OrderAction.AT, spot, navigated });
    const bag = await this.services.bagService.getCurrentBag(cardId);
    const facts = { bag: bag?.toJSON() ?? null, fulfillment: bag?.fulfillment?.type };
    return done({ action: OrderAction.AT, ...facts, navigated });
  };

  private readonly card: CommandHandler = async (data, run) => {
    const { card, master } = this.requireBoth(run);
    const name = textIn(data, 'pricingName') ?? 'join';
    const tier = getCardMasterPricings(master).find((pricing) => pricing.name === name);
    const unitPrice = numberIn(data, 'pricing') ?? (tier && chargeFor(tier, master).amount);
    if (unitPrice === undefined) {
      throw refusal(ACTION.ACTION_MISSING_PARAM, `Pricing tier "${name}" not found on cardMaster`);
    }
    // Several plans can cost the same.
    const { sku, productId, variantId } = tier ?? {};
    const plan = { sku, productId, variantId };
    const items = [{ ...plan, title: master.name || name, quantity: numberIn(data, 'quantity') ?? 1, unitPrice }];
    const order = await this.orderOf(card, master, { items });
    return this.sell(order, { action: OrderAction.CARD, type: OrderPaymentType.CARD, data, master, run });
  };

  private readonly products: CommandHandler = async (data, run) => {
    const { card, master } = this.requireBoth(run);
    if (memberIn(data, 'bagId')) {
      const message = 'order.products is bagless. Use bag.checkout for bag-driven orders.';
      throw refusal(ACTION.ACTION_INVALID_ACTION, message);
    }
    if (!listIn(data, 'items'))
      throw refusal(ACTION.ACTION_MISSING_PARAM, 'items array is required for order.products');
    const items = readItems(data);
    const order = await this.orderOf(card, master, { items, currency: currencyIn(data, 'currency', master) });
    const offerIds = recordsIn(data, 'discounts').flatMap((discount) => textIn(discount, 'offerId') ?? []);
    const { id: orderId, currency } = order;
    const reduced = offerIds.length > 0 && (await this.reduce(order, card, offerIds));
    const priced = reduced ? await this.orderOf(card, master, { ...reduced, currency, orderId }) : order;
    const { totalPrice } = priced;
    const itemCount = priced.items.length;
    if (!isFree(priced, data)) {
      this.publish(Events.ORDER_CREATED, { orderId, cardId: card.id, totalPrice, currency, itemCount });
    }
    const [vouchers, discounts, methods] = ['vouchers', 'discounts', 'methods'].map((name) => memberIn(data, name));
    const [sync, isGuest] = [flagIn(data, 'sync'), flagIn(data, 'options.guest') ?? false];
    const asked = { itemCount, vouchers, discounts, offerIds, methods, sync, isGuest, through: throughOf(data) };
    return this.sell(priced, {
      action: OrderAction.PRODUCTS,
      type: OrderPaymentType.PRODUCT,
      data,
      master,
      run,
      speaker: run.speaker,
      asked,
    });
  };

  private readonly commit = async (data: CommandData, _run: CommandRun, card?: Card): Promise<CommandResult> => {
    if (!card) throw missing('Card context required for commit');
    const { id: cardId } = card;
    const orderId = requireOrderId(data);
    const { orderService } = this.services;
    const { state } = await orderService.updateOrderStatusForCard(cardId, orderId, OrderState.PAID);
    const [method, transactionId] = [textIn(data, 'paymentMethod'), textIn(data, 'transactionId')];
    if (method && transactionId) await orderService.markOrderAsPaid(cardId, orderId, method, transactionId);
    return done({ action: OrderAction.COMMIT, orderId, cardId, status: 'committed', state });
  };

  private readonly cancel = async (data: CommandData, _run: CommandRun, card?: Card): Promise<CommandResult> => {
    if (!card) throw missing('Card context required for cancel');
    const { id: cardId } = card;
    const orderId = requireOrderId(data);
    const { state } = await this.services.orderService.updateOrderStatusForCard(cardId, orderId, OrderState.EXPIRED);
    return done({ action: OrderAction.CANCEL, orderId, cardId, status: 'cancelled', state });
  };

  private readonly store: CommandHandler = async (data, run) => {
    const { card, master } = this.requireBoth(run);
    const named = { category: textIn(data, 'category'), plural: textIn(data, 'plural') };
    const options = { backgroundColor: '#FFFFFF', ...recordIn(data, 'options') };
    const facts = { types: listIn(data, 'types'), options };
    const places = (await this.services.placeListService.getPlacesForCard(card.id)).map(detachPlace);
    // They stand in titles and on buttons of the app's own.
    const words = isOutsider(run.command.context?.asker) ? placeWordsOf(master) : named;
    const ofCard = { masterId: master.id, cardId: card.id };
    this.publish(Events.WIDGET_STORE_SELECTOR_SHOW, { ...facts, ...words, ...ofCard, places });
    return done({
      action: OrderAction.STORE,
      ...named,
      ...facts,
      placeCount: places.length,
      uiAction: 'show_store_selector',
    });
  };

  readonly handlers = {
    [OrderAction.AT]: verbOn(
      (data, run) => this.findCard(data, run),
      this.at,
      (data, _run, card) => askIfThere(data, card, this.services),
    ),
    [OrderAction.CARD]: verb(this.card),
    [OrderAction.PRODUCTS]: verb(this.products),
    [OrderAction.COMMIT]: verbOn(cardOf, this.commit),
    [OrderAction.CANCEL]: verbOn(cardOf, this.cancel),
    [OrderAction.STORE]: verb(this.store),
  };

  protected override refuse(action: string): CommandResult {
    throw refusal(ACTION.ACTION_INVALID_ACTION, `Unsupported order action: ${action}`);
  }

  protected override fail(_action: string, cause: unknown): CommandResult {
    if (cause instanceof CommandError) throw cause;
    // It may have arrived although no answer came: nobody orders again by themselves.
    const options = { originalError: cause, retryable: false };
    throw new CommandError(ACTION.ACTION_EXECUTION_FAILED, `Order execution failed: ${messageOr(cause)}`, options);
  }

  private requireBoth({ context: { card, cardMaster: master } }: CommandRun) {
    if (!card || !master) throw missing('Card and CardMaster context required');
    return { card, master };
  }

  private readonly findCard = async (data: CommandData, { context }: CommandRun): Promise<Card> => {
    const { cardRepository } = this.services;
    const card =
      context.card ??
      (await newestCardOf(namesIn(data, 'cardMasterIds')[0], cardRepository)) ??
      (await resolveCardOnly(await resolveCardIdFromOrderAtData(data, cardRepository), this.services));
    if (!card) throw missing('Card context required');
    return card;
  };

  /** Whoever is shown no card either would wait for something to happen. */
  private async checkIn(
    card: Card,
    data: CommandData,
    { mustSucceed }: { readonly mustSucceed: boolean },
  ): Promise<PlainObject | undefined> {
    const spot = spotIn(data);
    const placeId = getText(spot, 'placeId');
    if (!spot || !placeId) return undefined;
    const known = { ...AT_THE_SPOT, type: 'store', resourceId: placeId, ...spot, position: spot.position ?? [] };
    const types = listIn(data, 'fulfillments') ?? listIn(data, 'type') ?? [memberIn(data, 'type') ?? 'store'];
    const cardMasterIds = namesIn(data, 'cardMasterIds');
    const { spotSessionManager, remoteService, cardMasterService } = this.services;
    const options = {
      cardId: card.id,
      fulfillments: types.map(String),
      admittedMasterIds: cardMasterIds,
      sessionOptions: { cardMasterIds },
    };
    const { success, errors } = await spotSessionManager.checkIn(
      known,
      options as Parameters<SpotSessionManager['checkIn']>[1],
    );
    if (!success && mustSucceed) throw new Error(errors[0]?.message ?? 'The check-in was refused');
    if (!success) {
      // The card comes up all the same, and would look as if it knew the table.
      this.publish(Events.UI_TOAST_SHOW, { message: translate('spot.checkInFailed'), type: 'error' }, OWN_WORDS);
      return undefined;
    }
    this.publish(Events.WIDGET_CHECKIN, { cardId: card.id, spot: known });
    const tenant = (await cardMasterService.findById(card.masterId))?.tenant?.code ?? undefined;
    // The shop may know it, but nobody waits for that.
    void remoteService
      .call('Persons', 'checkin', { spot: known }, { card: { id: card.id }, tenant })
      .catch(() => undefined);
    return known;
  }

  private async orderOf(
    { id: cardId, personId }: Card,
    { id: masterId }: CardMaster,
    {
      currency,
      ...content
    }: Pick<Parameters<typeof fromItems>[0], 'items' | 'discounts' | 'orderId'> & {
      readonly currency?: string;
    },
  ): Promise<Order> {
    const { taxIncluded, taxes, currency: usual } = await getBagConfigForCardMaster(masterId);
    const code = requireCurrency(currency || usual?.code, 'OrderActionCommand.orderOf');
    return fromItems({ masterId, personId, cardId, currency: code, taxIncluded, taxes, ...content });
  }

  /** With the offers that the action names, as far as the person can use them for what is ordered. */
  private async reduce({ items, currency }: Order, { id: cardId }: Card, offerIds: readonly string[]) {
    const offers = await this.services.offerRepository.findValidDiscountOffers(cardId);
    const bag = new Bag({ cardId, currency: { code: currency }, items });
    applyOffers(
      bag,
      offers.filter(({ id }) => offerIds.includes(id)).map((offer) => toPolicyOffer(offer)),
    );
    return { items: bag.items, discounts: bag.discountsApplied };
  }

  private async sell(order: Order, { action, type, data, master, run, speaker, asked }: Sale): Promise<CommandResult> {
    const { id: orderId, cardId, personId, currency, items, totalPrice } = order;
    const { id: masterId, merchantId, brand, name } = master;
    const types = namesIn(data, 'methods');
    const brandName = brand?.short || brand?.long || name || '';
    const payload = toCheckoutPayload({
      order,
      type,
      cardId,
      through: throughOf(data),
      guest: flagIn(data, 'options.guest'),
      saveMethod: flagIn(data, 'options.saveMethod'),
      idempotencyKey: textIn(data, 'idempotencyKey'),
    });
    const { idempotencyKey } = payload;
    const answer = { ...asked, action, orderId, cardId, masterId, totalPrice, currency, idempotencyKey };
    // Whether it really costs nothing, the server says.
    if (isFree(order, data)) {
      if (!(await run.admit('ownBrand', { masterId }))) return refuseStranger(action);
      const outcome = await this.orderForFree(payload, { brandName, speaker }, run);
      if (outcome === 'failed') return { success: false, data: { ...answer, status: outcome } };
      return done({ ...answer, status: outcome === 'success' ? 'created_without_payment' : outcome });
    }
    const availableMethods = await this.services.paymentService.getAvailableMethods({
      cardId,
      personId,
      currency,
      types,
      cardMasterId: masterId,
    });
    const lines = items.map(({ title, quantity, unitPrice, images }) => ({
      title,
      quantity,
      price: unitPrice,
      images,
    }));
    const request: PaymentRequest = {
      order: { mode: 'orderpay', payload, display: { items: lines, totalPrice, currency } },
      context: {
        masterId,
        payerCardId: cardId,
        personId,
        merchantIds: merchantId ? [merchantId] : [],
        brandName,
      },
      config: { availableMethods, showItems: true, speaker },
    };
    const { status, result } = await untilLeft(request, (given) => this.services.paymentSheet.show(given));
    if (status === 'left') return done({ ...answer, status: 'pending_payment', results: [] });
    if (status === 'cancelled') return done({ ...answer, status: 'cancelled' });
    if (status === 'failed') return { success: false, data: { ...answer, status: 'failed', results: [result] } };
    const end = getValue(result, 'status') === 'processing' ? 'pending_payment' : 'committed';
    return done({ ...answer, status: end, results: [result] });
  }

  /** A brand's page has shown its order; whoever scans a code or follows a link sees it here first. */
  private async orderForFree(
    payload: CheckoutPayload,
    whose: Spoken & { readonly brandName: string },
    { command }: CommandRun,
  ): Promise<OrderOutcome> {
    const { openOrders, orderService, personService } = this.services;
    const personId = personService.getPerson()?.id ?? payload.personId;
    const { id: orderId, masterId, totalPrice: total, currency, discounts, items } = payload.order;
    const offerIds = discounts.map(({ offerId }) => offerId);
    const isShown = isOnPage(command.context?.asker);
    const patience = isShown ? undefined : { patienceMs: Number.POSITIVE_INFINITY };
    const order = async (): Promise<void> => {
      const note = { orderId, masterId, personId, total, currency, offerIds, sentAt: new Date().toISOString() };
      await openOrders.submit(note, () => orderService.submitOrder(payload), patience);
      // It stands, whatever becomes of the card's own list.
      await orderService
        .keepOrder(payload.order.cardId ?? '', payload.order)
        .catch((cause: unknown) => log.warn('An order is missing on its card', { orderId }, cause));
    };
    if (isShown) {
      await order();
      return 'success';
    }
    const outcome = await showOrderSheet({
      totalPrice: total,
      currency: { code: currency, precision: precisionOf(currency) },
      ...whose,
      content: items.map(({ quantity, title }) => `${quantity} × ${title}`).join('\n'),
      isZeroTotal: total === 0,
      onConfirm: () =>
        order().catch((cause: unknown) => {
          throw new Error(errMessage(cause), { cause });
        }),
    });
    if (outcome === 'left') openOrders.leave(orderId);
    return outcome;
  }
}

type Cards = Pick<CommandServices['cardRepository'], 'findByMasterIds'>;

const newestCardOf = async (masterId: string | undefined, cards: Cards): Promise<Card | undefined> =>
  masterId ? (await cards.findByMasterIds([masterId]))[0] : undefined;

/** The card that a code at a table or a door means: by its id, by its program, or by the way that it leads. */
export async function resolveCardIdFromOrderAtData(given: object, cards: Cards): Promise<string | undefined> {
  const data = sealed(given);
  const idIn = (source: CommandData | undefined, path: string): string | undefined => {
    const id = textIn(source, path);
    return id?.includes('{{') ? undefined : id || undefined;
  };
  const named = idIn(data, 'cardId') ?? (await newestCardOf(namesIn(data, 'cardMasterIds')[0], cards))?.id;
  if (named) return named;
  const [way] = recordsIn(data, 'nav');
  const masterId = textIn(way, 'card.masterId');
  return masterId ? (await newestCardOf(masterId, cards))?.id : idIn(way, 'card.id');
}

function requireOrderId(data: CommandData): string {
  const id = textIn(data, 'orderId') || textIn(data, 'paymentId');
  if (!id) throw refusal(ACTION.ACTION_MISSING_PARAM, 'Order ID or payment ID is required');
  return id;
}
