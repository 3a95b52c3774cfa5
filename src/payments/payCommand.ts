/** "pay": what brands' pages, links and codes ask people to pay. */
import type { CommandRun } from '@/actions/command/baseCommand';
import { CommandError } from '@/actions/command/commandError';
import { askForMoney, brandNameOf, nameRecipient } from '@/actions/command/consent';
import { currencyIn } from '@/actions/command/currency';
import {
  asRead,
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  textIn,
} from '@/actions/command/data';
import { lentWords } from '@/actions/command/displayText';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { SheetActionCommand } from '@/actions/command/sheetCommand';
import { ASKS_ITSELF, type CommandHandler, verb, verbOn } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { leadToCard } from '@/actions/uiActions';
import { ActionObject, PaymentAction } from '@/actions/vocabulary';
import { readItems } from '@/commerce/orderedItems';
import {
  fromAmount,
  fromHold,
  fromItems,
  type Order,
  type OrderFulfillment,
  type OrderItem,
  toCheckoutPayload,
} from '@/commerce/orders';
import { getBagConfigForCardMaster } from '@/commerce/programs';
import { FulfillmentType } from '@/commerce/vocabulary';
import { toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate, translateFromData } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { requireCurrency, roundToCurrency } from '@/core/money/money';
import { getText, type PlainObject } from '@/core/util/objects';
import { type Card, isCardOffered } from '@/data/records/cards/card';
import { type CardMaster, currencyCodeOf } from '@/data/records/cards/cardMaster';
import { confirmPerson } from '@/data/secure/confirmPerson';
import { isVerdict } from '@/remote/verdict';
import type { OrvikCodeService } from '@/scanning/ownCodeService';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast, showSuccessToast, toastDuring } from '@/shared/ui/overlays/toasts';
import { showStaffCode } from './authorise/StaffSheet';
import { type PaymentMethod, type PaymentMethodQuery, paysForMoney } from './methods';
import type { PaymentService } from './paymentService';
import type { PaymentSheet } from './paymentSheet';
import { showPreview } from './preview/PreviewSheet';
import type { PaymentOutcome, PaymentRequest } from './request';
import { showTopUp, type TopUpChoice } from './topUp/TopUpSheet';
import { readTiers, withoutWords } from './topUp/tiers';
import { untilLeft } from './untilLeft';

interface PayServices extends CommandServices {
  readonly paymentService: Pick<PaymentService, 'getAvailableMethods' | 'sendPayment'>;
  readonly paymentSheet: Pick<PaymentSheet, 'show'>;
  readonly orvikCodeService: Pick<OrvikCodeService, 'encode'>;
}

/** Seconds. */
const USUAL_TTL = 30;
const LEAST_TTL = 5;

const FAILURES: Readonly<Record<string, string>> = {
  [PaymentAction.GETORDER]: 'getOrder failed',
  [PaymentAction.SEND]: 'Send payment failed',
};

const log = logger('PayActionCommand');

const missing = (message: string): CommandError => new CommandError(ACTION.ACTION_CONTEXT_REQUIRED, message);
const invalid = (message: string): CommandError => new CommandError(ACTION.ACTION_VALIDATION_ERROR, message);

const payeeOf = (master: CardMaster): string => getText(master.payments, 'payee') || brandNameOf(master);

/** A card that waits for its yes takes no money and sends none: it asks for the yes itself. */
const waitingForYes = ({ id: cardId }: Card): CommandResult => ({
  ...failed(ACTION.ACTION_BUSINESS_RULE_VIOLATION, 'The card is not accepted yet', { cardId }),
  uiActions: [leadToCard(cardId, 'high')],
});

/** The button names the amount that the server will take. */
type Priced = Pick<
  Order,
  'id' | 'currency' | 'totalPrice' | 'subtotalPrice' | 'totalTax' | 'taxIncluded' | 'fulfillment' | 'items'
>;

