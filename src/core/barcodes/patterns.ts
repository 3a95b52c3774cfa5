/** Patterns that card masters bring along: regular expressions as text. */
import type { Logger } from '@/core/log/logger';
import { readPattern } from '@/core/util/patterns';

const WITH_FLAGS = /^\/(.+)\/([a-z]*)$/s;

/** Takes the bare expression and "/…/flags". */
function getRegex(pattern: string): RegExp {
  const [, source = pattern, flags] = WITH_FLAGS.exec(pattern) ?? [];
  return readPattern(source, flags);
}

/** Null, with a warning, for a pattern that can't be used: the others of its list still count. */
export function compilePattern(pattern: string, log: Logger, warning: string): RegExp | null {
  try {
    return getRegex(pattern);
  } catch (cause) {
    log.warn(warning, { pattern }, cause);
    return null;
  }
}
