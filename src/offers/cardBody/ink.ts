import { createContext, useContext } from 'react';

/** What is read on paper of a brand's colour, where a theme's greys would be too faint. */
export const InkContext = createContext<string | undefined>(undefined);

export const useInk = (): string | undefined => useContext(InkContext);
