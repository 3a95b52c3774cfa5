/** "offer": asks a brand for an offer, and uses one up or leads to where the person can. */
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { brandNameOf, quotable } from '@/actions/command/consent';
import {
  asRead,
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  textIn,
} from '@/actions/command/data';
import { cardResolutionToActionResult, resolveRequiredCard } from '@/actions/command/requiredCard';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { programOf, refuseUnwanted, type Subject, verbOn } from '@/actions/command/verb';
import { PENDING_ACTION_TTL_MS } from '@/actions/service/pendingActions';
import type { CommandResult } from '@/actions/types';
import { ActionObject, OfferAction } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { PartyServices } from '@/core/services';
import { objectsIn, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferShown } from '@/data/records/offers/offerQuery';
import { isRedeemable } from '@/data/records/offers/offerState';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { completeOfferItems, matchOfferItems } from './redemption/offerItems';
import { runOwnActions } from './redemption/ownActions';
import type { RedemptionResult } from './redemption/redemptions';

interface Services extends CommandServices {
  cardRepository: CommandServices['cardRepository'] & Pick<PartyServices['cardRepository'], 'findOneActiveById'>;
  offerService: Pick<PartyServices['offerService'], 'findByMasterIds' | 'getOffer' | 'redeemOffer' | 'requestOffer'>;
  actionService: Pick<PartyServices['actionService'], 'addPendingAction' | 'execute'>;
}

const BUSINESS = { category: 'business', severity: 'medium', retryable: false } as const;

const explain = (code: string, message: string, data: PlainObject): CommandResult =>
  failed(code, message, data, BUSINESS);

const itemsIn = (data: CommandData): PlainObject[] =>
  recordsIn(data, 'items').map((item) => asRead(item, { quantity: numberIn }));

/** What is to happen with the offer once the person confirms it. */
const pendingOf = (data: CommandData, { items: offered }: Offer): PlainObject => ({
  actions: listIn(data, 'actions'),
  items: listIn(data, 'items') ? completeOfferItems(itemsIn(data), offered) : offered,
  through: recordIn(data, 'through'),
});

export const isOfferRequestData = (data: CommandData): boolean =>
  [textIn(data, 'masterId'), textIn(data, 'id')].every(Boolean);

/** One offer, or the programs to choose one from. */
export function isOfferRedeemData(data: CommandData): boolean {
  return textIn(data, 'offerId') !== undefined || listIn(data, 'masterIds') !== undefined;
}

/** An offer belongs to its card, and that to a brand. */
interface Chosen extends Subject {
  readonly offer?: Offer;
}

/** Where it is used up at once, the person hears of it before. Where they are led to it, they use it themselves. */
async function isUseWanted(chosen: Chosen, { admit, agree }: CommandRun, services: Services): Promise<boolean> {
  if (await admit('brandHere', chosen)) return true;
  const { offer, masterId } = chosen;
  const program = masterId ? await services.cardMasterService.findById(masterId) : undefined;
  return agree({
    title: translate('actions.questions.offer.title', { offer: quotable(offer?.title || offer?.name || '') }),
    message: translate('actions.questions.offer.message', { brand: brandNameOf(program ?? undefined) }),
    isForOwner: true,
  });
}

