/**
 * Do-not-disturb holds: who must not be interrupted takes one on its context and releases it when
 * done. Engagements that a hold kept back are queued, and every release makes them eligible again.
 */
import { createSelector, createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { Events } from '@/core/events/catalogue';

interface DndState {
  /** Holds per context; a context without holds has no entry. */
  counts: Record<string, number>;
  /** Ids of engagements that were held back, oldest first. */
  queued: string[];
}
interface WithDnd {
  dnd: DndState;
}

/** Holds every context. */
export const DND_ALL = '*';
/** Held beside a hold of everything by whoever only reads: a tap on a link or a notification leads them on. */
export const DND_READING = 'reading';
/** A sheet is open. */
export const DND_SHEET = 'modal';

const initialState: DndState = { counts: {}, queued: [] };

export const dndSlice = createSlice({
  name: 'dnd',
  initialState,
  reducers: {
    lock: ({ counts }, { payload: context }: PayloadAction<string>) => {
      counts[context] = (counts[context] ?? 0) + 1;
    },
    /** Without a context, everything is released. */
    release: (state, { payload: context }: PayloadAction<string | null | undefined>) => {
      state.queued = [];
      if (!context) {
        state.counts = {};
        return;
      }
      const left = (state.counts[context] ?? 0) - 1;
      if (left > 0) state.counts[context] = left;
      else delete state.counts[context];
    },
    markQueued: ({ queued }, { payload: engagementId }: PayloadAction<string>) => {
      if (!queued.includes(engagementId)) queued.push(engagementId);
    },
    clearQueued: (state) => {
      state.queued = [];
    },
    resetState: () => initialState,
  },
});

export const { lock, release, markQueued, clearQueued, resetState } = dndSlice.actions;
export default dndSlice.reducer;

const selectCounts = ({ dnd }: WithDnd): DndState['counts'] => dnd.counts;
export const selectQueuedEngagements = ({ dnd }: WithDnd): string[] => dnd.queued;

const isHeld = (counts: DndState['counts'], context: string): boolean => (counts[context] ?? 0) > 0;

export const selectLocks = createSelector([selectCounts], (counts) =>
  Object.keys(counts).filter((context) => isHeld(counts, context)),
);
export const selectIsGloballyLocked = createSelector([selectCounts], (counts) => isHeld(counts, DND_ALL));

/**
 * Whether the person is at something that they would lose: a form, a payment, a scan. `passing` are the contexts
 * that end by themselves.
 */
export const isOccupied = ({ dnd: { counts } }: WithDnd, passing: readonly string[]): boolean =>
  (counts[DND_ALL] ?? 0) > (counts[DND_READING] ?? 0) ||
  Object.keys(counts).some(
    (context) => ![DND_ALL, DND_READING, ...passing].includes(context) && isHeld(counts, context),
  );

export const selectIsLocked = (context: string) =>
  createSelector([selectCounts], (counts) => isHeld(counts, context) || isHeld(counts, DND_ALL));
export const selectIsQueued = (engagementId: string) =>
  createSelector([selectQueuedEngagements], (queued) => queued.includes(engagementId));

export const selectDNDState = createSelector(
  [selectLocks, selectQueuedEngagements, selectIsGloballyLocked],
  (locks, queued, isGloballyLocked) => ({
    lockedContexts: locks.length,
    queuedEngagements: queued.length,
    isGloballyLocked,
    locks,
    queued: [...queued],
  }),
);

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** `timeout`: what held it had to be ended. */
    [Events.DND_RELEASED]: { dndContext: string; timeout?: boolean };
  }
}
