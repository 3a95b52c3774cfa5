/** Shares of cards, offers, tickets, rewards and messages with other people; and the person's own card pictures. */
import { isObject } from '@/core/util/objects';
import { BaseModel } from '../base/baseModel';
import {
  boolean,
  date,
  embeddedSchema,
  indexed,
  initially,
  integer,
  json,
  newId,
  one,
  oneOf,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';

export const ShareMode = {
  INVITE: 'invite',
  TRANSFER: 'transfer',
  CLONE: 'clone',
  SUBOBJECT: 'subobject',
} as const;
export type ShareMode = (typeof ShareMode)[keyof typeof ShareMode];

/** What can be shared. */
export const EntityType = {
  CARD: 'card',
  OFFER: 'offer',
  TICKET: 'ticket',
  REWARD: 'reward',
  MESSAGE: 'message',
} as const;
export type EntityType = (typeof EntityType)[keyof typeof EntityType];

export const SharingStatus = {
  PENDING: 'pending',
  SENT: 'sent',
  RECEIVED: 'received',
  ACCEPTED: 'accepted',
  DECLINED: 'declined',
  CANCELLED: 'cancelled',
  EXPIRED: 'expired',
  REGISTERED: 'registered',
  ACTIVATED: 'activated',
} as const;
export type SharingStatus = (typeof SharingStatus)[keyof typeof SharingStatus];

export const SharingRecipientSchema = embeddedSchema('SharingRecipient', {
  mobile: text,
  personId: optional(text),
  name: optional(text),
  imageUrl: optional(text),
});
export interface SharingRecipient extends RecordOf<typeof SharingRecipientSchema> {}

export const SharingWhenSchema = embeddedSchema('SharingWhen', {
  received: optional(date),
  accepted: optional(date),
  declined: optional(date),
  cancelled: optional(date),
  registered: optional(date),
  activated: optional(date),
});
export interface SharingWhen extends RecordOf<typeof SharingWhenSchema> {}

/** One share with one person. */
export const SharingSchema = recordSchema('Sharing', {
  id: newId,
  sourceType: indexed(oneOf(EntityType)),
  sourceId: indexed(text),
  mode: indexed(oneOf(ShareMode)),
  /** What the chain of shares began with; a first share names its own source. */
  originId: optional(text),
  sharedId: optional(text),
  /** Depth in the chain of shares; a first share has 0. */
  generation: optional(integer),
  recipient: one(SharingRecipientSchema),
  when: one(SharingWhenSchema),
  createdAt: date,
  modifiedAt: optional(date),
  deletedAt: indexed(optional(date)),
  _model: initially('sharing', text),
});
export interface Sharing extends RecordOf<typeof SharingSchema> {}

/** Named conditions on shares. */
export const SharingQuery = {
  /** Of the card, offer or reward with the given id, and of what others have passed on of it. */
  ofEntity: '(sourceId == $0 || originId == $0)',
  /** Somebody has it, or can still take it. */
  standing: 'when.cancelled == null && when.declined == null',
} as const;

/** Who shared a card or an offer. Cards and offers keep theirs as the JSON field `sharer`. */
export const CardSharerSchema = recordSchema('CardSharer', {
  id: newId,
  personId: optional(text),
  name: optional(text),
  imageUrl: optional(text),
  mode: optional(text),
  originId: optional(text),
  sharingId: optional(text),
  generation: optional(integer),
});
export interface CardSharer extends RecordOf<typeof CardSharerSchema> {}
export type Sharer = Partial<CardSharer>;

/** The person's own picture for a card. */
export const CustomImageSchema = recordSchema(
  'CustomImage',
  {
    id: newId,
    /** The uncropped picture; editing again starts from it, else from `original`. */
    raw: optional(text),
    original: optional(text),
    /** The finished picture that the card face shows. */
    front: optional(text),
    thumbnail: optional(text),
    irregularShape: optional(boolean, false),
    width: optional(integer),
    height: optional(integer),
    pHash: optional(text),
    transparency: optional(boolean, false),
    createdAt: optional(date),
    modifiedAt: optional(date),
    deletedAt: optional(date),
  },
  /** Crop data of the image editor. */
  { transform: json('{}') },
);
export interface CustomImage extends RecordOf<typeof CustomImageSchema> {}

type Entry = Record<string, unknown>;
/** A row's data or a stored record. */
const isEntry = (value: unknown): value is Entry => typeof value === 'object' && value !== null;

export class SharingModel extends BaseModel {
  static override readonly schema = SharingSchema;

  /** Keeps the shares that name a recipient, with what the database requires of them. */
  static normalizeSharings(list: readonly unknown[]): Entry[] {
    return list.filter(isEntry).flatMap((sharing) => {
      const { recipient, when } = sharing;
      if (!isEntry(recipient)) return [];
      // A stored record has all of it, and stays the record that it is.
      if (!isObject(sharing)) return sharing;
      const reached = { ...recipient, mobile: recipient.mobile ?? '' };
      return { ...sharing, recipient: reached, when: isEntry(when) ? when : {} };
    });
  }
}

export class CustomImageModel extends BaseModel {
  static override readonly schema = CustomImageSchema;
}
