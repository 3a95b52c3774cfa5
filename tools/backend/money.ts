/** Whole cents: all shops here take dollars. */
export const cents = (amount: unknown): number => Math.round(Number(amount ?? 0) * 100 + 1e-6);
