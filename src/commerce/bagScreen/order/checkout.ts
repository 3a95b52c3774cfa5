/** From the press on "check out" to the order, or to the reason why there is none. */
import { showUIActions } from '@/actions/uiActions';
import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices, type PartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { extractOOSItems, getOOS, isAboutOrder } from '@/payments/paymentErrors';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showInfoToast, showSuccessToast } from '@/shared/ui/overlays/toasts';
import type { Bag } from '../../bag';
import type { BagService } from '../../bagService';
import type { CheckoutResult, PreparedCheckout } from '../../checkout/checkout';
import { membershipsAskedFor } from '../../checkout/membership';
import { toPaymentRequest } from '../../checkout/paymentRequest';
import { findObstacle } from '../../policy/obstacles';
import type { OutOfStock } from '../../service/keptBags';
import { resolveThrough, type Through } from '../../through';
import { CheckoutMode, CheckoutType, THROUGH_ORVIK } from '../../vocabulary';
import { tellOfBagFailure } from '../bagFailure';
import { findShortages } from '../data/availability';
import { askForReceipt, goWithoutReceipts, isReceiptOpen } from '../sections/receipt';
import { showOrderSheet } from './OrderSheet';
import { offeredMethods } from './offeredMethods';

const EMITTER = 'BagScreen';
const log = logger(EMITTER);

/** From where the bag was opened. */
export interface Origin {
  readonly widgetKey?: string;
  readonly through?: Through;
  readonly hostingLevel?: string;
  /** When the person set out, in milliseconds. */
  readonly startTime?: number;
  readonly guest?: boolean;
  /** Types of them, where not all are wanted. */
  readonly paymentMethods?: readonly string[];
}

export interface Shop {
  readonly brandName: string;
  readonly merchantId?: string;
}

interface Order {
  readonly bags: BagService;
  readonly services: Pick<PartyServices, 'personService' | 'paymentService' | 'paymentSheet' | 'eventEmitter'>;
  readonly shop: Shop;
  readonly origin: Origin;
  /** As the person sees it. */
  readonly shown: Pick<Bag, 'cardId' | 'items' | 'fulfillment'>;
  /** Reads the bag anew, by the rules that hold now, once all changes are written. */
  readonly reread: () => Promise<Bag | null>;
  /** The person is back at the bag, and its payment goes on. */
  readonly onLeft: () => void;
}

/** Whoever reads only that their bag has changed, or finds it empty, may order once more what another phone has ordered. */
const tellOfChange = async ({ bags, shown }: Pick<Order, 'bags' | 'shown'>): Promise<unknown> =>
  (await bags.isOrdered(shown))
    ? showSuccessToast(translate('bag.orderSent'))
    : showInfoToast(translate('bag.hasChanged'));

/** To what somebody agrees: how many of which things, and where, how and when they get them. Gifts follow from that. */
const outlineOf = ({ items, fulfillment }: Pick<Bag, 'items' | 'fulfillment'>): string => {
  const lines = items.flatMap(({ id, quantity, injected }) => (injected ? [] : `${id} ${quantity}`)).sort();
  const { type, destination: to, scheduled } = fulfillment ?? {};
  return JSON.stringify([lines, type, to?.id ?? to?.formatted, to?.position, scheduled?.minTime]);
};

function throughOf({ widgetKey, hostingLevel, startTime, ...origin }: Origin, bag: Bag): Through | undefined {
  const source = origin.through ?? bag.through;
  const base: Through = {
    type: THROUGH_ORVIK,
    format: widgetKey ?? source?.format ?? 'bag',
    attributedTo: source?.attributedTo ?? { type: widgetKey ?? 'bag' },
    location: bag.fulfillment?.destination ?? source?.location,
    touchedAt: new Date(startTime ?? Date.now()).toISOString(),
    context: hostingLevel ? { hostingLevel } : source?.context,
    ...(source?.instrument && { instrument: source.instrument }),
  };
  return resolveThrough({ base, widgetKey });
}

