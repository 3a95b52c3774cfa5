import { createContext, useContext } from 'react';

const RowContext = createContext(false);
export const RowProvider = RowContext.Provider;

/** Side by side, fields share the width; one below the other, each is as high as it needs. */
export const useIsInRow = (): boolean => useContext(RowContext);
