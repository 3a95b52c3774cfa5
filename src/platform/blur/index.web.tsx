import { BlurView as BrowserBlur } from 'expo-blur';
import { StyleSheet, View } from 'react-native';
import { frosted, toTint } from './material';
import type { BlurViewProps } from './types';

/** Materials of this name carry text; the others, "dark" and "light", lie behind a dialog. */
const isSurface = (blurType: string): boolean => blurType.startsWith('system');

export function BlurView({ blurType, blurAmount, overlayColor, solidColor, style, testID, children }: BlurViewProps) {
  // Tests draw without a browser.
  const isSolid = solidColor && globalThis.matchMedia?.('(prefers-reduced-transparency: reduce)').matches;
  const layers = isSolid
    ? [solidColor]
    : [isSurface(blurType) ? frosted(blurType, blurAmount) : undefined, overlayColor];
  return (
    <BrowserBlur testID={testID} tint={toTint(blurType)} intensity={blurAmount} style={[styles.cut, style]}>
      {layers.map((color) =>
        color ? <View key={color} style={[StyleSheet.absoluteFill, { backgroundColor: color }]} /> : null,
      )}
      {children}
    </BrowserBlur>
  );
}

// Round surroundings cut everything else in them, but not a blur within something that is round or moves itself.
const styles = StyleSheet.create({ cut: { borderRadius: 'inherit' } });
