/** Has an iPhone's screen reader say what comes up in a live region: it hears none itself. */
export type UseSpoken = (words?: string | null | false) => void;
