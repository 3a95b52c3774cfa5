/**
 * For each call under way, the records that a synchronisation has sent or brought meanwhile. What
 * the call itself brings of them may be older, and must not replace it: the cursor has passed the
 * newer rows, and nothing would bring them again.
 */

/** By id, when the server says that the record was changed last. */
export type SyncedMeanwhile = Map<unknown, unknown>;

export const overtakenCalls = new Set<SyncedMeanwhile>();
