import { BlurView as SystemBlur } from 'expo-blur';
import { Platform, StyleSheet, View } from 'react-native';
import { toTint } from './material';
import type { BlurViewProps } from './types';

/** Android blurs too slowly behind moving content: there the surface is nearly opaque instead. */
function frosted(blurType: string, blurAmount: number): string {
  const level = /dark/i.test(blurType) ? 38 : 250;
  return `rgba(${level}, ${level}, ${level}, ${0.5 + Math.min(100, blurAmount) / 220})`;
}

export function BlurView({ blurType, blurAmount, overlayColor, style, testID, children }: BlurViewProps) {
  const overlay = overlayColor ? <View style={[StyleSheet.absoluteFill, { backgroundColor: overlayColor }]} /> : null;
  if (Platform.OS !== 'ios') {
    return (
      <View testID={testID} style={[style, { backgroundColor: frosted(blurType, blurAmount) }]}>
        {overlay}
        {children}
      </View>
    );
  }
  return (
    <SystemBlur testID={testID} tint={toTint(blurType)} intensity={blurAmount} style={style}>
      {overlay}
      {children}
    </SystemBlur>
  );
}
