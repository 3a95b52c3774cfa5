/** The measures of a carousel that shows one page the size of a card, and the edges of its neighbours. */
import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowSize } from '@/platform/windowSize';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function useCarouselLayout(parallaxAdjacentScale = 0.9) {
  const { width, height } = useWindowSize();
  const { top, bottom } = useSafeAreaInsets();
  const { spacing, size } = useTheme();
  return useMemo(() => {
    const pageMargin = spacing.xxl;
    const cardSpacing = spacing.md;
    const cardWidth = width - 2 * pageMargin;
    const reserved = (top || spacing.md) + size.headerBar + (bottom || spacing.md);
    return {
      cardWidth,
      cardHeight: height - reserved - 2 * pageMargin,
      cardSpacing,
      pageMargin,
      // Draws the neighbours in until their edges show, for all that they are drawn smaller.
      parallaxOffset: width - cardWidth - (cardSpacing - (cardWidth * (1 - parallaxAdjacentScale)) / 2),
      parallaxAdjacentScale,
    };
  }, [width, height, top, bottom, spacing, size, parallaxAdjacentScale]);
}
