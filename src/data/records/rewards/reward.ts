/** Stamp cards that brands run for the person. They come from the server and are never uploaded. */

import { getText, isObject } from '@/core/util/objects';
import { BaseModel } from '../base/baseModel';
import { keepMarks } from '../base/localMarks';
import type { Row } from '../base/rows';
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
} from '../base/schema';
import { type Sharer, SharingModel, SharingSchema } from '../person/sharing';
import {
  RewardGlobalizeSchema,
  RewardLevelSchema,
  RewardLogoSchema,
  RewardOptionsSchema,
  RewardTransactionSchema,
  RewardWhenSchema,
} from './rewardParts';

/**
 * `RewardQuery` writes these values into its query texts, so a changed value alters what the
 * queries find among stored rewards. `RewardInstance.state` works out four of them from levels and
 * times, but never yields CANCELLED; that one is found only in the stored field.
 */
export const RewardState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  COMPLETED: 'completed',
  EXPIRED: 'expired',
  CANCELLED: 'cancelled',
} as const;
export type RewardState = (typeof RewardState)[keyof typeof RewardState];

export const RewardLevelState = {
  ACTIVE: 'active',
  COMPLETED: 'completed',
  EXPIRED: 'expired',
  NOT_STARTED: 'notStarted',
  FULLY_REDEEMED: 'fullyRedeemed',
} as const;
export type RewardLevelState = (typeof RewardLevelState)[keyof typeof RewardLevelState];

/**
 * The stored `state` can differ from the one `RewardInstance` derives: with `endTime` gone by and
 * a level still incomplete, the instance says expired whatever is stored here. The queries read
 * the stored field and compare the times themselves.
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

/** Every image gets an address, if only an empty one: the database requires it. */
function withImageAddresses(level: unknown): unknown {
  // A level that doesn't mention images stays that way instead of gaining an empty list.
  if (!isObject(level) || !('images' in level)) return level;
  const images = Array.isArray(level.images) ? level.images : [];
  // Bad entries are filled in, not dropped, because `imageNdx` and the stamps' picture indexes
  // count positions in this list. Addresses 'a', null and 5 become 'a', '' and '', so index 2
  // still means the third picture.
  return {
    ...level,
    images: images.map((image) =>
      isObject(image) ? { ...image, url: typeof image.url === 'string' ? image.url : '' } : { url: '' },
    ),
  };
}

/** The server sends the qualifiers as text, at times with the stamp rules as text once more inside. */
function withNestedRules(qualifiers: unknown): unknown {
  if (typeof qualifiers !== 'string') return qualifiers;
  try {
    const rules: unknown = JSON.parse(qualifiers);
    // Without rules nested as text there is nothing to unwrap, and the text goes back exactly as
    // it came.
    if (!isObject(rules) || typeof rules.issuestamps !== 'string') return qualifiers;
    // The outcome is text again, with one layer less: {"issuestamps":"[1]"} becomes
    // {"issuestamps":[1]}.
    return JSON.stringify({ ...rules, issuestamps: JSON.parse(rules.issuestamps) });
  } catch {
    // Reached when either the outer or the inner text fails to parse; an empty `issuestamps` does
    // so too.
    return qualifiers;
  }
}

export class RewardModel extends BaseModel {
  static override readonly schema = RewardSchema;
  static override readonly relations = ['logoImage', 'levels', 'transactions', 'sharings'];

  /**
   * Carries over marks from the stored reward. `RewardQuery.unseen` reads `when.viewed` and
   * `unannouncedStamps` reads `notifiedAt`, so a lost mark would make the card unread or its
   * stamps unannounced again.
   */
  static override overKnown(row: Row, known: Reward): Row {
    // Transactions are paired by id, not by position, so the two lists may differ in order and
    // length.
    const stored = new Map(known.transactions.map((transaction) => [transaction.id, transaction]));
    const keepNotified = (transaction: unknown): unknown =>
      keepMarks(transaction, stored.get(getText(transaction, 'id') ?? null), ['notifiedAt']);
    // A row without a transaction list doesn't gain one: spreading `false` adds no key.
    return {
      ...row,
      when: keepMarks(row.when, known.when, ['viewed', 'notified']),
      ...(Array.isArray(row.transactions) && { transactions: row.transactions.map(keepNotified) }),
    };
  }

  /**
   * The base step runs first, and the repairs below work on the row it returns. Each is guarded,
   * so a list or key that is absent stays absent.
   */
  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    if (Array.isArray(row.levels)) row.levels = row.levels.map(withImageAddresses);
    if (Array.isArray(row.sharings)) row.sharings = SharingModel.normalizeSharings(row.sharings);
    if ('_qualifiers' in row) row._qualifiers = withNestedRules(row._qualifiers);
    return row;
  }
}
