/** The sizes of avatars, for layouts that keep room for one. */
import type { Theme } from '@/shared/ui/theme/theme';
import type { SizeKey } from '@/shared/ui/theme/tokens';

export const AVATAR_SIZE = {
  xxs: 'm24',
  xs: 'm32',
  sm: 'm44',
  md: 'm56',
  lg: 'm80',
  xl: 'm100',
  xxl: 'm120',
} as const satisfies Record<string, SizeKey>;

export type AvatarSize = keyof typeof AVATAR_SIZE;
export type AvatarShape = 'circle' | 'rounded' | 'square';

export const getAvatarSize = (sizes: Theme['size'], size: AvatarSize | number): number =>
  typeof size === 'number' ? size : sizes[AVATAR_SIZE[size]];

export function getShapeBorderRadius(radii: Theme['borderRadius'], shape: AvatarShape, size: number): number {
  if (shape === 'square') return 0;
  return shape === 'rounded' ? radii.md : size / 2;
}

export const getIconSize = (size: number): number => Math.round(size * 0.4);
export const getTextSize = (size: number): number => Math.round(size * 0.35);
