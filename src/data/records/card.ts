/** The cards in the person's wallet. */
import {
  boolean,
  date,
  embeddedSchema,
  indexed,
  initially,
  integer,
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
import { StoredValueSchema } from './brand';
import type { StepType, WelcomeOffer } from './cardMaster';
import { CardImageSchema } from './cardMasterParts';
import { TagSchema } from './shared';
import { CustomImageSchema, type Sharer, SharingSchema } from './sharing';
import { CardWidgetSchema } from './widget';

export const CardState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  EXPIRED: 'expired',
  CANCELLED: 'cancelled',
  TRANSFERRING: 'transferring',
  TRANSFERRED: 'transferred',
  TERMINATED: 'terminated',
  REVOKED: 'revoked',
  EXPENDED: 'expended',
} as const;
export type CardState = (typeof CardState)[keyof typeof CardState];

/** When each event of the card's life happened. */
export const CardWhenSchema = embeddedSchema('CardWhen', {
  issued: optional(date),
  notified: optional(date),
  declined: optional(date),
  accepted: optional(date),
  paid: optional(date),
  registered: optional(date),
  activated: optional(date),
  transferred: optional(date),
  revoked: optional(date),
  cancelled: optional(date),
  terminated: optional(date),
  updated: optional(date),
  received: optional(date),
});
export interface CardWhen extends RecordOf<typeof CardWhenSchema> {}

/** The card's way through registration; `at` is the index of the current step. */
export type CardFlow = { steps?: StepType[]; at?: number };
export type CardPricing = { productId?: string; price?: number; currency?: string };
export type CardOptions = JsonObject & { hideBalance?: boolean; hideZeroBalance?: boolean };

export const CardSchema = recordSchema(
  'Card',
  {
    id: newId,
    /** As printed or typed. */
    number: optional(text),
    barcode: optional(text),
    barcodeType: optional(text),
    displayName: optional(text),
    startTime: optional(date),
    endTime: optional(date),
    /** Which of the card master's images the card face shows. */
    imageIndex: optional(integer),
    storedValue: optional(one(StoredValueSchema)),
    preIssued: initially(false, boolean),
    /** The card face shows the person's own picture, `image`. */
    useCustomImage: optional(boolean, false),
    widgets: list(CardWidgetSchema),
    state: indexed(initially(CardState.ACTIVE, oneOf(CardState))),
    shareModes: list(text),
    tags: optional(one(TagSchema)),
    when: optional(one(CardWhenSchema)),
    /** Shown when neither the person nor the card master gives a picture. */
    cardImage: optional(one(CardImageSchema)),
    activeTime: optional(date),
    purgeTime: optional(date),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    hiddenAt: optional(date),
    lastSyncedAt: optional(date),
    personId: indexed(text),
    masterId: indexed(text),
    principalCardId: optional(text, ''),
    image: optional(one(CustomImageSchema)),
    sharings: list(SharingSchema),
    minAppVersion: optional(text, ''),
    _lastUsed: indexed(optional(date)),
    _initials: optional(text),
    _delta: list(text),
    _upload: optional(boolean, false),
    _model: initially('card', text),
  },
  {
    forms: json<JsonObject[]>(),
    /** What was entered in the card's forms, by field name. */
    formData: json(),
    custom: json(),
    flow: json<CardFlow>(),
    pricing: json<CardPricing>(),
    options: json<CardOptions>(),
    sharer: json<Sharer>(),
    welcomeOffer: json<WelcomeOffer>(),
  },
);
export interface Card extends RecordOf<typeof CardSchema> {}
