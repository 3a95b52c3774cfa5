/** What the app does with the records of offers themselves: finds them, makes them, changes them and takes them away. */
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import type { Values } from '@/data/repositoryBase/modelRepository';
import type { Stored } from '@/platform/database/types';
import type { OfferOptions, OfferRepositoryService } from '../offerRepository';
import { offerMissing } from '../redemption/checks';
import { afterOneUse } from '../redemption/redemptions';
import { OFFER_CONSTANTS, OfferError } from './offerError';
import { validateOfferInput } from './offerValidation';

const EMITTER = 'OfferService';
const source = EventSource.SYSTEM;

/** Of what an offer is made of, as far as a record has room for it. */
const GIVEN: readonly (keyof Offer)[] = [
  ...(['masterId', 'cardId', 'title', 'description', 'terms', 'kind', 'shortName', 'brand'] as const),
  ...(['barcodeType', 'barcode', 'startTime', 'endTime', 'activeTime', 'purgeTime', 'orderId', 'merchantId'] as const),
  ...(['bookingId', 'minAppVersion', 'options', 'place', 'fields', 'venue', 'style'] as const),
];

function recordOf(input: PlainObject): Values {
  const given = GIVEN.filter((name) => input[name] !== undefined).map((name) => [name, input[name]]);
  const { personId = '', name = input.title, state = OfferState.PENDING, visible = true, _model = 'offer' } = input;
  const own = { personId, name, state, visible, _model, sharings: [], shareModes: [], images: [], localStates: {} };
  return { ...Object.fromEntries(given), ...own };
}

export abstract class OfferRecords {
  protected readonly log = logger(EMITTER);

  constructor(
    protected readonly offerRepository: OfferRepositoryService,
    protected readonly eventEmitter: EventBus,
  ) {}

  getOffers(options: OfferOptions = {}): Promise<Stored<Offer>[]> {
    return this.attempt('getOffers', () => this.offerRepository.findWithOptions(options));
  }

  getOffer(id: string): Promise<Stored<Offer> | null> {
    return this.attempt('getOffer', () => this.offerRepository.findByIdWithDiscount(id));
  }

  createOffer(input: PlainObject): Promise<Stored<Offer>> {
    return this.attempt('createOffer', async () => {
      const { isValid, errors } = validateOfferInput(input);
      if (!isValid) {
        const reasons = errors.map(({ message }) => message).join(', ');
        throw new OfferError(`Invalid offer data: ${reasons}`, OFFER_CONSTANTS.ERRORS.INVALID_DATA);
      }
      const offer = await this.offerRepository.create(recordOf(input));
      const { id, masterId } = offer;
      const discount = isObject(input.discount) ? input.discount : undefined;
      if (discount) await this.offerRepository.createDiscountRelationship(id, discount);
      const news = { id, masterId, hasDiscount: Boolean(discount), discountKind: getText(discount, 'kind'), source };
      this.eventEmitter.emit(Events.OFFER_CREATE, news, EMITTER);
      return offer;
    });
  }

  updateOffer(offerId: string, changes: Partial<Offer> | Values): Promise<Stored<Offer>> {
    const update = async (): Promise<Stored<Offer>> => {
      await this.require(offerId);
      const offer = await this.offerRepository.update(offerId, changes);
      this.announce(offerId, changes);
      return offer;
    };
    return this.attempt('updateOffer', update, { offerId });
  }

  /** The record stays, as one that is deleted. */
  deleteOffer(offerId: string): Promise<void> {
    return this.attempt('deleteOffer', async () => {
      await this.require(offerId);
      const deletedAt = new Date();
      await this.offerRepository.update(offerId, { deletedAt });
      this.eventEmitter.emit(Events.OFFER_DELETE, { offerId, source, timestamp: deletedAt.toISOString() }, EMITTER);
    });
  }

  addOfferDiscount(offerId: string, discount: PlainObject): Promise<Stored<Offer>> {
    return this.attempt('addOfferDiscount', async () => {
      const offer = await this.require(offerId);
      if (offer.discount) {
        const message = `Offer ${offerId} already has a discount. Use updateOfferDiscount instead.`;
        throw new OfferError(message, OFFER_CONSTANTS.ERRORS.INVALID_DATA);
      }
      await this.offerRepository.createDiscountRelationship(offerId, discount);
      return offer;
    });
  }

  updateOfferDiscount(offerId: string, changes: PlainObject): Promise<Stored<Offer>> {
    return this.attempt('updateOfferDiscount', async () => {
      const offer = await this.require(offerId);
      await this.offerRepository.updateDiscountRelationship(offerId, changes);
      this.announce(offerId, { discount: changes });
      return offer;
    });
  }

  removeOfferDiscount(offerId: string): Promise<Stored<Offer>> {
    return this.attempt('removeOfferDiscount', async () => {
      const offer = await this.require(offerId);
      await this.offerRepository.deleteDiscountRelationship(offerId);
      this.announce(offerId, { discount: null });
      return offer;
    });
  }

  /** Of those that are counted. Nobody is told: whoever uses an offer up does that. */
  decrementRedemptionRemain(offerId: string): Promise<void> {
    const decrement = async (): Promise<void> => {
      const [offer] = await this.offerRepository.change([offerId], afterOneUse);
      if (!offer) throw offerMissing(offerId);
    };
    return this.attempt('decrementRedemptionRemain', decrement, { offerId });
  }

  private announce(offerId: string, changes: object): void {
    this.eventEmitter.emit(Events.OFFER_UPDATE, { offerId, changes, source }, EMITTER);
  }

  private async require(offerId: string): Promise<Stored<Offer>> {
    const offer = await this.offerRepository.findByIdWithDiscount(offerId);
    if (!offer) throw offerMissing(offerId);
    return offer;
  }

  private async attempt<Answer>(name: string, work: () => Promise<Answer>, about: PlainObject = {}): Promise<Answer> {
    try {
      return await work();
    } catch (cause) {
      this.log.error(`${name}.failed`, about, cause);
      throw cause;
    }
  }
}
