/**
 * Uses offers up. What the person does alone at a till or a door must work without a network: the
 * phone marks the offer and leaves the report to the queue in the same step, so that neither is
 * lost when the app is killed. What the shop's code or tag allows, only the server can judge:
 * without its answer nothing has happened.
 */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { NETWORK, OFFER } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import type { Values } from '@/data/repositoryBase/modelRepository';
import { CheckinMethodType } from '@/location/spots/types';
import { withPatience } from '@/remote/api/patience';
import { shouldAutoDefer } from '@/remote/api/retry';
import type { RemoteCallOptions } from '@/remote/api/types';
import { DEFERRED_OPERATIONS } from '@/remote/deferred/operations';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { requireNetwork } from '@/remote/network/requireNetwork';
import type { RemoteService } from '@/remote/service';
import type { OfferRepositoryService } from '../offerRepository';
import { type CheckedOptions, offerMissing, type RedemptionCards, requireRedeemable } from './checks';

/** What the server has to be told of one use, and what to do when it refuses. Kept as JSON. */
export interface RedemptionReport {
  id: string;
  /** Milliseconds. */
  at: number;
  /** The same for each try, so that the server counts the use once. */
  key: string;
  items?: readonly PlainObject[];
  through?: PlainObject;
  before: { redeemed: number | null; state: OfferState | null; isCounted: boolean };
}

// An alias, because callers on lower floors hand over records of their own making.
export type RedemptionOptions = CheckedOptions & {
  /** The touch point at which it happens. */
  through?: PlainObject;
  /** A venue's enciphered code has allowed it here already, so that the server may learn of it later. */
  isAuthorized?: boolean;
};

export interface RedemptionResult {
  offerId: string;
  redeemedAt: Date;
  channel?: CheckinMethodType;
  items?: readonly PlainObject[];
  /** The server's refusal when it comes late: the use is taken back then. Null when there is none. */
  refusal: Promise<AppError | null>;
}

const EMITTER = 'OfferService';
/** Nobody at a till waits longer for a server that may be out of reach. */
const PATIENCE_MS = 3000;
/** The queue's own try comes when this call must have ended. */
const QUEUE_PATIENCE_MS = 30_000;
/** Only the server's answer ends the report. */
const TRIES = 1000;

/** Somebody holds the phone to the till and waits. */
const ONCE_MORE = { maxRetries: 1 };

const NEEDS_ANSWER: readonly (string | undefined)[] = [CheckinMethodType.QR, CheckinMethodType.NFC];

/** The dialog of `requireNetwork` has said so. */
export const isToldAlready = ({ code }: AppError): boolean => code === NETWORK.NETWORK_REQUIRED;

const isRefusal = (error: AppError): boolean => {
  const { code, statusCode = 0 } = error;
  return statusCode >= 400 && statusCode < 500 && code !== NETWORK.REQUEST_UNAUTHORIZED && !shouldAutoDefer(error);
};

function makeReport({ id, when, state, redemption }: Offer, { items, through, authorizationData }: RedemptionOptions) {
  const { limit, remain } = redemption ?? {};
  const report: RedemptionReport = {
    id,
    at: Date.now(),
    key: generateId(),
    items,
    through: through ?? authorizationData?.data?.through,
    before: { redeemed: when?.redeemed?.getTime() ?? null, state, isCounted: Boolean(limit) && (remain ?? 0) > 0 },
  };
  return report;
}

/** What is left then of an offer whose uses are counted. */
export function afterOneUse({ redemption }: Offer): Values {
  const { remain } = redemption ?? {};
  return typeof remain === 'number' ? { redemption: { ...toPlainObject(redemption), remain: remain - 1 } } : {};
}

function marksOf(offer: Offer, { at, key, before, items, through }: RedemptionReport, channel?: string): Values {
  const redeemed = new Date(at);
  const used = { ...afterOneUse(offer), ...(offer.redemption?.remain === 1 && { state: OfferState.REDEEMED }) };
  const redemptionContext = { items, through, channel, timestamp: redeemed.toISOString() };
  return {
    when: { ...toPlainObject(offer.when), redeemed },
    ...(before.isCounted && used),
    ...((items || through || channel) && { localStates: { ...offer.localStates, redemptionContext } }),
    _unreported: [...offer._unreported, key],
    modifiedAt: redeemed,
  };
}