/** What it costs to bring the goods. A total that was given alone holds that already. */
function fulfillmentOf(data: CommandData, hasItems: boolean): OrderFulfillment | undefined {
  const given = recordIn(data, 'fulfillment') ?? recordIn(recordIn(data, 'order'), 'fulfillment');
  const price = numberIn(given, 'price') ?? (hasItems ? numberIn(data, 'shippingPrice') : undefined);
  if (!given && !price) return undefined;
  return { type: FulfillmentType.DELIVER, ...given, price };
}

/** A transfer that may have arrived, as the person knows. */
class Unanswered extends CommandError {}

export class PayActionCommand extends SheetActionCommand<PayServices> {
  readonly object = ActionObject.PAY;
  protected override readonly verbTable = () => import('./payVerbs');

  private readonly getOrder: CommandHandler = async (data, run) => {
    const { id: masterId, payments } = this.requireMaster(run);
    const order = await this.price(data, run);
    const { id: orderId, items, subtotalPrice, totalPrice, totalTax, currency } = order;
    const fulfillment = recordIn(data, 'fulfillment');
    const facts = { orderId, masterId, items, subtotalPrice, totalPrice, totalTax, fulfillment, currency };
    return done({ action: PaymentAction.GETORDER, ...facts, payments: recordIn(data, 'payments') ?? payments });
  };

  private readonly request: CommandHandler = async (data, run) => {
    this.requireMaster(run);
    this.requireCard(run);
    return this.pay(await this.priceDue(data, run), data, run);
  };

  /** What is shown is what is paid. */
  private readonly preview: CommandHandler = async (data, run) => {
    const order = await this.priceDue(data, run);
    if (flagIn(data, 'options.capture') === false) return this.pay(order, data, run);
    return (await this.isWanted(order, data, run))
      ? this.pay(order, data, run, { isSeen: true })
      : done({ action: PaymentAction.PREVIEW, status: 'cancelled' });
  };

  /** Answers at once: whoever asked doesn't wait for the person. */
  private readonly requestPay: CommandHandler = async (data, run) => {
    await this.payingCard(data, run);
    const order = await this.priceDue(data, run);
    const payIfWanted = async (): Promise<void> => {
      if (await this.isWanted(order, data, run)) await this.pay(order, data, run, { isSeen: true });
    };
    const paid = payIfWanted().catch((cause) => {
      log.warn('A request for money has come to nothing', {}, cause);
      if (!(cause instanceof Unanswered)) void showErrorToast(errMessage(cause));
    });
    this.isOpenUntil(paid, run);
    return done({ action: PaymentAction.REQUESTPAY, status: 'modal_shown', totalPrice: order.totalPrice });
  };

  private readonly send: CommandHandler = async (data, run) => {
    const master = this.requireMaster(run);
    const card = await this.payingCard(data, run);
    if (isCardOffered(card)) return waitingForYes(card);
    const amount = numberIn(data, 'amount');
    if (!amount) throw invalid('amount is required for send');
    const [toCardId, toMobile] = [textIn(data, 'toCardId'), textIn(data, 'toMobile')];
    if (!toCardId && !toMobile) throw invalid('Either toCardId or toMobile is required');
    const idempotencyKey = textIn(data, 'idempotencyKey');
    const isSent = await this.transfer({ master, card, amount, toCardId, toMobile, idempotencyKey });
    const facts = { amount, cardId: card.id, toCardId, toMobile, idempotencyKey };
    return done({ action: PaymentAction.SEND, status: isSent ? 'sent' : 'cancelled', ...facts });
  };

