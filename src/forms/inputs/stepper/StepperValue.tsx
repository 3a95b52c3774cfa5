/** The value between the buttons of a stepper; a tap lets the person type it. */
import type { ReactElement } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextInputProps, type TextStyle, View } from 'react-native';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { precisionOf as decimalsOf, formatCurrencyDisplay, getCurrencyInputProps } from '@/core/money/money';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { ColorName } from '@/shared/ui/theme/roles';
import type { useTypedValue } from './useTypedValue';

export interface MoneyProps {
  /** The value is an amount of it. */
  readonly currency?: string;
  readonly locale?: string;
  readonly symbol?: string;
  readonly precision?: number;
}

export interface StepperValueProps extends MoneyProps {
  readonly value: number | null;
  readonly typing: ReturnType<typeof useTypedValue>;
  readonly editable: boolean;
  readonly name?: string;
  readonly color: ColorName;
  readonly style?: StyleProp<TextStyle>;
  /** An entry that its surroundings know: a bottom sheet has one of its own. */
  readonly renderTextInput?: (props: TextInputProps) => ReactElement;
}

export const precisionOf = ({ currency, precision }: MoneyProps): number =>
  currency ? decimalsOf({ code: currency, precision }) : (precision ?? 0);

function formatAmount(amount: number, { currency = '', locale, symbol, precision }: MoneyProps): string {
  const { prefix, suffix } = getCurrencyInputProps({ currency, locale, symbol, precision });
  const sign = (suffix || prefix).trim() || undefined;
  return formatCurrencyDisplay(amount, currency, locale, { symbol: sign, precision });
}

export function StepperValue(props: StepperValueProps) {
  const { value, typing, editable, name, color, style, currency, renderTextInput } = props;
  const { t } = useTranslation();
  const { typed } = typing;
  const label = listTexts(t('form.enterValue'), name);
  const shown = typed ? (typed.value ?? (currency ? 0 : null)) : value;
  const written = currency && shown !== null ? formatAmount(shown, props) : String(shown ?? '');
  const text = (
    <OrvikText
      color={color}
      style={[styles.figures, currency ? typed && styles.centred : styles.count, style]}
      {...(currency && { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale: 0.5 })}
    >
      {written}
    </OrvikText>
  );
  if (!typed) {
    if (!editable) return text;
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={listTexts(label, written)}
        onPress={typing.start}
        style={styles.touch}
      >
        {text}
      </Pressable>
    );
  }
  const entry: TextInputProps = {
    value: typed.text,
    onChangeText: (next) => {
      feel();
      typing.type(next);
    },
    onBlur: typing.end,
    autoFocus: true,
    keyboardType: 'decimal-pad',
    returnKeyType: 'done',
    maxLength: 11,
    allowFontScaling: false,
    accessibilityLabel: label,
  };
  if (!currency) return <AdaptiveTextInput {...entry} style={[styles.touch, styles.entry, style]} />;
  const end = typed.text.length;
  const unseen: TextInputProps = {
    ...entry,
    caretHidden: true,
    selectionColor: 'transparent',
    // Digits are added to the amount, wherever it was tapped.
    selection: { start: end, end },
    style: [StyleSheet.absoluteFill, styles.unseen],
  };
  return (
    <View style={styles.touch}>
      <View pointerEvents="none" aria-hidden>
        {text}
      </View>
      {renderTextInput ? renderTextInput(unseen) : <AdaptiveTextInput {...unseen} />}
    </View>
  );
}

const styles = StyleSheet.create({
  touch: { flexShrink: 1, minWidth: 44, minHeight: 44, justifyContent: 'center', alignItems: 'center' },
  entry: { width: 96, textAlign: 'center' },
  centred: { textAlign: 'center' },
  figures: { fontVariant: ['tabular-nums'] },
  // As wide as two figures: from 9 to 10 the buttons stay where they are.
  count: { minWidth: 24, textAlign: 'center' },
  unseen: { color: 'transparent', backgroundColor: 'transparent' },
});
