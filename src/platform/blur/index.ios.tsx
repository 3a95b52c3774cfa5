import { BlurView as SystemBlur } from 'expo-blur';
import { StyleSheet, View } from 'react-native';
import { useLessTransparency } from './lessTransparency';
import { toTint } from './material';
import type { BlurViewProps } from './types';

export function BlurView({ blurType, blurAmount, overlayColor, solidColor, style, testID, children }: BlurViewProps) {
  const isSolid = useLessTransparency() && solidColor;
  const cover = isSolid ? solidColor : overlayColor;
  return (
    <SystemBlur testID={testID} tint={toTint(blurType)} intensity={blurAmount} style={style}>
      {cover ? <View style={[StyleSheet.absoluteFill, { backgroundColor: cover }]} /> : null}
      {children}
    </SystemBlur>
  );
}
