import { View } from 'react-native';
import { BlurView } from '@/platform/blur';
import { edge } from '@/platform/ownColors';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { DEFAULT_BLUR_AMOUNT, FIXED_POSITION, getElementBlurType, isLightBlurType } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { THEMES } from '@/shared/ui/theme/theme';

const TINT = 0.5;

interface GlassSurfaceProps {
  readonly borderRadius: number;
  readonly blurType?: string;
  readonly blurAmount?: number;
  /** The share of its own colour: faint text needs more of it. */
  readonly tint?: number;
}

/** Fills what floats over a screen: the screen shines through, and text on it can still be read. */
export function GlassSurface({
  borderRadius,
  blurType,
  blurAmount = DEFAULT_BLUR_AMOUNT,
  tint = TINT,
}: GlassSurfaceProps) {
  const { mode, colors } = useTheme();
  const { elevated } = (blurType && isLightBlurType(blurType) ? THEMES.light.colors : colors).background;
  return (
    <View pointerEvents="none" style={[FIXED_POSITION, edge, { borderRadius, overflow: 'hidden' }]}>
      <BlurView
        blurType={blurType ?? getElementBlurType(mode)}
        blurAmount={blurAmount}
        overlayColor={applyOpacity(elevated, tint)}
        solidColor={elevated}
        style={FIXED_POSITION}
      />
    </View>
  );
}
