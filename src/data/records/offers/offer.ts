/** Offers and tickets that brands give the person. They come from the server and are never uploaded. */
import { isOver } from '@/core/time/period';
import { readTime } from '@/core/time/readTime';
import { getField, getValue, isObject } from '@/core/util/objects';
import { BaseInstance } from '../base/baseInstance';
import { BaseModel } from '../base/baseModel';
import { keepMarks } from '../base/localMarks';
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
import { isOfferShown, isOfferUnread, isOfferUsable } from './offerQuery';
import { type CheckinWindow, calculateOfferState, isRedeemable } from './offerState';
import { OfferComputedState, type OfferDisplayState, OfferKind, OfferState } from './offerVocabulary';

/** How the brand wants the offer to be used. */
export interface OfferOptions {
  /** What allows a use, where the redemption itself doesn't say: "scan" or "nfc". */
  authorize?: string;
  /** The staff needs no code to look at. */
  skipCode?: boolean;
  buttonLabel?: string;
  /** One command or a list of them, carried out by the offer's button. */
  actions?: unknown;
  /** The offer pays, like a gift card. */
  payment?: boolean;
  /** Only with the server's consent. */
  redeemOnline?: boolean;
  /** Several tickets of one event go in together. */
  groupCheckin?: boolean;
}

/** Where and how a ticket lets its holder in. */
interface TicketCheckin extends CheckinWindow {
  /** "scan" reads the venue's code, "display" shows the ticket's, "auto" does what the phone can. */
  mode?: string;
  /** The gate, the hall or the table at which the person checks in. What is printed of it comes in `fields`. */
  resourceId?: string;
}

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
    /** Keys of the redemptions of which the server has not heard yet. */
    _unreported: list(text),
  },
  {
    options: json<OfferOptions>(),
    place: json<JsonObject>(),
    /** A list or a record of what is printed on a ticket. */
    fields: json<unknown>(),
    venue: json<JsonObject>(),
    style: json<JsonObject>(),
    checkin: json<TicketCheckin>(),
    items: json<JsonObject[]>(),
    localStates: json<JsonObject>('{}'),
    geofence: json<JsonObject>(),
    sharer: json<Sharer>(),
  },
);
export interface Offer extends RecordOf<typeof OfferSchema> {}

export const isValidOfferKind = (value: unknown): value is OfferKind =>
  (Object.values(OfferKind) as unknown[]).includes(value);

export class OfferModel extends BaseModel {
  static override readonly schema = OfferSchema;
  static override readonly relations = ['discount'];

  static override overKnown(row: Row, known: Offer): Row {
    const answer = known._unreported.length > 0 ? withOwnRedemption(row, known) : row;
    return { ...answer, when: keepMarks(answer.when, known.when, ['viewed', 'notified']) };
  }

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

/**
 * The server sent the row before it heard of the last redemption here. What it says of the uses is
 * true for what it knows: the phone may have made fewer, the till more.
 */
function withOwnRedemption(row: Row, { when, redemption, state }: Offer): Row {
  const redeemed = when?.redeemed;
  const answered = readTime(getValue(row, 'when.redeemed'));
  if (!redeemed || answered >= redeemed.getTime()) return row;
  const left = getField(row, 'redemption.remain', 'number') ?? null;
  const remain = redemption?.remain ?? left;
  return {
    ...row,
    ...(isObject(row.when) && { when: { ...row.when, redeemed } }),
    ...(isObject(row.redemption) && {
      redemption: { ...row.redemption, remain: left === null || remain === null ? remain : Math.min(left, remain) },
    }),
    ...(row.state === OfferState.ACTIVE && { state }),
  };
}

export class OfferInstance extends BaseInstance<Offer> {
  static override readonly model = OfferModel;

  get isActive(): boolean {
    return isOfferUsable(this.instance, Date.now());
  }
  get isExpired(): boolean {
    return isOver(this.instance.endTime);
  }
  /** Tickets by their doors, which can open before the evening begins. */
  get canRedeem(): boolean {
    return isOfferShown(this.instance, Date.now()) && isRedeemable(this.instance);
  }
  get brandName(): string {
    return this.instance.brand ?? this.instance.name ?? '';
  }
  get computedState(): OfferDisplayState {
    return calculateOfferState(this.instance);
  }
  get isValid(): boolean {
    return this.isActive;
  }
  get isUnread(): boolean {
    return isOfferUnread(this.instance, Date.now());
  }
  get stats(): { valid: number; unread: number } {
    return { valid: this.isValid ? 1 : 0, unread: this.isUnread ? 1 : 0 };
  }
  get isRedeemableNow(): boolean {
    return this.canRedeem;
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
