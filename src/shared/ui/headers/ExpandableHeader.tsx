/** A header's overlay that comes and goes, such as the search of a list, with the way back beside it. */
import { type ReactNode, useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { Keyboard, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { backButton } from '@/platform/backButton';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { usePresence } from '@/shared/ui/primitives/usePresence';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CoverHeaderContext } from './Header';

interface ExpandableHeaderProps {
  readonly isExpanded: boolean;
  readonly onCancel?: () => void;
  readonly animationDuration?: number;
  readonly wrapperStyle?: StyleProp<ViewStyle>;
  readonly contentStyle?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

export function ExpandableHeader({
  isExpanded,
  onCancel,
  animationDuration = DURATION_STANDARD,
  wrapperStyle,
  contentStyle,
  children,
}: ExpandableHeaderProps) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { presence, isGone, isThere } = usePresence(isExpanded, {
    duration: animationDuration,
    easing: EASING_SYMMETRIC,
  });
  const cover = useContext(CoverHeaderContext);
  useLayoutEffect(() => {
    cover?.(isThere);
    return () => cover?.(false);
  }, [cover, isThere]);

  const cancel = () => {
    // A field that only hides would keep it.
    Keyboard.dismiss();
    onCancel?.();
  };
  const latest = useRef(cancel);
  useEffect(() => {
    latest.current = cancel;
  });
  // It covers the screen's own way back.
  const isWayBack = isExpanded && onCancel !== undefined;
  useEffect(() => {
    if (!isWayBack) return;
    return backButton.watch(() => {
      latest.current();
      return true;
    });
  }, [isWayBack]);

  const fade = useAnimatedStyle(() => ({ opacity: presence.value }));
  return (
    <Animated.View
      pointerEvents={isExpanded ? 'auto' : 'none'}
      style={[
        FIXED_POSITION,
        styles.row,
        {
          display: isGone ? 'none' : 'flex',
          minHeight: size.minHeight,
          gap: spacing.xs,
          paddingHorizontal: spacing.xl,
          // Only as long as there is something to cover: the edge of a second ground shows in browsers.
          backgroundColor: cover && isThere ? undefined : colors.background.primary,
        },
        wrapperStyle,
        fade,
      ]}
    >
      <View style={[styles.content, contentStyle]}>{children}</View>
      {onCancel ? (
        <NavButton
          title={t('buttons.cancel')}
          variant="clear"
          color="primary"
          titleStyle={styles.cancel}
          style={styles.whole}
          onPress={cancel}
        />
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', overflow: 'hidden' },
  content: { flex: 1 },
  whole: { flexShrink: 0 },
  cancel: { fontSize: 16 },
});
