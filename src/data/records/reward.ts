/** Stamp cards that brands run for the person. They come from the server and are never uploaded. */
import {
  boolean,
  date,
  indexed,
  initially,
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
  RewardGlobalizeSchema,
  RewardLevelSchema,
  RewardLogoSchema,
  RewardOptionsSchema,
  RewardTransactionSchema,
  RewardWhenSchema,
} from './rewardParts';
import { type Sharer, SharingSchema } from './sharing';

/**
 * The values, not the keys, are what the `state` field of `RewardSchema` accepts. A key can be
 * renamed freely along with its uses, but a changed value no longer matches records that hold the
 * old text.
 */
export const RewardState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  COMPLETED: 'completed',
  EXPIRED: 'expired',
  CANCELLED: 'cancelled',
} as const;
/**
 * A union of the values, so both `RewardState.ACTIVE` and the plain text 'active' fit it, while
 * 'ACTIVE' does not.
 */
export type RewardState = (typeof RewardState)[keyof typeof RewardState];

/**
 * Differs from the states of a whole reward: a level can be 'notStarted' or 'fullyRedeemed', but
 * has no 'pending' or 'cancelled'.
 */
export const RewardLevelState = {
  ACTIVE: 'active',
  COMPLETED: 'completed',
  EXPIRED: 'expired',
  NOT_STARTED: 'notStarted',
  FULLY_REDEEMED: 'fullyRedeemed',
} as const;
export type RewardLevelState = (typeof RewardLevelState)[keyof typeof RewardLevelState];

/**
 * `masterId` and `personId` are required, while `cardId` and `merchantId` may be absent. `state`
 * falls back to pending. Entries of `shareModes` are themselves optional, so a reader of that list
 * must expect gaps in it.
 */
export const RewardSchema = recordSchema(
  'Reward',
  {
    id: newId,
    masterId: indexed(text),
    name: optional(text, ''),
    description: optional(text, ''),
    brand: optional(text, ''),
    startTime: optional(date),
    endTime: optional(date),
    logoImage: one(RewardLogoSchema),
    levels: list(RewardLevelSchema),
    transactions: list(RewardTransactionSchema),
    options: one(RewardOptionsSchema),
    /** Channels in which stamps are earned. */
    channels: list(text),
    state: optional(oneOf(RewardState), RewardState.PENDING),
    globalize: one(RewardGlobalizeSchema),
    activeTime: optional(date),
    purgeTime: optional(date),
    when: one(RewardWhenSchema),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    personId: indexed(text),
    cardId: indexed(optional(text)),
    merchantId: indexed(optional(text)),
    shareModes: list(optional(text)),
    sharings: list(SharingSchema),
    minAppVersion: optional(text, ''),
    _model: initially('reward', text),
  },
  {
    /** `issuestamps` holds the rules by which stamps are earned. */
    qualifiers: json(),
    sharer: json<Sharer>(),
    style: json(),
  },
);
export interface Reward extends RecordOf<typeof RewardSchema> {}
