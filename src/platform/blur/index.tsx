import { BlurView as SystemBlur } from 'expo-blur';
import { Platform, StyleSheet, View } from 'react-native';
import { frosted, toTint } from './material';
import type { BlurViewProps } from './types';

export function BlurView({ blurType, blurAmount, overlayColor, style, testID, children }: BlurViewProps) {
  const overlay = overlayColor ? <View style={[StyleSheet.absoluteFill, { backgroundColor: overlayColor }]} /> : null;
  // Android blurs too slowly behind moving content: there the surface is nearly opaque instead.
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
