/**
 * A search over a list, at the screen's bottom where the thumb is: it stands on the keyboard while
 * that is open, and the list fades out behind it.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { Ref } from 'react';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useFocusReturn } from '@/platform/focusTrap';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_BOTTOM_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { AnimatedSearchBar } from './AnimatedSearchBar';
import type { SearchBarHandle } from './SearchBar';

const { HEIGHT } = TOOLBAR_CONSTANTS;
const LEVEL = 20;

interface FloatingSearchProps {
  readonly ref?: Ref<SearchBarHandle>;
  readonly value: string;
  readonly onChange: (text: string) => void;
  /** The person closed the search, which is empty by then. */
  readonly onDismiss: () => void;
  readonly placeholder: string;
  readonly autoFocus?: boolean;
  /** The keyboard's search key, where typing alone doesn't find everything. */
  readonly onSubmit?: () => void;
}

export function FloatingSearch({
  ref,
  value,
  onChange,
  onDismiss,
  placeholder,
  autoFocus,
  onSubmit,
}: FloatingSearchProps) {
  useFocusReturn();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { offsetStyle } = useKeyboard({ bottomInset: bottom });
  const surface = colors.background.primary;
  const below = (bottom || spacing.md) + spacing.sm;

  const close = () => {
    feel('impactLight');
    onChange('');
    onDismiss();
  };
  return (
    <Animated.View
      pointerEvents="box-none"
      style={[
        FIXED_BOTTOM_POSITION,
        styles.bar,
        { gap: spacing.md, paddingHorizontal: spacing.lg, paddingBottom: below },
        offsetStyle,
      ]}
    >
      <LinearGradient
        pointerEvents="none"
        colors={[applyOpacity(surface, 0), applyOpacity(surface, 0.3), applyOpacity(surface, 0.5)]}
        locations={[0.1, 0.7, 1]}
        style={[FIXED_BOTTOM_POSITION, { height: below + 2 * HEIGHT }]}
      />
      <AnimatedSearchBar
        ref={ref}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        autoFocus={autoFocus}
        onSubmitEditing={value.trim() ? onSubmit : close}
        enableBlur
        enableFogMask={false}
        containerStyle={styles.field}
      />
      <CloseButton size={HEIGHT} accessibilityLabel={t('search.close')} onPress={close} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', zIndex: LEVEL },
  field: { position: 'relative', flex: 1, paddingHorizontal: 0, paddingVertical: 0 },
});
