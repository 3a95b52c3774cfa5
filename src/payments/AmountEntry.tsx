/** An amount that people type: on the keys below it, on those of a keyboard, or as their screen reader lets them. */
import { type ReactNode, useEffect, useState } from 'react';
import { AccessibilityInfo, StyleSheet, View } from 'react-native';
import { useSheetGap } from '@/shared/ui/modals/SheetContent';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { enterKey, NumericKeypad } from './NumericKeypad';

/** Longer amounts get smaller letters, so that none leaves its line. */
const LETTERS_IN_FULL_SIZE = 11;

interface AmountEntryProps {
  readonly label: string;
  /** What they stand for. */
  readonly amount: string;
  readonly digits: string;
  readonly mostDigits: number;
  readonly onChange: (digits: string) => void;
  readonly editable?: boolean;
  /** Between the amount and the keys. */
  readonly children?: ReactNode;
}

export function AmountEntry({ label, amount, digits, mostDigits, onChange, editable, children }: AmountEntryProps) {
  const { fontSize } = useTheme();
  const gap = useSheetGap();
  const [isReadAloud, setReadAloud] = useState(false);
  useEffect(() => void AccessibilityInfo.isScreenReaderEnabled().then(setReadAloud, () => undefined), []);

  /** The text is the amount with what was typed or deleted at its end. */
  const type = (text: string) => {
    const typed = text.replace(/\D/g, '');
    // Behind the figures may stand the currency.
    const isCut = typed === digits.padStart(typed.length, '0') && text.length < amount.length;
    const next = isCut ? digits.slice(0, -1) : typed.replace(/^0+/, '');
    if (next.length <= mostDigits) onChange(next);
  };
  return (
    <View style={{ gap }}>
      <View>
        <OrvikText size="caption1" color="secondary" aria-hidden style={styles.centred}>
          {label}
        </OrvikText>
        <AdaptiveTextInput
          autoFocus
          accessibilityLabel={label}
          value={amount}
          selection={{ start: amount.length, end: amount.length }}
          onChangeText={type}
          editable={editable}
          keyboardType="number-pad"
          showSoftInputOnFocus={isReadAloud}
          style={[
            styles.centred,
            styles.amount,
            { fontSize: fontSize.display2 * Math.min(1, LETTERS_IN_FULL_SIZE / amount.length) },
            { height: fontSize.display2 * 1.3 },
          ]}
        />
      </View>
      {children}
      <NumericKeypad onPress={(key) => editable !== false && onChange(enterKey(digits, key, mostDigits))} />
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  amount: { fontWeight: 'bold', fontVariant: ['tabular-nums'] },
});