  private readonly addValue: CommandHandler = async (data, run) => {
    const master = this.requireMaster(run);
    const card = this.requireCard(run);
    if (isCardOffered(card)) return waitingForYes(card);
    const mode = textIn(data, 'mode');
    const currency = requireCurrency(currencyIn(data, 'currency', master), 'PayActionCommand.addValue');
    const custom = mode === 'custom' ? readBounds(recordIn(data, 'customPricing')) : undefined;
    const tiers = mode === 'fixed' ? readTiers(data, currency) : [];
    if (!custom && tiers.length === 0) {
      throw invalid(
        mode === 'fixed'
          ? 'addvalue.pricings is required and must be non-empty when mode is "fixed"'
          : `addvalue.mode is required ('custom' or 'fixed'); received ${JSON.stringify(mode)}`,
      );
    }
    const [key, url] =
      Object.entries(asWritten(recordIn(data, 'legal')) ?? {}).find(([, link]) => typeof link === 'string' && link) ??
      [];
    const terms = key
      ? { url: String(url), title: translateFromData(`legal.${key}`, { defaultValue: key }) }
      : undefined;
    const pay = (choice: TopUpChoice) => this.topUp(choice, { data, master, card, currency });
    // Of codes and links only the amounts count.
    const bare = { tiers: tiers.map(withoutWords), custom: custom && { ...custom, title: undefined } };
    const choice = { ...bare, ...lentWords({ tiers, custom, terms }, run) };
    const topUp = { cardId: card.id, masterId: master.id, currency, ...choice, pay };
    this.isOpenUntil(showTopUp(topUp), run);
    return done({ action: PaymentAction.ADDVALUE, status: 'modal_shown', mode });
  };

  /**
   * For a shop's staff: their own phone agrees to what the customer's then pays at the counter. Who they are says
   * their card or whoever speaks for the shop: anybody can write a code that names somebody.
   */
  private readonly authorize: CommandHandler = async (data, run) => {
    const master = this.requireMaster(run);
    const auth = (await run.admit('brandItself')) ? recordIn(data, 'auth') : undefined;
    const currency = requireCurrency(currencyIn(data, 'currency', master), 'PayActionCommand.authorize');
    const ttl = numberIn(data, 'ttl') ?? 0;
    const masterIds = namesIn(data, 'cardMasterIds');
    const merchantIds = namesIn(data, 'merchantIds');
    await showStaffCode({
      currency,
      cardMasterIds: masterIds.length > 0 ? masterIds : [master.id],
      merchantIds: merchantIds.length > 0 ? merchantIds : undefined,
      staffId: textIn(auth, 'staffId') ?? getText(run.context.card, 'formData.staffId'),
      intent: asWritten(recordIn(auth, 'intent')),
      types: await this.findTypesAtCounter({ cardMasterId: master.id, currency, types: namesIn(data, 'methods') }),
      ttl: ttl >= LEAST_TTL ? ttl : USUAL_TTL,
      codes: this.services.orvikCodeService,
    });
    return done({ action: PaymentAction.AUTHORIZE, status: 'closed' });
  };

  readonly handlers = {
    [PaymentAction.AUTHORIZE]: verbOn((_data, run) => ({ masterId: this.requireMaster(run).id }), this.authorize),
    [PaymentAction.GETORDER]: verb(this.getOrder),
    [PaymentAction.REQUEST]: verb(this.request),
    [PaymentAction.PREVIEW]: verb(this.preview),
    [PaymentAction.REQUESTPAY]: verb(this.requestPay),
    [PaymentAction.SEND]: verb(this.send, ASKS_ITSELF),
    [PaymentAction.ADDVALUE]: verb(this.addValue),
  };

  protected override refuse(action: string): CommandResult {
    const advice = 'Use pay.request with selectedMethod instead of single-method actions.';
    throw new CommandError(ACTION.ACTION_INVALID_ACTION, `Unsupported payment action: ${action}. ${advice}`);
  }

  /** What the server refuses keeps its own code, by which people are told why. */
  protected override fail(action: string, cause: unknown): CommandResult {
    if (cause instanceof Unanswered) return failed(cause.code, cause.message, {}, { retryable: false, isTold: true });
    if (cause instanceof CommandError && action !== PaymentAction.GETORDER) throw cause;
    const code = isVerdict(cause) ? toAppError(cause).code : ACTION.ACTION_EXECUTION_FAILED;
    const message = `${FAILURES[action] ?? 'Payment execution failed'}: ${messageOr(cause)}`;
    // It may have arrived although no answer came: nobody pays again by themselves.
    throw new CommandError(code, message, { originalError: cause, retryable: false });
  }

