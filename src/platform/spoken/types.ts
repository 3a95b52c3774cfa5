/**
 * Has an iPhone's screen reader say what comes up in a live region: it hears none itself. `useSpokenChange` is for
 * regions that are there from the start, and says only what changes.
 */
export type UseSpoken = (words?: string | null | false) => void;

/** Has every screen reader say what no live region can: the view that it is about goes at the same moment. */
export type Speak = (words: string) => void;
