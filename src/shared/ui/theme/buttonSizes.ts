import type { FontSizeKey, SizeKey, SpacingKey } from './tokens';

interface ButtonSizePreset {
  readonly title: FontSizeKey | number;
  readonly subtitle: FontSizeKey | number;
  readonly icon: FontSizeKey | number;
  readonly paddingVertical: SpacingKey | number;
  readonly paddingHorizontal: SpacingKey | number;
  readonly minHeight: SizeKey | number;
}

export type ButtonSize = 'xxs' | 'xs' | 'sm' | 'md' | 'lg' | 'xl' | 'xxl';

function preset(
  title: FontSizeKey,
  subtitle: FontSizeKey,
  icon: FontSizeKey,
  paddingHorizontal: SpacingKey,
  minHeight: SizeKey,
): ButtonSizePreset {
  return { title, subtitle, icon, paddingVertical: 0, paddingHorizontal, minHeight };
}

/** Here and not beside the button, because the sheet's measures need it and the button needs theirs. */
export const BUTTON_SIZE_PRESETS: Readonly<Record<ButtonSize, ButtonSizePreset>> = {
  xxs: preset('caption1', 'tip2', 'caption2', 'sm', 'm24'),
  xs: preset('caption2', 'tip2', 'body1', 'md', 'm32'),
  sm: preset('body2', 'caption2', 'title1', 'lg', 'm40'),
  md: preset('title1', 'body1', 'title2', 'xl', 'm48'),
  lg: preset('heading1', 'body2', 'heading2', 'xxl', 'm56'),
  xl: preset('heading2', 'title1', 'heading3', 'xxl', 'm64'),
  xxl: preset('heading4', 'title1', 'display1', 'xxl', 'm72'),
};

/** A measure given as a key of a token table, or as points. */
export function measure<Key extends string>(table: Readonly<Record<Key, number>>, entry: Key | number): number {
  return typeof entry === 'number' ? entry : table[entry];
}
