/**
 * For each call under way, the records that synchronisations have sent and brought meanwhile. What
 * the call itself brings of them may be older, and must not replace it: the cursor has passed the
 * newer rows, and nothing would bring them again.
 */
import type { Row } from '@/data/records/base/rows';

/** As they came: few calls ever look, and thousands of rows pass after a sign-in. */
export type SyncedMeanwhile = Array<readonly Row[]>;

export const overtakenCalls = new Set<SyncedMeanwhile>();

/** By id, when each of the records was changed last. */
export const timesOf = (synced: SyncedMeanwhile): ReadonlyMap<unknown, unknown> =>
  new Map(synced.flat().map(({ id, modifiedAt }) => [id, modifiedAt]));
