/** Where things stand on the way from a brand's invitation to its form. */
import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CARD_ASPECT_RATIO, getCardDetailTop, type Size } from '@/cards/cardGeometry';
import { useWindowSize } from '@/platform/windowSize';
import { getModalCardSize, getModalWidth, MODAL_BORDER_RADIUS_KEY, MODAL_MARGIN_KEY } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** Of the card above the form, against its size in the invitation. */
export const FORM_CARD_SCALE = 0.85;
/** Cards of such widths have a whole height, too. */
const WHOLE = 8;
/** Less than this below the card is no room for a form. */
const LEAST_FORM_HEIGHT = 280;

export interface JoinLayout {
  readonly window: Size;
  readonly modalWidth: number;
  readonly modalBorderRadius: number;
  /** The card as the invitation shows it. */
  readonly card: Size;
  /** The head of the form, with the brand's name. */
  readonly header: { readonly top: number; readonly height: number };
  /** The top of the card's unscaled box above the form: it gets smaller about its middle. */
  readonly formCardBoxTop: number;
  /** On a window that is too low for both, the form goes without the card. */
  readonly hasFormCard: boolean;
  /** What the form leaves free above itself. */
  readonly contentTopOffset: number;
}

/** `belowCard` is for what belongs to the card above the form, such as the dots of its faces. */
export function useJoinLayout(belowCard = 0): JoinLayout {
  const { width, height } = useWindowSize();
  const { top } = useSafeAreaInsets();
  const theme = useTheme();
  return useMemo(() => {
    const { spacing, size, borderRadius } = theme;
    const modalWidth = getModalWidth(width, spacing[MODAL_MARGIN_KEY]);
    const cardWidth = Math.floor(getModalCardSize(modalWidth, spacing.xl) / WHOLE) * WHOLE;
    const card = { width: cardWidth, height: cardWidth / CARD_ASPECT_RATIO };
    const formCardTop = getCardDetailTop(top, theme);
    const formCardEnd = formCardTop + Math.ceil(card.height * FORM_CARD_SCALE) + Math.max(belowCard, spacing.lg);
    const hasFormCard = height - formCardEnd >= LEAST_FORM_HEIGHT;
    return {
      window: { width, height },
      modalWidth,
      modalBorderRadius: borderRadius[MODAL_BORDER_RADIUS_KEY],
      card,
      header: { top: formCardTop - size.headerBar, height: size.headerBar },
      formCardBoxTop: formCardTop - (card.height * (1 - FORM_CARD_SCALE)) / 2,
      hasFormCard,
      contentTopOffset: hasFormCard ? formCardEnd : formCardTop,
    };
  }, [width, height, top, theme, belowCard]);
}
