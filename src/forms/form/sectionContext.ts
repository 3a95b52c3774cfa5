/** The section around a field, which lists what is wrong with its fields. */
import { createContext, useContext } from 'react';

export interface SectionValue {
  readonly registerField: (name: string) => void;
  readonly unregisterField: (name: string) => void;
  /** In the order in which they came, also those that a rule hides. */
  readonly getRegisteredFields: () => readonly string[];
}

const SectionContext = createContext<SectionValue | null>(null);
export const SectionProvider = SectionContext.Provider;

/** Null outside any section. */
export const useSectionContext = (): SectionValue | null => useContext(SectionContext);
