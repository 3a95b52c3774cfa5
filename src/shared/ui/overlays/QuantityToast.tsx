/** How many there are in the bag now: the number flashes up in the middle of the screen. */

import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { QuantityProps } from './overlayManager';
import { useAutoClose } from './useAutoClose';

const DURATION = 800;

interface QuantityToastProps extends QuantityProps {
  /** Called when the time is up. */
  readonly onClose?: () => void;
}

/** Another number has its own time. */
export function QuantityToast(props: QuantityToastProps) {
  return <Tile key={props.quantity} {...props} />;
}

function Tile({ quantity, duration = DURATION, style, onClose }: QuantityToastProps) {
  const { fontSize, spacing, borderRadius, shadow } = useTheme();
  useAutoClose(onClose, duration);
  const words = useTranslation().t('bag.inBag', { count: quantity });
  return (
    <Announced
      words={words}
      role="alert"
      pointerEvents="none"
      style={[
        styles.tile,
        { width: fontSize.display6 + 1.5 * spacing.xl, height: fontSize.display6 + 2 * spacing.xl },
        { paddingHorizontal: spacing.sm, borderRadius: borderRadius.md },
        shadowStyle(shadow.primary),
        style,
      ]}
    >
      <GlassSurface borderRadius={borderRadius.md} />
      <View accessible role="img" aria-label={words}>
        <OrvikText size="display4" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.4}>
          {quantity}
        </OrvikText>
      </View>
    </Announced>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center' },
});
