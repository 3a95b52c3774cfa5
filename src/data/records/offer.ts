/** Offers and tickets that brands give the person. They come from the server and are never uploaded. */
import {
  boolean,
  date,
  indexed,
  initially,
  type JsonObject,
  json,
  list,
  newId,
  one,
  oneOf,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from './base/schema';
import {
  OfferCodeSchema,
  OfferDiscountSchema,
  OfferGlobalizeSchema,
  OfferRedemptionSchema,
  OfferWhenSchema,
} from './offerParts';
import { OfferKind, OfferState } from './offerVocabulary';
import { AppletWebviewSchema, ImageSchema, TagSchema } from './shared';
import { type Sharer, SharingSchema } from './sharing';

/** From when to when the holder of a ticket may check in; times or date texts. */
export type CheckinWindow = JsonObject & {
  startTime?: Date | string | number | null;
  endTime?: Date | string | number | null;
};

export const OfferSchema = recordSchema(
  'Offer',
  {
    id: newId,
    masterId: indexed(text),
    name: optional(text, ''),
    shortName: optional(text, ''),
    brand: optional(text, ''),
    title: optional(text, ''),
    description: optional(text, ''),
    terms: optional(text, ''),
    kind: optional(oneOf(OfferKind)),
    code: one(OfferCodeSchema),
    images: list(ImageSchema),
    when: one(OfferWhenSchema),
    discount: optional(one(OfferDiscountSchema)),
    redemption: one(OfferRedemptionSchema),
    globalize: one(OfferGlobalizeSchema),
    barcodeType: optional(text, 'CODE128'),
    barcode: optional(text),
    tags: optional(one(TagSchema)),
    orderId: optional(text),
    applet: optional(one(AppletWebviewSchema)),
    state: indexed(optional(oneOf(OfferState), OfferState.PENDING)),
    shareModes: list(optional(text)),
    startTime: optional(date),
    endTime: optional(date),
    activeTime: optional(date),
    purgeTime: optional(date),
    minAppVersion: optional(text, ''),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    lastSyncedAt: optional(date),
    personId: indexed(text),
    cardId: indexed(optional(text)),
    merchantId: indexed(optional(text)),
    bookingId: indexed(optional(text)),
    sharings: list(SharingSchema),
    _model: initially('offer', text),
  },
  {
    options: json(),
    place: json(),
    fields: json(),
    venue: json(),
    style: json(),
    checkin: json<CheckinWindow>(),
    items: json<JsonObject[]>(),
    localStates: json('{}'),
    geofence: json(),
    sharer: json<Sharer>(),
  },
);
export interface Offer extends RecordOf<typeof OfferSchema> {}
