/** The objects that a reward holds inside itself: its levels, stamps and stamp movements. */
import {
  boolean,
  date,
  double,
  embeddedSchema,
  integer,
  list,
  one,
  oneOf,
  optional,
  type RecordOf,
  text,
} from '../base/schema';
import { globalizeSchema, ImageSchema } from '../shared';

export const RewardTransactionType = { ISSUE: 'issue', DEDUCT: 'deduct', CARRYOVER: 'carryover' } as const;
export type RewardTransactionType = (typeof RewardTransactionType)[keyof typeof RewardTransactionType];

/** When each event of the reward's life happened. */
export const RewardWhenSchema = embeddedSchema('RewardWhen', {
  sent: optional(date),
  issued: optional(date),
  received: optional(date),
  notified: optional(date),
  viewed: optional(date),
  extended: optional(date),
  withdrawn: optional(date),
  completed: optional(date),
  cancelled: optional(date),
  recovered: optional(date),
});
export interface RewardWhen extends RecordOf<typeof RewardWhenSchema> {}

export const RewardOptionsSchema = embeddedSchema('RewardOptions', { sharable: optional(boolean, false) });
export interface RewardOptions extends RecordOf<typeof RewardOptionsSchema> {}

export const RewardLogoSchema = embeddedSchema('RewardLogo', { url: optional(text) });
export interface RewardLogo extends RecordOf<typeof RewardLogoSchema> {}

/** One stamp slot. The picture indexes point into the level's `images`. */
export const StampSchema = embeddedSchema('Stamp', {
  name: optional(text),
  stamped: optional(boolean),
  issuedAt: optional(date),
  bgImageNdx: optional(integer),
  stampImageNdx: optional(integer),
  /** Picture for a slot without an index. */
  stampImageUrl: optional(text),
});
export interface Stamp extends RecordOf<typeof StampSchema> {}

export const RewardLevelDiscountSchema = embeddedSchema('RewardLevelDiscount', {
  name: optional(text),
  kind: optional(text),
  value: optional(double),
  startTime: optional(date),
  endTime: optional(date),
});
export interface RewardLevelDiscount extends RecordOf<typeof RewardLevelDiscountSchema> {}

export const RewardLevelSchema = embeddedSchema('RewardLevel', {
  name: optional(text),
  level: optional(integer),
  description: optional(text, ''),
  terms: optional(text, ''),
  startTime: optional(date),
  endTime: optional(date),
  /** Index into `images` of the level's picture; 0 when absent. */
  imageNdx: optional(integer),
  stamps: list(StampSchema),
  images: list(ImageSchema),
  issuedAt: optional(date),
  completedAt: optional(date),
  fullyRedeemedAt: optional(date),
  /** The offers that the level unlocks. */
  offerIds: list(text),
  discount: optional(one(RewardLevelDiscountSchema)),
});
export interface RewardLevel extends RecordOf<typeof RewardLevelSchema> {}

/** Stamps issued, deducted or carried over. */
export const RewardTransactionSchema = embeddedSchema('RewardTransaction', {
  id: optional(text),
  type: optional(oneOf(RewardTransactionType)),
  quantity: optional(integer),
  level: optional(integer),
  notifiedAt: optional(date),
  createdAt: optional(date),
});
export interface RewardTransaction extends RecordOf<typeof RewardTransactionSchema> {}

export const RewardGlobalizeSchema = globalizeSchema('RewardGlobalize');