const withoutKey = ({ _unreported }: Offer, key: string): string[] => _unreported.filter((waiting) => waiting !== key);

/** Another use may have been made since; it stays. And the queue may have heard the same refusal. */
function marksBefore(offer: Offer, { at, key, before }: RedemptionReport): Values {
  if (!offer._unreported.includes(key)) return {};
  const when = toPlainObject(offer.when);
  const isLatest = when?.redeemed?.getTime() === at;
  const remain = (offer.redemption?.remain ?? 0) + 1;
  const unused = {
    redemption: { ...toPlainObject(offer.redemption), remain },
    ...(offer.state === OfferState.REDEEMED && { state: before.state }),
  };
  return {
    ...(isLatest && { when: { ...when, redeemed: before.redeemed === null ? null : new Date(before.redeemed) } }),
    ...(before.isCounted && unused),
    _unreported: withoutKey(offer, key),
  };
}

const GIVEN: readonly (string | null | undefined)[] = [OfferState.TRANSFERRING, OfferState.TRANSFERRED];

export class Redemptions {
  /** Tries that got no answer: the same try again must not cost another use. */
  private readonly unanswered = new Map<string, RedemptionReport>();

  constructor(
    private readonly offers: OfferRepositoryService,
    private readonly cards: RedemptionCards,
    private readonly bus: EventBus,
    private readonly remote: RemoteService,
    /** Ends with the person's session. */
    private readonly session: AbortSignal,
  ) {}

  async redeem(id: string, personId: string, options: RedemptionOptions): Promise<RedemptionResult> {
    const offer = await this.offers.findById(id);
    if (!offer) throw offerMissing(id);
    const { kind } = offer;
    try {
      const result = await this.use(offer, personId, options);
      return { ...result, refusal: result.refusal.then((cause) => cause && this.inWords(cause, id, kind)) };
    } catch (cause) {
      throw await this.inWords(toAppError(cause), id, kind);
    }
  }

  /** Tickets are offers, too, but nobody calls them so. And what a friend has by now, nobody has used. */
  private async inWords(error: AppError, id: string, kind: OfferKind | null): Promise<AppError> {
    const isUsed = error.code === OFFER.OFFER_WAS_REDEEMED;
    const present = isUsed ? await this.offers.findById(id).catch(() => null) : null;
    if (GIVEN.includes(present?.state))
      return Object.assign(error, { userMessage: translate('offer.error.givenAway') });
    if (kind !== OfferKind.TICKET) return error;
    return Object.assign(error, { userMessage: errMessage(error, { context: OfferKind.TICKET }) });
  }

  private async use(offer: Offer, personId: string, options: RedemptionOptions): Promise<RedemptionResult> {
    const { id } = offer;
    await requireRedeemable(offer, personId, options, this.cards);
    this.requireSession();

    const { channel, items, authorizationData } = options;
    const report = makeReport(offer, options);
    const mayWait = offer.options?.redeemOnline !== true && (options.isAuthorized || !NEEDS_ANSWER.includes(channel));
    const waiting = mayWait ? this.leaveToQueue(report, personId) : null;
    const result = waiting
      ? await this.redeemHere(report, waiting, personId, channel)
      : await this.redeemThere(offer, report, personId, channel);

    const redeemedAt = new Date(result.at);
    const news = { offerId: id, personId, channel, authorizationData, redeemedAt: redeemedAt.toISOString() };
    this.bus.emit(Events.OFFER_REDEEM, news, EMITTER);
    return { offerId: id, redeemedAt, channel, items, refusal: result.refusal };
  }

  /** The queue's try. It fails as long as the server has not answered. */
  async deliver(report: RedemptionReport, personId: string): Promise<void> {
    const refusal = await this.tell(report, personId);
    if (refusal) await this.takeBack(report);
  }

  private requireSession(): void {
    if (this.session.aborted) throw new AppError({ code: NETWORK.REQUEST_UNAUTHORIZED, source: Source.DEVICE });
  }