  private requireMaster({ context }: CommandRun): CardMaster {
    if (!context.cardMaster) throw missing('CardMaster context required');
    return context.cardMaster;
  }

  private requireCard({ context }: CommandRun): Card {
    if (!context.card) throw missing('Card context required');
    return context.card;
  }

  /** The action may name another card of the person's. Nobody pays with a stranger's. */
  private async payingCard(data: CommandData, run: CommandRun): Promise<Card> {
    const id = textIn(data, 'options.cardId') ?? textIn(data, 'cardId');
    const card = id && id !== run.context.card?.id ? await this.services.cardRepository.findById(id) : run.context.card;
    if (!card || card.personId !== this.services.personService.getPerson()?.id) throw missing('Card context required');
    return card;
  }

  private async price(data: CommandData, run: CommandRun): Promise<Priced> {
    const master = this.requireMaster(run);
    const { id: masterId } = master;
    const personId = run.context.card?.personId ?? '';
    const cardId = run.context.card?.id;
    const given = recordIn(data, 'order');
    const source = given ?? data;
    const items = readItems(source);
    const currency = requireCurrency(currencyIn(source, 'currency', master), 'PayActionCommand.price');
    const totalPrice = roundToCurrency(numberIn(source, 'totalPrice') ?? 0, currency);
    const orderId = textIn(source, 'orderId') ?? textIn(data, 'id');
    const fulfillment = fulfillmentOf(data, items.length > 0);
    const facts = { masterId, personId, cardId, currency, orderId, fulfillment };
    const isHold = !given && (flagIn(data, 'options.skipItems') || (listIn(data, 'items') && !items[0]));
    if (isHold && totalPrice > 0) return fromHold({ ...facts, amount: totalPrice });
    const { taxIncluded, taxes } = await getBagConfigForCardMaster(masterId);
    const taxed = { ...facts, taxIncluded, taxes };
    const order =
      items.length > 0
        ? fromItems({ ...taxed, items })
        : fromAmount({ ...taxed, title: brandNameOf(master), amount: totalPrice });
    // An order that was priced before is paid as it is.
    return given && totalPrice > 0 ? { ...order, totalPrice } : order;
  }

  private async priceDue(data: CommandData, run: CommandRun): Promise<Priced> {
    const order = await this.price(data, run);
    if (!(order.totalPrice > 0)) throw invalid('Payment amount is required');
    return order;
  }

  private async isWanted(order: Priced, data: CommandData, run: CommandRun): Promise<boolean> {
    // The sheet would say that the shop is paid. Who gets it, and that it is gone then, says the question that follows.
    if (textIn(data, 'destinationId')) return true;
    const master = this.requireMaster(run);
    const { currency, totalPrice, subtotalPrice, totalTax, taxIncluded, fulfillment } = order;
    const items = recordsIn(data, 'items').length > 0 ? order.items.map(lineOf) : [];
    return showPreview({
      currency,
      totalPrice,
      subtotalPrice,
      totalTax,
      taxIncluded,
      shippingPrice: fulfillment?.price ?? numberIn(data, 'shippingPrice'),
      masterId: master.id,
      ...lentWords({ title: textIn(data, 'title') }, run),
      payee: payeeOf(master),
      // Tills print their bills as codes.
      ...(items.length > 0 && { speaker: run.speaker }),
      items,
    });
  }

