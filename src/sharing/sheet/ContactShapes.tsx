/** Stands in for contacts that take longer than a moment to read. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useBreathing } from '@/shared/ui/motion/useBreathing';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const ROWS = 10;
const STAGGER_MS = 150;
const AT_ONCE_MS = 200;

function Shape({ index }: { readonly index: number }) {
  const { colors, spacing, size, fontSize } = useTheme();
  const part = { backgroundColor: colors.neutral.level2, borderRadius: size.m40 };
  const row = { minHeight: size.m56, gap: spacing.md, paddingHorizontal: spacing.xl };
  return (
    <Animated.View style={[styles.row, row, useBreathing(index * STAGGER_MS)]}>
      <View style={[part, { width: size.m40, height: size.m40 }]} />
      <View style={[part, styles.name, { height: fontSize.body1 }]} />
    </Animated.View>
  );
}

export function ContactShapes() {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setShown(true), AT_ONCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown ? (
    <View aria-hidden>
      {Array.from({ length: ROWS }, (_, index) => (
        <Shape key={String(index)} index={index} />
      ))}
    </View>
  ) : null;
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' }, name: { width: '60%' } });
