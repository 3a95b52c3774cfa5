/** The small parts of a field around its entry. */

import { isValidElement, memo, type ReactElement } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { formatFieldValue } from '@/forms/values/formatValue';
import { checkHasValue } from '@/forms/values/inputFacts';
import { Announced } from '@/shared/ui/primitives/Announced';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';

type Style = StyleProp<TextStyle>;

/** For a field without a label; with one the icon stands beside it. */
export const FieldIcon = memo(function FieldIcon({
  icon,
  style,
}: {
  readonly icon: IconDescription;
  readonly style: Style;
}) {
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  return (
    <View style={[styles.centred, viewStyle]}>
      <OrvikIcon accessible={false} aria-hidden {...icon} style={[textStyle, icon.style]} />
    </View>
  );
});

export const FieldHint = memo(function FieldHint({ hint, style }: { readonly hint?: string; readonly style: Style }) {
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  return hint ? (
    <View style={viewStyle}>
      <OrvikText style={textStyle}>{hint}</OrvikText>
    </View>
  ) : null;
});

interface FieldValidationProps {
  /** The entry refers to it. */
  readonly id: string;
  readonly text: string;
  readonly style: Style;
}

export const FieldValidation = memo(function FieldValidation({ id, text, style }: FieldValidationProps) {
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  return text ? (
    <Announced id={id} words={text} style={[styles.message, viewStyle]}>
      <OrvikIcon
        accessible={false}
        aria-hidden
        name="error"
        type="material"
        size="caption2"
        style={{ color: textStyle.color }}
      />
      <OrvikText style={[styles.shrinks, textStyle]}>{text}</OrvikText>
    </Announced>
  ) : null;
});

interface FieldDisplayProps extends Pick<InputProps, 'type' | 'value' | 'inputConfigs' | 'numberOfLines'> {
  readonly renderView?: (value: unknown) => string | ReactElement;
  readonly containerStyle: Style;
  readonly textStyle: Style;
}

/** The value where nothing is edited. */
export function FieldDisplay({
  type = InputType.TEXT,
  value,
  inputConfigs,
  numberOfLines,
  renderView,
  containerStyle,
  textStyle,
}: FieldDisplayProps) {
  const translateLabel = useLabelTranslator();
  const write = () =>
    checkHasValue(value, type, inputConfigs) ? formatFieldValue(type, value, { inputConfigs, translateLabel }) : '';
  const shown = renderView ? renderView(value) : write();
  return (
    <View style={containerStyle}>
      {isValidElement(shown) ? (
        shown
      ) : (
        <OrvikText numberOfLines={numberOfLines} style={textStyle}>
          {shown}
        </OrvikText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  message: { flexDirection: 'row', alignItems: 'center', columnGap: 4 },
  shrinks: { flexShrink: 1 },
});
