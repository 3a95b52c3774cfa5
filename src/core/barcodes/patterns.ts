/** Patterns that card masters bring along: regular expressions as text. */
import type { Logger } from '@/core/log/logger';

const WITH_FLAGS = /^\/(.+)\/([a-z]*)$/s;

/**
 * Takes the bare expression and "/…/flags". Always a new object: one with the global flag keeps the
 * place of its last match. Throws for what doesn't compile.
 */
export function getRegex(pattern: string): RegExp {
  const [, source = pattern, flags] = WITH_FLAGS.exec(pattern) ?? [];
  return new RegExp(source, flags);
}

/** Null, with a warning, for a pattern that doesn't compile: the others of its list still count. */
export function compilePattern(pattern: string, log: Logger, warning: string): RegExp | null {
  try {
    return getRegex(pattern);
  } catch (cause) {
    log.warn(warning, { pattern }, cause);
    return null;
  }
}
