import { StyleSheet, View } from 'react-native';
import type { Highlight } from '@/data/records/cards/cardMasterParts';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** What members get, each with the brand's icon for it. */
export function HighlightsList({ highlights }: { readonly highlights: readonly Highlight[] }) {
  const { spacing, size, colors } = useTheme();
  if (highlights.length === 0) return null;
  const circle = { width: size.m32, height: size.m32, borderRadius: size.m16, backgroundColor: colors.primary.subtle };
  return (
    <View role="list" style={{ gap: spacing.md }}>
      {highlights.map(({ benefit, icon }) => (
        <View key={benefit} role="listitem" style={[styles.row, { gap: spacing.md }]}>
          <View aria-hidden importantForAccessibility="no-hide-descendants" style={[styles.circle, circle]}>
            <OrvikIcon
              name={icon?.props?.name || 'star'}
              type={icon?.props?.type || 'material'}
              size="body2"
              color={icon?.props?.color || 'brand'}
              allowFontScaling={false}
            />
          </View>
          <OrvikText size="body2" style={styles.text}>
            {benefit}
          </OrvikText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  circle: { alignItems: 'center', justifyContent: 'center' },
  text: { flex: 1 },
});
