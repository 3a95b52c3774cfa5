/** Offers and tickets that brands give the person. They come from the server and are never uploaded. */
import { isOfferUnread } from '../badgeCounts';
import { BaseInstance } from '../base/baseInstance';
import { BaseModel } from '../base/baseModel';
import type { Row } from '../base/rows';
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
} from '../base/schema';
import { type Sharer, SharingModel, SharingSchema } from '../person/sharing';
import { AppletWebviewSchema, ImageSchema, TagSchema } from '../shared';
import {
  OfferCodeSchema,
  OfferDiscountSchema,
  OfferGlobalizeSchema,
  OfferRedemptionSchema,
  OfferWhenSchema,
} from './offerParts';
import { type CheckinWindow, calculateOfferState } from './offerState';
import { OfferComputedState, type OfferDisplayState, OfferKind, OfferState } from './offerVocabulary';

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

export const isValidOfferKind = (value: unknown): value is OfferKind =>
  (Object.values(OfferKind) as unknown[]).includes(value);

export class OfferModel extends BaseModel {
  static override readonly schema = OfferSchema;
  static override readonly relations = ['discount'];

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    if (Array.isArray(row.sharings)) row.sharings = SharingModel.normalizeSharings(row.sharings);
    for (const name of ['code', 'when', 'globalize']) {
      if (row[name] === null) row[name] = {};
    }
    if (row.redemption === null) row.redemption = { through: {} };
    return row;
  }
}

export class OfferInstance extends BaseInstance<Offer> {
  static override readonly model = OfferModel;

  get isActive(): boolean {
    const { state, endTime } = this.instance;
    return state === OfferState.ACTIVE && this.isRedeemableNow && !(endTime && endTime.getTime() < Date.now());
  }
  get isExpired(): boolean {
    const { endTime } = this.instance;
    return endTime !== null && endTime.getTime() < Date.now();
  }
  get canRedeem(): boolean {
    return this.isActive;
  }
  get brandName(): string {
    return this.instance.brand ?? this.instance.name ?? '';
  }
  get computedState(): OfferDisplayState {
    return calculateOfferState(this.instance);
  }
  get isValid(): boolean {
    return !this.instance.deletedAt && this.isActive;
  }
  get isUnread(): boolean {
    return isOfferUnread(this.instance, Date.now());
  }
  get stats(): { valid: number; unread: number } {
    return { valid: this.isValid ? 1 : 0, unread: this.isUnread ? 1 : 0 };
  }
  get isRedeemableNow(): boolean {
    return (this.millisecondsUntilRedeemable ?? 0) === 0;
  }
  /** Null for an offer without a start. */
  get millisecondsUntilRedeemable(): number | null {
    const { startTime } = this.instance;
    return startTime && Math.max(0, startTime.getTime() - Date.now());
  }
  get isScheduled(): boolean {
    return this.computedState === OfferComputedState.SCHEDULED;
  }
}
