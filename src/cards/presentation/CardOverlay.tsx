/**
 * What is written over a card's picture: how much is new, whose card it is, its balance and its name.
 *
 * Everything is measured for a big card and scaled with the slot, so that a small card is the same
 * card further away.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useMemo } from 'react';
import { StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { getBalanceText } from '@/cards/face/balance';
import type { BalanceStyle, CardFaceFront, FaceBadge } from '@/cards/face/types';
import { useTranslation } from '@/core/i18n/useTranslation';
import { BADGE_SIZE_MAP, OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity, COLOR_OVERLAY_HINT, getContrastColor } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { scaleContainerStyle, scaleTextStyle } from './balanceStyle';
import { useCardSize } from './useCardSize';

export interface CardOverlayProps {
  readonly front: CardFaceFront;
  readonly containerWidth: number;
  readonly hasImageError: boolean;
  readonly showBadge?: boolean;
  readonly showInitials?: boolean;
  /** Initials are laid over the face by whoever draws it; a name and a balance leave them their room. */
  readonly isUnderInitials?: boolean;
}

/** "!" before what is new, and that before what can be used. */
function readBadge({ attention, unread, valid }: Partial<FaceBadge> = {}) {
  if (attention === true) return { content: '!', isUrgent: true };
  if (unread) return { content: `${unread}`, isUrgent: true };
  return valid ? { content: `${valid}`, isUrgent: false } : undefined;
}

/** Under a name: light enough for the picture, dark enough for white letters on any of them. */
const SHADE = ['rgba(0, 0, 0, 0.45)', 'rgba(0, 0, 0, 0)'] as const;

/** Nobody knows what a person's or a brand's picture looks like below a light text; the app's own is dark enough. */
const veil = (gap: number): ViewStyle => ({
  backgroundColor: COLOR_OVERLAY_HINT,
  borderRadius: gap,
  paddingHorizontal: gap,
});

/** A figure's width against its height. */
const FIGURE_WIDTH = 0.6;

interface BalanceProps {
  readonly text: string;
  readonly look: BalanceStyle | undefined;
  readonly scale: number;
  readonly room: number;
  readonly isOverPicture: boolean;
}

function Balance({ text, look, scale, room, isOverPicture }: BalanceProps) {
  const { colors, spacing, fontSize } = useTheme();
  const styles = useMemo(() => {
    const gap = spacing.sm * scale;
    const { fontSize: brandSize, color: brandColor, ...brandText } = scaleTextStyle(look?.textStyle, scale);
    const wanted = look?.fontSize ? look.fontSize * scale : (brandSize ?? fontSize.display1 * scale);
    const color = typeof brandColor === 'string' ? brandColor : (look?.color ?? colors.neutral.level2);
    const isLight = getContrastColor(color) === '#000000';
    const box: ViewStyle = {
      position: 'absolute',
      bottom: gap,
      right: 2 * gap,
      ...(isOverPicture && isLight && veil(gap)),
    };
    const line: TextStyle = {
      textAlign: 'right',
      color,
      fontVariant: ['tabular-nums'],
      ...brandText,
      // Millions in a small currency get smaller before they run over what stands on the left.
      fontSize: Math.min(wanted, room / (text.length * FIGURE_WIDTH)),
    };
    return { box: { ...box, ...scaleContainerStyle(look?.containerStyle, scale) }, line };
  }, [look, scale, room, text, isOverPicture, colors, spacing, fontSize]);
  return (
    <View style={styles.box}>
      <OrvikText weight="bold" allowFontScaling={false} numberOfLines={1} style={styles.line}>
        {text}
      </OrvikText>
    </View>
  );
}

export const CardOverlay = memo(function CardOverlay({
  front,
  containerWidth,
  hasImageError,
  showBadge = true,
  showInitials = true,
  isUnderInitials = false,
}: CardOverlayProps) {
  const { t, locale } = useTranslation();
  const { colors, spacing, size, fontSize } = useTheme();
  const scale = containerWidth / useCardSize().width;
  const gap = spacing.sm * scale;
  const badgeWidth = size[BADGE_SIZE_MAP.lg.diameter] * scale;
  const initialsWidth = size[BADGE_SIZE_MAP.xl.diameter] * scale;

  const badge = showBadge ? readBadge(front.badge) : undefined;
  const initials = showInitials ? front.userInitials : undefined;
  const balance = useMemo(() => getBalanceText(front, locale), [front, locale]);
  const hasName = hasImageError || front.showCardName === true;

  const hasInitials = isUnderInitials || Boolean(initials);
  /** The name stands where brands have theirs, and keeps clear of the badge in its row. */
  const nameBox: ViewStyle = {
    top: spacing.lg * scale,
    left: spacing.xl * scale,
    right: badgeWidth + 2 * gap,
  };

  return (
    <View pointerEvents="none" style={FIXED_POSITION}>
      {hasName && (
        <>
          {!hasImageError && <LinearGradient colors={SHADE} style={styles.shade} />}
          <View style={[styles.name, nameBox]}>
            <OrvikText
              weight="bold"
              numberOfLines={2}
              ellipsizeMode="tail"
              adjustsFontSizeToFit
              minimumFontScale={0.4}
              style={[styles.nameText, { fontSize: fontSize.heading3 * scale }]}
            >
              {front.fullCardName || t('card.custom')}
            </OrvikText>
          </View>
        </>
      )}
      {balance !== '' && (
        <Balance
          text={balance}
          look={front.balanceStyle}
          scale={scale}
          room={containerWidth - 6 * gap - (hasInitials ? initialsWidth : 0)}
          isOverPicture={!hasImageError}
        />
      )}
      {badge && (
        <OrvikBadge
          size="lg"
          isOnPicture
          content={badge.content}
          color={badge.isUrgent ? 'error' : applyOpacity(colors.neutral.level7, 0.67)}
          style={[styles.badge, { top: gap, right: gap, transformOrigin: 'top right', transform: [{ scale }] }]}
        />
      )}
      {initials && (
        <OrvikBadge
          size="xl"
          content={initials}
          color={COLOR_OVERLAY_HINT}
          style={[styles.badge, { bottom: gap, left: gap, transformOrigin: 'bottom left', transform: [{ scale }] }]}
        />
      )}
    </View>
  );
});
CardOverlay.displayName = 'CardOverlay';

const styles = StyleSheet.create({
  badge: { position: 'absolute' },
  nameText: { color: '#FFFFFF' },
  name: { position: 'absolute' },
  shade: { position: 'absolute', top: 0, left: 0, right: 0, height: '60%' },
});
