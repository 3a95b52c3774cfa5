/** For code that reads or hands on what was caught, which can be anything. */

export const messageOf = (cause: unknown): string => (cause instanceof Error ? cause.message : String(cause));

export const asError = (cause: unknown): Error => (cause instanceof Error ? cause : new Error(String(cause)));
