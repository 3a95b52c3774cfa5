/** Keys for an amount, as on a till. Unlike the phone's keyboard they cover nothing of the sheet. */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** So that on a small phone the button below the keys is seen, too. */
const MOST_OF_HEIGHT = 0.078;
const BACK = 'back';
const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['00', '0', BACK],
] as const;
export type KeypadKey = (typeof ROWS)[number][number];

/** What is typed after one more key. One too many counts for nothing. */
export function enterKey(digits: string, key: KeypadKey, mostDigits: number): string {
  if (key === BACK) return digits.slice(0, -1);
  const next = (digits + key).replace(/^0+/, '');
  return next.length > mostDigits ? digits : next;
}

interface NumericKeypadProps {
  readonly onPress: (key: KeypadKey) => void;
  readonly style?: StyleProp<ViewStyle>;
}

export const NumericKeypad = memo(function NumericKeypad({ onPress, style }: NumericKeypadProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, size } = useTheme();
  const maxHeight = Math.max(size.minHeight, useWindowSize().height * MOST_OF_HEIGHT);
  const look = { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg, maxHeight };
  return (
    <View style={[{ gap: spacing.sm }, style]}>
      {ROWS.map((row) => (
        <View key={row[0]} style={[styles.row, { gap: spacing.sm }]}>
          {row.map((key) => (
            <OrvikButton
              key={key}
              variant="clear"
              color="secondary"
              size="lg"
              // Quick fingers mean each of their presses.
              allowConcurrent
              title={key === BACK ? undefined : key}
              icon={key === BACK ? { name: 'backspace', type: 'material' } : undefined}
              accessibilityLabel={key === BACK ? t('buttons.delete') : key}
              onPress={() => onPress(key)}
              style={[styles.key, look]}
            />
          ))}
        </View>
      ))}
    </View>
  );
});
NumericKeypad.displayName = 'NumericKeypad';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center' },
  key: { flex: 1, maxWidth: 120, aspectRatio: 4 / 3, paddingHorizontal: 0 },
});