  /** The operation's id; nothing when the queue is full. */
  private leaveToQueue(report: RedemptionReport, personId: string): string | null {
    const data = { id: report.id, personId, options: { report } };
    const initialDelay = NetworkMonitor.isNetworkAvailable() ? QUEUE_PATIENCE_MS : undefined;
    return queue.add(DEFERRED_OPERATIONS.OFFERS_REDEEM, data, { priority: 'high', maxRetries: TRIES, initialDelay });
  }

  private async redeemHere(report: RedemptionReport, operationId: string, personId: string, channel?: string) {
    await this.mark(report, channel);
    const refusal = NetworkMonitor.isNetworkAvailable()
      ? this.tellNow(report, operationId, personId)
      : Promise.resolve(null);
    const refused = (await isDoneWithin(PATIENCE_MS, refusal)) ? await refusal : null;
    if (refused) throw refused;
    return { at: report.at, refusal };
  }

  private async redeemThere({ when }: Offer, fresh: RedemptionReport, personId: string, channel?: string) {
    if (!requireNetwork(this.bus)) {
      throw new AppError({ code: NETWORK.NETWORK_REQUIRED, message: 'Network required', source: Source.DEVICE });
    }
    const { id } = fresh;
    const contentOf = ({ items, through }: RedemptionReport): string => JSON.stringify([items, through]);
    const earlier = this.unanswered.get(id);
    // Once the record shows the use, nobody waits for its answer: the next scan is meant as another one.
    const isOpen = earlier && (when?.redeemed?.getTime() ?? 0) < earlier.at;
    const report = isOpen && contentOf(earlier) === contentOf(fresh) ? earlier : fresh;
    this.unanswered.set(id, report);
    const refusal = await withPatience((signal) => this.tell(report, personId, { signal, retry: ONCE_MORE }));
    this.unanswered.delete(id);
    if (refusal) {
      this.askForRow(id);
      throw refusal;
    }
    this.requireSession();
    const offer = await this.offers.findById(id);
    // The answer may have brought the offer as it is now.
    if (offer && (offer.when?.redeemed?.getTime() ?? 0) < report.at) {
      await this.mark(report, channel);
      await this.settle(report);
    }
    return { at: report.at, refusal: Promise.resolve(null) };
  }

  private async tellNow(report: RedemptionReport, operationId: string, personId: string): Promise<AppError | null> {
    try {
      const refusal = await this.tell(report, personId);
      queue.remove(operationId);
      if (refusal) await this.takeBack(report);
      return refusal;
    } catch {
      // It waits in the queue.
      return null;
    }
  }

  /** The server's refusal, or null when it agrees. Fails without an answer. */
  private async tell(
    report: RedemptionReport,
    personId: string,
    waiting?: Pick<RemoteCallOptions, 'signal' | 'retry'>,
  ): Promise<AppError | null> {
    const { id, at, key, items, through } = report;
    const body = { id, at, count: 1, options: { items, through } };
    try {
      // Its own key: the queue can hold a use that was answered just before the app died.
      await this.remote.call('Offer', 'redeem', body, { idempotencyKey: key, personId, ...waiting });
    } catch (cause) {
      const error = toAppError(cause);
      if (this.session.aborted || !isRefusal(error)) throw error;
      return error;
    }
    await this.settle(report);
    return null;
  }

  private async mark(report: RedemptionReport, channel?: string): Promise<void> {
    await this.write(report.id, (offer) => marksOf(offer, report, channel));
  }

  private async takeBack(report: RedemptionReport): Promise<void> {
    await this.write(report.id, (offer) => marksBefore(offer, report));
    this.askForRow(report.id);
  }

  private async settle({ id, key }: RedemptionReport): Promise<void> {
    if (this.session.aborted) return;
    await this.offers.change([id], (offer) => ({ _unreported: withoutKey(offer, key) }));
  }

  private async write(id: string, changesOf: (offer: Offer) => Values): Promise<void> {
    const [offer] = await this.offers.change([id], changesOf);
    if (!offer) return;
    const { cardId, state } = offer;
    this.bus.emit(Events.OFFER_UPDATED, { offerId: id, cardId, changes: { cardId, state } }, EMITTER);
  }

  /** A refusal tells that the offer has changed elsewhere. */
  private askForRow(id: string): void {
    this.bus.emit(Events.SYNC_FETCH_REQUESTED, { model: 'Offer', ids: [id] }, EMITTER);
  }
}
