import { StyleSheet, View } from 'react-native';
import { frosted } from './material';
import type { BlurViewProps } from './types';

/** Android blurs too slowly behind moving content: the surface is nearly opaque instead. */
export function BlurView({ blurType, blurAmount, overlayColor, style, testID, children }: BlurViewProps) {
  return (
    <View testID={testID} style={[style, { backgroundColor: frosted(blurType, blurAmount) }]}>
      {overlayColor ? <View style={[StyleSheet.absoluteFill, { backgroundColor: overlayColor }]} /> : null}
      {children}
    </View>
  );
}
