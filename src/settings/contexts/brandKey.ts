/** The key under which affinities know a card master's brand. */
export const resolveBrandKey = (brand: { key?: string | null } | null | undefined): string | undefined =>
  brand?.key?.trim() || undefined;
