/**
 * A brand's own look of its balances. It comes from outside as free text, made for a big card: what a
 * view could not draw is left out, and measures follow the card's size.
 */
import type { TextStyle, ViewStyle } from 'react-native';
import { isObject } from '@/core/util/objects';

type Look = Readonly<Record<string, unknown>>;

const CONTAINER_MEASURES: ReadonlySet<string> = new Set([
  'bottom',
  'right',
  'borderRadius',
  'paddingHorizontal',
  'paddingVertical',
]);
const TEXT_MEASURES: ReadonlySet<string> = new Set(['fontSize', 'textShadowRadius']);

const isDrawable = (value: unknown): boolean => typeof value === 'string' || Number.isFinite(value);

/** Names that no view knows do no harm; values of another kind than text and number could. */
const isStyle = (look: object): look is ViewStyle & TextStyle => Object.values(look).every(isDrawable);

function scaleLook(look: Look | undefined, measures: ReadonlySet<string>, scale: number): ViewStyle & TextStyle {
  const entries = Object.entries(look ?? {})
    .filter(([name, value]) => (measures.has(name) ? Number.isFinite(value) : isDrawable(value)))
    .map(([name, value]) => [name, measures.has(name) ? Number(value) * scale : value]);
  const scaled: object = Object.fromEntries(entries);
  return isStyle(scaled) ? scaled : {};
}

export const scaleContainerStyle = (look: Look | undefined, scale: number): ViewStyle =>
  scaleLook(look, CONTAINER_MEASURES, scale);

export function scaleTextStyle(look: Look | undefined, scale: number): TextStyle {
  const style = scaleLook(look, TEXT_MEASURES, scale);
  const offset = look?.textShadowOffset;
  if (!isObject(offset)) return style;
  const scaled = (length: unknown) => (typeof length === 'number' && Number.isFinite(length) ? length * scale : 0);
  return { ...style, textShadowOffset: { width: scaled(offset.width), height: scaled(offset.height) } };
}
