import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OFFER_BORDER_RADIUS_KEY } from './cardMeasures';

/** One side of a card that turns over, as a plain sheet with round corners. */
export function SolidFace({ children }: { readonly children: ReactNode }) {
  const { colors, borderRadius } = useTheme();
  const look = { backgroundColor: colors.background.elevated, borderRadius: borderRadius[OFFER_BORDER_RADIUS_KEY] };
  return <View style={[styles.face, look]}>{children}</View>;
}

const styles = StyleSheet.create({ face: { flex: 1, overflow: 'hidden' } });
