import type { PlainObject } from '@/core/util/objects';
import { textsIn } from '@/core/util/objects';

/** The kinds of offers or messages that a widget shows: the named ones, else all, less those that it leaves out. */
export function shownKinds({ kinds, excludeKinds }: PlainObject, all: readonly string[]): string[] {
  const named = textsIn(kinds);
  const excluded = textsIn(excludeKinds);
  return (named.length > 0 ? named : all).filter((kind) => !excluded.includes(kind));
}
