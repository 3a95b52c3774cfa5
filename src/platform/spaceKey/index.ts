/** A phone's own focus presses whatever it is on. */
export const chooseBySpace = (): void => undefined;