/** False when the person fills in the receipt first, and sees the bag with it, or wants to go back to the bag. */
async function isReceiptSettled(bags: BagService, bag: Bag): Promise<boolean> {
  if (!isReceiptOpen(bag)) return true;
  const answer = await showSystemDialog({
    title: translate('bag.receipt'),
    message: translate('invoice.reminderMessage'),
    buttons: [
      { title: translate('invoice.reminderSkip'), isPreferred: true },
      { title: translate('buttons.add') },
      { title: translate('buttons.cancel'), style: 'cancel' },
    ],
    cancelable: true,
  });
  if (answer === 0) {
    goWithoutReceipts();
    return true;
  }
  if (answer !== 1) return false;
  try {
    await askForReceipt(bags, bag);
  } catch (cause) {
    log.warn('A receipt is not kept', {}, cause);
    await showErrorDialog({ message: translate('bag.receiptSaveFailed'), buttons: 'ok' });
  }
  return false;
}

/** Nothing is left to cancel once the order is on its way, or the person has signed out. */
const letGo = (bags: BagService, checkoutId: string, reason: string): Promise<void> =>
  bags
    .cancelCheckout(checkoutId, reason)
    .catch((cause: unknown) => log.info('A checkout goes on without its bag', { checkoutId }, cause));

/** Fails with words for the person. What the shop has run out of goes to `soldOut`. */
function requireOrdered({ success, errors, userMessage }: CheckoutResult, soldOut: OutOfStock[]): void {
  if (success) return;
  for (const { code, details } of errors) if (soldOut.length === 0) soldOut.push(...extractOOSItems(code, details));
  throw new Error(userMessage?.message ?? translate('bag.checkoutFailed'));
}

interface Outcome {
  readonly isOrdered: boolean;
  readonly soldOut: readonly OutOfStock[];
}

async function orderForFree(order: Order, bag: Bag, { checkoutId, decision }: PreparedCheckout): Promise<Outcome> {
  const { bags, services, shop } = order;
  const soldOut: OutOfStock[] = [];
  const outcome = await showOrderSheet({
    totalPrice: decision.totalPrice,
    currency: bag.currency,
    brandName: shop.brandName,
    isZeroTotal: decision.type === CheckoutType.ZERO_TOTAL,
    onConfirm: async () => {
      try {
        requireOrdered(await bags.executeCheckout(checkoutId), soldOut);
      } catch (cause) {
        throw cause instanceof AppError ? new Error(errMessage(cause), { cause }) : cause;
      }
      publish(services.eventEmitter, Events.ORDER_COMMITTED, { cardId: bag.cardId, paymentId: checkoutId });
    },
  });
  if (outcome === 'cancelled') await letGo(bags, checkoutId, 'User cancelled order confirmation');
  if (outcome === 'left') bags.leaveCheckout(checkoutId);
  return { isOrdered: outcome === 'success', soldOut };
}

async function pay(order: Order, bag: Bag, prepared: PreparedCheckout): Promise<Outcome> {
  const { bags, services, shop, origin } = order;
  const { checkoutId } = prepared;
  const { cardId = '', name: bagName } = bag;
  const request = toPaymentRequest(
    prepared,
    { bagData: bag.toJSON(), cardId },
    { merchantIds: shop.merchantId ? [shop.merchantId] : [], brandName: shop.brandName },
  );
  const { placeId, personId, fulfillmentType } = request.context;
  let isPaid = false;
  try {
    const query = { cardId, placeId, personId, fulfillmentType, currency: bag.currency.code };
    const methods = await services.paymentService.getAvailableMethods(query);
    const availableMethods = offeredMethods(methods, bag, origin.paymentMethods);
    if (availableMethods.length === 0) throw new Error(translate('payment.refusals.noMethods'));
    const outcome = await services.paymentSheet.show({
      ...request,
      config: {
        availableMethods,
        onLeft: () => {
          bags.leaveCheckout(checkoutId);
          order.onLeft();
        },
      },
    });
    isPaid = outcome.status === 'success';
    if (isPaid) {
      // The sheet has said that it is paid: nobody may read anything else now.
      await bags
        .finalizeCheckout(checkoutId, outcome.result)
        .catch((cause: unknown) => log.error('Failed to finalize checkout', { checkoutId }, cause));
    }
    const soldOut = getOOS(outcome, cardId, bagName)?.items ?? [];
    const { code = '', message = '' } = (outcome.status === 'failed' && outcome.result.error) || {};
    // The sheet has closed before anybody could read it, and no line of the bag shows it.
    if (soldOut.length === 0 && isAboutOrder(code)) throw new AppError({ code, message });
    return { isOrdered: isPaid, soldOut };
  } finally {
    if (!isPaid) await letGo(bags, checkoutId, 'Not paid');
  }
}

