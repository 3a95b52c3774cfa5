/** For areas that are not built yet. */
export type Anything = readonly unknown[];
