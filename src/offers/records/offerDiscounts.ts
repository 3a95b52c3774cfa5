/** The discount that an offer owns: made, changed and removed together with its link. */
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { type OfferDiscount, OfferDiscountModel } from '@/data/records/offers/offerParts';
import {
  DiscountAllocationMethod,
  DiscountKind,
  DiscountTargetSelection,
  DiscountTargetType,
  DiscountUse,
} from '@/data/records/offers/offerVocabulary';
import { ModelRepository } from '@/data/repositoryBase/modelRepository';
import type { Stored } from '@/platform/database/types';
import { OFFER_CONSTANTS, OfferError } from './offerError';

const { NOT_FOUND } = OFFER_CONSTANTS.ERRORS;

const DEFAULTS = {
  name: 'Untitled Discount',
  kind: DiscountKind.PERCENTAGE,
  value: 0,
  currency: null,
  use: DiscountUse.ALWAYS,
  priority: 5,
  excludeOffers: [],
  qualifiers: {},
  targetType: DiscountTargetType.ITEM,
  targetSelection: DiscountTargetSelection.ALL,
  allocation: { method: DiscountAllocationMethod.ACROSS },
  entitled: {},
};

const fieldsOf = (given: PlainObject): PlainObject =>
  Object.fromEntries(Object.entries(given).filter(([name, value]) => name in DEFAULTS && value !== undefined));

export abstract class OfferDiscounts extends ModelRepository<Offer> {
  createDiscountRelationship(offerId: string, input: PlainObject): Promise<void> {
    return this.safeExecute(() => {
      const given = { ...DEFAULTS, ...fieldsOf(input) };
      const { id } = this.realm.write(() => {
        const offer = this.require(offerId, 'linking');
        const discount = OfferDiscountModel.create(this.realm, given);
        offer.discount = discount;
        return discount;
      });
      const { kind: discountKind, value: discountValue } = given;
      this.emitEvent(Events.OFFER_DISCOUNT_CREATED, { offerId, discountId: id, discountKind, discountValue });
    }, 'createDiscountRelationship');
  }

  updateDiscountRelationship(offerId: string, changes: PlainObject): Promise<void> {
    return this.safeExecute(() => {
      const discountId = this.realm.write(() => {
        const { discount } = this.require(offerId, 'update');
        if (!discount) throw new OfferError(`No discount found for offer ${offerId}`, NOT_FOUND);
        return OfferDiscountModel.mark(discount as Stored<OfferDiscount>, fieldsOf(changes)).id;
      });
      this.emitEvent(Events.OFFER_DISCOUNT_UPDATED, { offerId, discountId, updatedFields: Object.keys(changes) });
    }, 'updateDiscountRelationship');
  }

  deleteDiscountRelationship(offerId: string): Promise<void> {
    return this.safeExecute(() => {
      const discountId = this.realm.write(() => {
        const offer = this.require(offerId, 'deletion');
        const { discount } = offer;
        const id = discount?.id;
        offer.discount = null;
        if (discount) OfferDiscountModel.delete(this.realm, discount);
        return id;
      });
      if (discountId) this.emitEvent(Events.OFFER_DISCOUNT_DELETED, { offerId, discountId });
    }, 'deleteDiscountRelationship');
  }

  private require(offerId: string, purpose: string): Stored<Offer> {
    this.validateId(offerId);
    const offer = this.realm.objectForPrimaryKey<Offer>(this.schemaName, offerId);
    if (offer) return offer;
    throw new OfferError(`Offer with id ${offerId} not found for discount ${purpose}`, NOT_FOUND);
  }
}