  private async pay(
    order: Priced,
    data: CommandData,
    run: CommandRun,
    { isSeen = false } = {},
  ): Promise<CommandResult> {
    const master = this.requireMaster(run);
    const card = await this.payingCard(data, run);
    const payer = textIn(data, 'personId');
    if (payer && payer !== card.personId) {
      throw new CommandError(ACTION.ACTION_NO_PERMISSION, 'Somebody else is asked to pay this');
    }
    const { id, currency, totalPrice } = order;
    const answer = (status: string, more: PlainObject = {}) => ({ action: PaymentAction.REQUEST, status, ...more });

    const toCardId = textIn(data, 'destinationId');
    if (toCardId && isCardOffered(card)) return waitingForYes(card);
    if (toCardId) {
      const idempotencyKey = textIn(data, 'idempotencyKey');
      const isSent = await this.transfer({ master, card, amount: totalPrice, toCardId, idempotencyKey });
      return done(answer(isSent ? 'p2p_sent' : 'cancelled', { amount: totalPrice, destinationId: toCardId }));
    }
    const options = recordIn(data, 'options');
    const limits = recordIn(data, 'limits');
    const capture = flagIn(options, 'capture') ?? true;
    const showItems = flagIn(options, 'showItems') ?? false;
    const storeId = textIn(options, 'storeId');
    const context = {
      ...this.contextOf(master, card),
      placeId: textIn(data, 'placeId') ?? storeId,
      country: textIn(data, 'country'),
      fulfillmentType: textIn(data, 'fulfillment.type'),
      explicitPayments: asWritten(recordIn(data, 'payments')),
    };
    const outcome = await this.openSheet({
      order: {
        mode: 'pay',
        id,
        totalPrice,
        currency,
        items: order.items.map(lineOf),
        options: {
          cardId: card.id,
          storeId,
          capture,
          through: asWritten(recordIn(options, 'through')),
          saveMethod: flagIn(options, 'saveMethod'),
        },
      },
      context,
      config: {
        availableMethods: await this.methodsFor(context, currency, namesIn(data, 'methods')),
        limits: limits && asRead(limits, { min: numberIn, max: numberIn, maxMethods: numberIn }),
        showItems,
        speaker: showItems ? run.speaker : undefined,
        mustPress: !isSeen,
      },
    });
    if (outcome.status === 'cancelled') return done(answer('cancelled'));
    if (outcome.status === 'left') return done(answer('pending', { results: [], order }));
    const facts = { results: [outcome.result], order };
    if (outcome.status === 'failed') return { success: false, data: answer('failed', facts) };
    return done(answer(isPending(outcome) ? 'pending' : 'completed', facts));
  }

  private contextOf(master: CardMaster, { id: payerCardId, personId }: Card) {
    const { id: masterId, merchantId } = master;
    const merchantIds = merchantId ? [merchantId] : [];
    return { masterId, payerCardId, personId, merchantIds, brandName: payeeOf(master) };
  }

  private async methodsFor(
    { payerCardId: cardId, ...context }: ReturnType<PayActionCommand['contextOf']> & { readonly placeId?: string },
    currency: string,
    types: readonly string[],
  ): Promise<readonly PaymentMethod[]> {
    return this.services.paymentService.getAvailableMethods({ ...context, cardId, currency, types });
  }

  /** What lies on the cards of the staff pays for no customer. */
  private async findTypesAtCounter(query: PaymentMethodQuery): Promise<readonly string[]> {
    const methods = await this.services.paymentService.getAvailableMethods(query);
    const types = new Set(methods.filter(({ isPart, singleUse }) => !isPart && !singleUse).map(({ type }) => type));
    const { MANUAL } = PaymentMethodType;
    return types.delete(MANUAL) ? [MANUAL, ...types] : [...types];
  }

