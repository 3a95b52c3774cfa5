import { BlurView as BrowserBlur } from 'expo-blur';
import { StyleSheet, View } from 'react-native';
import { toTint } from './material';
import type { BlurViewProps } from './types';

export function BlurView({ blurType, blurAmount, overlayColor, style, testID, children }: BlurViewProps) {
  return (
    <BrowserBlur testID={testID} tint={toTint(blurType)} intensity={blurAmount} style={style}>
      {overlayColor ? <View style={[StyleSheet.absoluteFill, { backgroundColor: overlayColor }]} /> : null}
      {children}
    </BrowserBlur>
  );
}
