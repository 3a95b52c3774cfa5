import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Turn } from './rotationGeometry';

interface RotationLockProps {
  readonly turn: Turn;
  readonly isLocked: boolean;
  readonly onToggle: () => void;
}

/** Keeps a lying card as it lies. It stands at the card's right, as whoever holds the phone on its side sees it. */
export function RotationLock({ turn, isLocked, onToggle }: RotationLockProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const insets = useSafeAreaInsets();
  const end = turn === 1 ? { top: insets.top + spacing.md } : { bottom: insets.bottom + spacing.md };
  return (
    <Animated.View
      entering={FadeIn.duration(DURATION_FAST)}
      exiting={FadeOut.duration(DURATION_FAST)}
      style={[styles.place, end, { transform: [{ rotate: `${turn * -90}deg` }] }]}
    >
      <IconButton
        accessibilityRole="switch"
        accessibilityState={{ checked: isLocked }}
        accessibilityLabel={t('card.rotationLock')}
        variant={isLocked ? 'solid' : 'blur'}
        icon={{ name: isLocked ? 'screen-lock-rotation' : 'screen-rotation', type: 'material' }}
        size={size.minHeight}
        onPress={onToggle}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ place: { position: 'absolute', alignSelf: 'center', zIndex: 2 } });
