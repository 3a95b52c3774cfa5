/** A phone plays them once. */
export const playEntrancesOnce = (): void => undefined;