  /** Anybody can write a code that asks for money: only the person sends it. */
  private async transfer({ master, card, toCardId, toMobile, idempotencyKey, ...asked }: Transfer): Promise<boolean> {
    const currency = card.storedValue?.currency?.code ?? currencyCodeOf(master) ?? '';
    const amount = roundToCurrency(asked.amount, currency);
    if (!(amount > 0)) throw invalid('Amount must be greater than 0');
    const choice = await showDialog({
      ...askForMoney(amount, currency, nameRecipient({ toCardId, toMobile })),
      buttons: [
        { title: translate('buttons.cancel') },
        { title: translate('buttons.confirm'), color: 'brand', isToBeRead: true },
      ],
    });
    if (choice !== 1 || !(await confirmPerson())) return false;
    const { id: cardId, personId } = card;
    const { masterId } = card;
    const sent = { masterId, personId, cardId, amount, toCardId, toMobile, idempotencyKey };
    const sending = this.services.paymentService.sendPayment(sent);
    await toastDuring(translate('sharing.sending'), sending).catch((cause: unknown) => {
      if (isVerdict(cause)) throw cause;
      // It stays until it is read: whoever knows only that they are offline gives the money once more, in another way.
      const message = errMessage(toAppError(cause));
      void showSystemDialog({ title: translate('sharing.unsureIfSent'), message });
      throw new Unanswered(ACTION.ACTION_EXECUTION_FAILED, messageOr(cause), {
        originalError: cause,
        retryable: false,
      });
    });
    void showSuccessToast(translate('payment.successToast'));
    return true;
  }

  private async topUp(choice: TopUpChoice, { data, master, card, currency }: TopUpOrder) {
    const { amount, sku, images, title = translate('payment.addMoney.topUp') } = choice;
    const { id: masterId } = master;
    const { id: cardId, personId } = card;
    const { taxIncluded, taxes } = await getBagConfigForCardMaster(masterId);
    const storeId = textIn(data, 'storeId');
    const items = [{ title, sku, images, quantity: 1, unitPrice: amount }];
    const order = fromItems({ masterId, personId, cardId, currency, taxIncluded, taxes, items, storeId });
    const through = asWritten(recordIn(data, 'through'));
    const context = { ...this.contextOf(master, card), placeId: storeId };
    const methods = await this.methodsFor(context, currency, namesIn(data, 'paymentMethods'));
    return this.openSheet({
      order: {
        mode: 'orderpay',
        payload: toCheckoutPayload({ order, cardId, through }),
        display: { items: [{ title, quantity: 1, price: amount, images }], totalPrice: order.totalPrice, currency },
      },
      context,
      config: { availableMethods: methods.filter(paysForMoney) },
    });
  }

  private openSheet(request: PaymentRequest) {
    return untilLeft(request, (given) => this.services.paymentSheet.show(given));
  }
}

interface Transfer {
  readonly master: CardMaster;
  readonly card: Card;
  readonly amount: number;
  readonly toCardId?: string;
  readonly toMobile?: string;
  readonly idempotencyKey?: string;
}

interface TopUpOrder {
  readonly data: CommandData;
  readonly master: CardMaster;
  readonly card: Card;
  readonly currency: string;
}

const lineOf = ({ title, quantity, unitPrice, images }: OrderItem) => ({ title, quantity, price: unitPrice, images });

/** Paid at the counter or elsewhere, and not yet. */
const isPending = ({ result }: PaymentOutcome): boolean => result?.status === 'processing';

function readBounds(pricing: CommandData | undefined) {
  if (!pricing) throw invalid('addvalue.customPricing is required when mode is "custom"');
  const [sku, title] = [textIn(pricing, 'sku'), textIn(pricing, 'title')];
  const [min, max] = [numberIn(pricing, 'min'), numberIn(pricing, 'max')];
  if (min === undefined || max === undefined || min < 0 || max <= 0 || min > max) {
    const bounds = `min=${memberIn(pricing, 'min')}, max=${memberIn(pricing, 'max')} (require 0 <= min <= max, max > 0)`;
    throw invalid(`addvalue.customPricing bounds invalid: ${bounds}`);
  }
  if (!sku || !title) {
    throw invalid('addvalue.customPricing requires non-empty `sku` and `title`');
  }
  return { min, max, sku, title };
}
