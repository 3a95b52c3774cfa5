import { useMemo } from 'react';
import { useWindowSize } from '@/platform/windowSize';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { BIG_CARD_MARGIN_KEY, CARD_ASPECT_RATIO, getCardMargin, type Size, SMALL_CARD_SIZE_KEY } from '../cardGeometry';

export const CardSize = { LANDSCAPE: 'landscape', BIG: 'big', SMALL: 'small' } as const;
export type CardSize = (typeof CardSize)[keyof typeof CardSize];

const ofWidth = (width: number): Size => ({
  width: Math.floor(width),
  height: Math.floor(width / CARD_ASPECT_RATIO),
});

/** The largest card in the window as it is when the phone lies on its side. */
function landscapeSize(window: Size, margin: number): Size {
  const long = Math.max(window.width, window.height) - 2 * margin;
  const short = Math.min(window.width, window.height) - 2 * margin;
  return ofWidth(Math.min(long, short * CARD_ASPECT_RATIO));
}

/** The slot that a card is drawn in, in whole points; a number is its width. */
export function useCardSize(size: CardSize | number = CardSize.BIG): Size {
  const { width, height } = useWindowSize();
  const theme = useTheme();
  const { spacing } = theme;
  const smallWidth = theme.size[SMALL_CARD_SIZE_KEY];
  return useMemo(() => {
    if (typeof size === 'number') return ofWidth(size);
    if (size === CardSize.SMALL) return ofWidth(smallWidth);
    if (size === CardSize.LANDSCAPE) return landscapeSize({ width, height }, spacing[BIG_CARD_MARGIN_KEY]);
    return ofWidth(width - 2 * getCardMargin({ width, height }, { spacing }));
  }, [size, width, height, spacing, smallWidth]);
}
