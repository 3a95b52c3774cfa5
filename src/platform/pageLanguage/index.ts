/** A phone's texts are read and broken in the language of the system. */
export const setPageLanguage = (_language: string): void => undefined;
