import { PixelRatio } from 'react-native';
import { MAX_FONT_SCALE, MIN_FONT_SCALE } from '@/core/device/deviceFacts';

/** The person's own type size, within the bounds that the layouts stand. */
export function getFontScale(least = MIN_FONT_SCALE, most = MAX_FONT_SCALE): number {
  return Math.min(most, Math.max(least, PixelRatio.getFontScale() || 1));
}
