/**
 * Has an iPhone's screen reader say what comes up in a live region, and what it changes to: it hears none itself.
 * `onlyChanges` is for regions that are there from the start.
 */
export type UseSpoken = (words: string | null | undefined | false, onlyChanges?: boolean) => void;

/** Has every screen reader say what no live region can: the view that it is about goes at the same moment. */
export type Speak = (words: string) => void;
