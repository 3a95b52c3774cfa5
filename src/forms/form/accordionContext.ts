import { createContext, useContext } from 'react';

/** Fields that take turns: one of them is open. */
interface AccordionGroupValue {
  readonly openName: string | null;
  /** Says whether a field is filled and valid; gives the way to leave the group. */
  readonly report: (name: string, isComplete: boolean) => void;
  readonly leave: (name: string) => void;
  readonly toggle: (name: string) => void;
  /** Closes a field and opens the next one that is still to be filled. */
  readonly goOn: (name: string) => void;
}

const AccordionContext = createContext<AccordionGroupValue | null>(null);
export const AccordionProvider = AccordionContext.Provider;

export const useAccordionGroup = (): AccordionGroupValue | null => useContext(AccordionContext);
