import { createContext, useContext } from 'react';

/** Of a brand's colour, where a theme's greys would be too faint. */
export interface Paper {
  readonly fill: string;
  /** Of what is read on it. */
  readonly ink: string;
}

export const PaperContext = createContext<Paper | undefined>(undefined);

export const usePaper = (): Paper | undefined => useContext(PaperContext);
