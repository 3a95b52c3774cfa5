/** An amount that people type: on the keys below it, on those of a keyboard, or as their screen reader lets them. */
import { type ReactNode, useEffect, useState } from 'react';
import { AccessibilityInfo, StyleSheet, View } from 'react-native';
import { readTill } from '@/forms/inputs/special/amountEntry';
import { useSheetGap } from '@/shared/ui/modals/SheetContent';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { enterKey, type KeypadKey, NumericKeypad } from './NumericKeypad';

/** Longer amounts get smaller letters, so that none leaves its line. */
const LETTERS_IN_FULL_SIZE = 11;

const withoutZeros = (digits: string): string => digits.replace(/^0+/, '');

interface AmountEntryProps {
  readonly label: string;
  /** What they stand for. */
  readonly amount: string;
  readonly digits: string;
  /** How many of the digits are decimals. */
  readonly precision: number;
  readonly mostDigits: number;
  readonly onChange: (digits: string) => void;
  readonly editable?: boolean;
  /** Between the amount and the keys. */
  readonly children?: ReactNode;
}

export function AmountEntry({ label, amount, digits, precision, mostDigits, ...props }: AmountEntryProps) {
  const { onChange, editable, children } = props;
  const { fontSize } = useTheme();
  const gap = useSheetGap();
  const [isReadAloud, setReadAloud] = useState(false);
  useEffect(() => void AccessibilityInfo.isScreenReaderEnabled().then(setReadAloud, () => undefined), []);

  /** As it was typed on a keyboard, which has a decimal sign. */
  const [draft, setDraft] = useState('');

  /** The text is the amount with what was typed or deleted at its end, or something pasted. */
  const type = (text: string) => {
    const before = withoutZeros(readTill(draft, precision, draft).digits) === digits ? draft : digits;
    const isCut = text.length === amount.length - 1 && amount.startsWith(text);
    const isAdded = text.startsWith(amount);
    // A quick key still comes with the amount as it was before the last one.
    const replaced = /[.,]\d{4,}\D*$/.test(text) ? text.replace(/\D/g, '') : text;
    const typed = isCut ? before.slice(0, -1) : isAdded ? before + text.slice(amount.length) : replaced;
    const next = readTill(typed, precision, isCut || isAdded ? before : '');
    const nextDigits = withoutZeros(next.digits);
    if (nextDigits.length > mostDigits) return;
    setDraft(next.text);
    onChange(nextDigits);
  };
  const press = (key: KeypadKey) => {
    if (editable === false) return;
    setDraft('');
    onChange(enterKey(digits, key, mostDigits));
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
      <NumericKeypad onPress={press} />
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  amount: { fontWeight: 'bold', fontVariant: ['tabular-nums'] },
});
