/** A text that nobody can guess, from the phone's own source of chance: the script's is none. */
export const randomKey = (): string => globalThis.expo.uuidv4();