function publish(bus: EventBus, event: string, data: object): void {
  bus.emit<string>(event, data, EMITTER);
}

/** Answers the bag as it was ordered; nothing when there is no order. */
export async function checkOut(order: Order): Promise<Bag | undefined> {
  const { bags, services, origin, shown } = order;
  await bags.hearOfOrders();
  const bag = await order.reread();
  // Time passes while a bag is open: a table or a slot may be gone, and another phone has filled or ordered it.
  if (!bag?.cardId || outlineOf(bag) !== outlineOf(shown)) {
    await tellOfChange(order);
    return undefined;
  }
  if (findObstacle(bag, findShortages(bag).size > 0)) return undefined;
  if (!bag.masterId) throw new Error(translate('bag.paymentConfigError'));
  const userId = services.personService.getPersonId();
  if (!userId) throw new Error(translate('bag.userInfoError'));
  if (!(await isReceiptSettled(bags, bag))) return undefined;

  const prepared = await bags.prepareCheckout({
    cardId: bag.cardId,
    bagData: bag.toJSON(),
    mode: CheckoutMode.ORDERPAY,
    userId,
    through: throughOf(origin, bag),
    guest: origin.guest ?? bag.guest,
  });
  let isOrdered = false;
  try {
    const outcome = prepared.decision.skipPayment
      ? await orderForFree(order, bag, prepared)
      : await pay(order, bag, prepared);
    isOrdered = outcome.isOrdered;
    if (outcome.soldOut.length > 0) await bags.applyInventory(bag.cardId, bag.name, outcome.soldOut);
    return isOrdered ? bag : undefined;
  } finally {
    // What another phone has ordered meanwhile could not leave the bag, which was locked for this order.
    if (!isOrdered) void bags.hearOfOrders();
  }
}

/** The way to a membership lies below the bag. */
async function offerMembership(cardMasterIds: readonly string[], closeBag: () => void): Promise<void> {
  const answer = await showSystemDialog({
    title: translate('bag.membersOnly.title'),
    message: translate('bag.membersOnly.message'),
    buttons: [{ title: translate('buttons.cancel'), style: 'cancel' }, { title: translate('card.joinNow') }],
  });
  if (answer !== 1) return;
  closeBag();
  const { actionService, eventEmitter } = getPartyServices();
  const { uiActions } = await actionService.execute({ object: 'card', action: 'add', data: { cardMasterIds } });
  showUIActions(uiActions, eventEmitter, EMITTER);
}

/** What went wrong, in the person's words. */
export async function tellOfFailure(
  cause: unknown,
  order: Pick<Order, 'bags' | 'shown'>,
  closeBag: () => void,
): Promise<void> {
  log.warn('Checkout failed', {}, cause);
  if (getText(cause, 'code') === COMMERCE.ORDER_PRICE_MISMATCH) {
    await tellOfChange(order);
    return;
  }
  const cardMasterIds = membershipsAskedFor(cause);
  if (cardMasterIds.length > 0) {
    await offerMembership(cardMasterIds, closeBag);
    return;
  }
  const message = cause instanceof AppError ? errMessage(cause) : (getText(cause, 'message') ?? '');
  await tellOfBagFailure(cause, message || translate('bag.checkoutFailed'));
}