export class OfferActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.OFFER;
  protected override readonly verbTable = () => import('./offerVerbs');

  private readonly request = async (data: CommandData, _run: CommandRun, program?: { readonly masterId: string }) => {
    const action = OfferAction.REQUEST;
    if (!program || !isOfferRequestData(data)) {
      return explain('VALIDATION_ERROR', 'offer.request requires masterId and id', { action });
    }
    const { masterId } = program;
    const offerMasterId = textIn(data, 'id') ?? '';
    const quantity = numberIn(data, 'quantity') ?? 1;
    const ask = (cardId: string) => this.services.offerService.requestOffer(masterId, cardId, offerMasterId, quantity);

    const visible = await this.services.cardRepository.findByMasterIds([masterId]);
    const held = visible.find(({ id }) => id === textIn(data, 'cardId')) ?? visible[0];
    const resolution = held
      ? undefined
      : await resolveRequiredCard({ cardMasterIds: [masterId], source: action }, this.services);
    const card = held ?? (resolution?.kind === 'restored' ? resolution.card : undefined);
    if (!card) {
      // The offer is asked for by itself once the person has the card, also where it can't be had this moment.
      this.services.actionService.addPendingAction(masterId, {
        id: `offer.request:${masterId}:${offerMasterId}`,
        expiresAt: Date.now() + PENDING_ACTION_TTL_MS,
        replay: ({ id }) => ask(id),
      });
      return cardResolutionToActionResult(resolution, action, masterId);
    }
    const offerIds = (await ask(card.id)).map(({ id }) => id);
    return done({ action, masterId, cardId: card.id, offerMasterId, quantity, offerIds, count: offerIds.length });
  };

  private readonly redeem = async (data: CommandData, run: CommandRun, chosen: Chosen): Promise<CommandResult> => {
    const { offer } = chosen;
    const action = OfferAction.REDEEM;
    const offerId = textIn(data, 'offerId');
    if (!isOfferRedeemData(data)) {
      return explain('VALIDATION_ERROR', 'Invalid offer redeem data structure', { action });
    }
    const personId = this.services.personService.getPerson()?.id;
    if (!personId) return explain('NO_PERSON', 'No authenticated person found', { action });
    if (namesIn(data, 'masterIds').length > 0) return this.redeemOneOf(chosen, data, run, personId);
    if (!offerId) return explain('MISSING_PARAM', 'offerId or masterIds required for offer.redeem', { action });

    // Only the shop can allow it, and it asks for that where the offer is shown.
    if (offer?.redemption?.authorize) return this.leadTo(offer, data, run);
    if (!(await isUseWanted(chosen, run, this.services))) return refuseUnwanted(action);
    return redeemed(await this.services.offerService.redeemOffer(offerId, personId));
  };

  readonly handlers = {
    [OfferAction.REQUEST]: verbOn(programOf, this.request),
    [OfferAction.REDEEM]: verbOn((data) => this.choose(data), this.redeem),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    const error = messageOr(cause, 'Unknown error occurred');
    this.publish(Events.ACTION_OFFER_ERROR, { action, error });
    return explain('EXECUTION_ERROR', error, { action });
  }

  private async redeemOneOf(
    chosen: Chosen,
    data: CommandData,
    run: CommandRun,
    personId: string,
  ): Promise<CommandResult> {
    const action = OfferAction.REDEEM;
    const { offer } = chosen;
    if (!offer) {
      const error = 'No valid offers found';
      const words = { title: 'Not Found', message: 'No valid offers available for redemption' };
      this.publish(Events.ACTION_OFFER_ERROR, { action, error, ...words });
      return explain('NO_OFFERS', error, { action });
    }
    const isAllowedHere = flagIn(data, 'options.noNav') && !offer.redemption?.authorize;
    if (!isAllowedHere) return this.leadTo(offer, data, run);
    if (!(await isUseWanted(chosen, run, this.services))) return refuseUnwanted(action);

    const { offerService } = this.services;
    const items = objectsIn(pendingOf(data, offer).items).flatMap((item) =>
      item.id ? [{ id: item.id, quantity: item.quantity ?? 1 }] : [],
    );
    const options = { items: items.length > 0 ? items : undefined, through: asWritten(recordIn(data, 'through')) };
    let redemption: RedemptionResult | undefined;
    const use = async (): Promise<void> => {
      redemption = await offerService.redeemOffer(offer.id, personId, options);
    };
    await runOwnActions(
      offer,
      recordsIn(data, 'actions').map((action) => asWritten(action)),
      use,
      this.services,
    );
    // One of the actions waits for a card or a check-in, and the use waits with it.
    return redemption ? redeemed(redemption) : done({ action, offerId: offer.id, deferred: true });
  }

  private async choose(data: CommandData): Promise<Chosen> {
    const masterIds = namesIn(data, 'masterIds');
    const offerId = textIn(data, 'offerId');
    const atMost = numberIn(data, 'options.quantity') ?? 1;
    const offer =
      masterIds.length > 0
        ? (await this.findUsable(masterIds, data)).slice(0, Math.max(0, atMost))[0]
        : offerId && (await this.services.offerService.getOffer(offerId));
    if (!offer) return {};
    const card = offer.cardId ? await this.services.cardRepository.findById(offer.cardId) : null;
    // One that lies on no card is no brand's to use.
    return { offer, masterId: card?.masterId ?? '' };
  }

  /** Newest first. */
  private async findUsable(masterIds: readonly string[], data: CommandData): Promise<Offer[]> {
    const [orderId, items] = [textIn(data, 'orderId'), itemsIn(data)];
    const { offerService, cardRepository } = this.services;
    const now = Date.now();
    const fitting = (await offerService.findByMasterIds(masterIds)).filter(
      (offer) =>
        isOfferShown(offer, now) &&
        isRedeemable(offer) &&
        (!orderId || offer.orderId === orderId) &&
        matchOfferItems(items, offer.items),
    );
    const cardIds = [...new Set(fitting.flatMap(({ cardId }) => cardId || []))];
    const active = new Set(
      (await Promise.all(cardIds.map((id) => cardRepository.findOneActiveById(id)))).map((card) => card?.id),
    );
    return fitting.filter(({ cardId }) => !cardId || active.has(cardId));
  }

  /** The person sees the offer and uses it there. */
  private leadTo(offer: Offer, data: CommandData, { context }: CommandRun): CommandResult {
    const { id: offerId, kind } = offer;
    const cardId = textIn(data, 'cardId') ?? offer.cardId ?? context.card?.id;
    const pendingRedemption = pendingOf(data, offer);
    const isTicket = kind === OfferKind.TICKET;
    this.publish(Events.ACTION_OFFER_REDEEM_NAVIGATION, {
      offerId,
      cardId,
      options: pendingRedemption,
      pendingRedemption: true,
    });
    this.publish(Events.NAVIGATION_REQUESTED, {
      route: isTicket ? 'TicketDetail' : 'OfferDetail',
      params: { cardId, [isTicket ? 'ticketId' : 'offerId']: offerId, pendingRedemption },
    });
    return done({ action: OfferAction.REDEEM, offerId, cardId, navigating: true, pendingRedemption });
  }
}

const redeemed = ({ offerId, redeemedAt }: RedemptionResult): CommandResult =>
  done({ action: OfferAction.REDEEM, offerId, redemption: { offerId, redeemedAt } });
