import { getText, isObject } from '@/core/util/objects';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';

/** Items come from form definitions, too: an icon is what names a glyph. */
export function iconOf(value: unknown): IconDescription | undefined {
  const name = getText(value, 'name');
  return name && isObject(value) ? { ...value, name } : undefined;
}
