/** The objects that an offer holds inside itself, and the discount that checkout applies. */
import { BaseModel } from '../base/baseModel';
import {
  boolean,
  date,
  double,
  embeddedSchema,
  integer,
  json,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import { globalizeSchema } from '../shared';

export const OfferCodeSchema = embeddedSchema('OfferCode', {
  store: optional(text),
  instore: optional(text),
  online: optional(text),
});
export interface OfferCode extends RecordOf<typeof OfferCodeSchema> {}

/** When each event of the offer's life happened. */
export const OfferWhenSchema = embeddedSchema('OfferWhen', {
  sent: optional(date),
  issued: optional(date),
  received: optional(date),
  activated: optional(date),
  notified: optional(date),
  viewed: optional(date),
  clicked: optional(date),
  shared: optional(date),
  redeemed: optional(date),
  authorized: optional(date),
  expired: optional(date),
  cancelled: optional(date),
  recovered: optional(date),
  transferred: optional(date),
});
export interface OfferWhen extends RecordOf<typeof OfferWhenSchema> {}

export const OfferTouchPointSchema = embeddedSchema('OfferTouchPoint', { type: optional(text) });
export interface OfferTouchPoint extends RecordOf<typeof OfferTouchPointSchema> {}

/** How often and where the offer may be redeemed. */
export const OfferRedemptionSchema = embeddedSchema('OfferRedemption', {
  limit: optional(integer),
  remain: optional(integer),
  multiple: optional(boolean),
  channels: list(text),
  authorize: optional(text),
  through: one(OfferTouchPointSchema),
});
export interface OfferRedemption extends RecordOf<typeof OfferRedemptionSchema> {}

export const OfferDiscountStyleSchema = embeddedSchema('OfferDiscountStyle', {
  color: optional(text),
  format: optional(text),
  symbol: optional(text),
  container: optional(text),
  text: optional(text),
  fontSize: optional(integer),
});
export interface OfferDiscountStyle extends RecordOf<typeof OfferDiscountStyleSchema> {}

export const OfferDiscountSchema = recordSchema(
  'OfferDiscount',
  {
    id: newId,
    name: optional(text),
    kind: optional(text),
    value: optional(double),
    currency: optional(text),
    use: optional(text),
    priority: optional(integer),
    excludeOffers: list(text),
    targetType: optional(text),
    targetSelection: optional(text),
    style: one(OfferDiscountStyleSchema),
  },
  { qualifiers: json(), allocation: json(), entitled: json() },
);
export interface OfferDiscount extends RecordOf<typeof OfferDiscountSchema> {}

export const OfferGlobalizeSchema = globalizeSchema('OfferGlobalize');

export class OfferDiscountModel extends BaseModel {
  static override readonly schema = OfferDiscountSchema;
}
