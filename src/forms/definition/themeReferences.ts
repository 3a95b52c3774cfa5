/** Styles of a form definition may name values of the theme: "$theme.colors.text.secondary". */
import { getValue, isObject } from '@/core/util/objects';
import type { Theme } from '@/shared/ui/theme/theme';

const PREFIX = '$theme.';

export const isThemeReference = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith(PREFIX);

/** A copy with the theme's values in place; a path that leads nowhere leaves the value out. */
export function resolveThemeStyles<Styles>(styles: Styles, theme: Theme): Styles;
export function resolveThemeStyles(styles: unknown, theme: Theme): unknown {
  if (Array.isArray(styles)) return styles.map((part) => resolveThemeStyles(part, theme));
  if (!isObject(styles)) return styles;
  const resolve = (value: unknown): unknown =>
    isThemeReference(value) ? getValue(theme, value.slice(PREFIX.length)) : resolveThemeStyles(value, theme);
  return Object.fromEntries(Object.entries(styles).map(([name, value]) => [name, resolve(value)]));
}
