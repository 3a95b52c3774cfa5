/** The styles of one field: its measures, the colours of its state, and what form and field lay over them. */
import { useMemo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { toNumber } from '@/core/util/numbers';
import type { StylePart, StyleParts } from '@/forms/inputs/kit/contract';
import type { FormVariant, LabelLayout } from '@/forms/labels/labelLayout';
import { mergeStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Theme } from '@/shared/ui/theme/theme';
import type { FieldStyleState, FieldStyles } from '../fieldProps';
import { type FieldColors, getFieldColors, getQuietColor } from './fieldColors';
import { type FieldStaticStyles, getFieldStaticStyles, type LabelAnimation } from './fieldMeasures';

/** The field's own styles win, part by part. */
export function mergeFieldStyles(formWide?: FieldStyles, own?: FieldStyles): FieldStyles {
  if (!formWide || !own) return own ?? formWide ?? {};
  const { inputStyles: wideInput, ...wideParts } = formWide;
  const { inputStyles: ownInput, ...ownParts } = own;
  return { ...mergeStyles(wideParts, ownParts), inputStyles: mergeStyles(wideInput, ownInput) };
}

interface Look {
  readonly variant: FormVariant;
  readonly labelLayout: LabelLayout;
  readonly isMultiline: boolean;
  readonly isInRow: boolean;
  readonly type?: string;
}

const flatten = (...parts: Array<StyleProp<TextStyle>>): TextStyle => StyleSheet.flatten(parts) ?? {};

const paddingOf = (side: 'paddingLeft' | 'paddingRight', style: TextStyle): number =>
  Number(style[side] ?? style.paddingHorizontal ?? style.padding) || 0;

function assemble(
  theme: Theme,
  measures: FieldStaticStyles,
  colors: FieldColors,
  overrides: FieldStyles,
  { variant, labelLayout, isMultiline, isInRow }: Omit<Look, 'type'>,
) {
  const quiet = getQuietColor(theme.colors);
  const own: StyleParts = overrides.inputStyles ?? {};
  const isBox = variant === 'traditional';
  const container = flatten(measures.container, { borderColor: colors.border }, overrides.container);
  const layoutWrapper = flatten(
    isBox && { backgroundColor: colors.background },
    measures.layoutWrapper,
    { borderColor: colors.border },
    own.layoutWrapper,
  );
  const frame = flatten(measures.layoutContainer, own.layoutContainer);
  // Hint and message line up with the entry's text, not with the field's edge.
  const sides = {
    paddingLeft: paddingOf('paddingLeft', container) + paddingOf('paddingLeft', layoutWrapper),
    paddingRight: paddingOf('paddingRight', container) + paddingOf('paddingRight', layoutWrapper),
  };
  const around = { ...sides, paddingTop: isBox ? theme.spacing.xs : 0, paddingBottom: theme.spacing.sm };
  const insets = { left: sides.paddingLeft, right: sides.paddingRight };

  const hasLabel = labelLayout !== 'none';
  const labelPlace: TextStyle =
    labelLayout === 'top-floating' ? { position: 'absolute', ...insets, top: 0, bottom: 0 } : { position: 'relative' };
  const labelAlign: TextStyle = isMultiline || labelLayout === 'top' ? { alignSelf: 'flex-start' } : {};
  const ownText = flatten(own.inputText);
  const plainText = flatten(measures.inputText, { ...ownText, color: undefined, textAlignVertical: undefined });
  const inputText: TextStyle = {
    ...flatten(measures.inputText, { color: colors.text, textAlignVertical: isMultiline ? 'top' : 'center' }),
    ...ownText,
  };
  const withOwn = (part: keyof FieldStaticStyles): StylePart => [measures[part] as TextStyle, own[part]];

  return {
    field: {
      wrapper: flatten({ flexGrow: 1, flexShrink: 1, flexBasis: isInRow ? 0 : 'auto' }, overrides.wrapper),
      container,
      labelContainer: hasLabel
        ? flatten(labelPlace, labelAlign, measures.labelContainer, overrides.labelContainer)
        : undefined,
      label: hasLabel
        ? flatten(
            measures.label,
            { color: colors.label, textAlign: 'left', flexGrow: 1, flexShrink: 0 },
            overrides.label,
          )
        : undefined,
      labelTip: hasLabel ? flatten(measures.labelTip, { color: quiet }, overrides.labelTip) : undefined,
      hint: flatten(measures.hint, { color: quiet, ...around }, overrides.hint),
      validation: flatten(measures.validation, { color: colors.validation, ...around }, overrides.validation),
      displayContainer: flatten(measures.displayContainer, overrides.displayContainer),
      displayValue: flatten(measures.inputText, { color: colors.text }, overrides.displayValue),
    },
    input: {
      ...own,
      layoutWrapper,
      layoutContainer: frame,
      inputWrapper: withOwn('inputWrapper'),
      clearButton: withOwn('clearButton'),
      selectIcon: withOwn('selectIcon'),
      addonSuffix: withOwn('addonSuffix'),
      inputContainer: withOwn('inputContainer'),
      inputText,
      label: [plainText, own.label],
      optionLabel: [plainText, own.optionLabel],
    } satisfies StyleParts,
  };
}

export interface ComputedFieldStyles extends ReturnType<typeof assemble> {
  /** For the head of a folding field. */
  readonly overrides: FieldStyles;
  readonly labelAnimation: LabelAnimation;
}

export function useFieldStyles(look: Look, state: FieldStyleState, overrides: FieldStyles): ComputedFieldStyles {
  const theme = useTheme();
  const { variant, labelLayout, type, isMultiline, isInRow } = look;
  const ownSize = toNumber(StyleSheet.flatten(overrides.inputStyles?.inputText)?.fontSize);
  const measures = useMemo(
    () => getFieldStaticStyles(theme, { variant, labelLayout }, type, ownSize),
    [theme, variant, labelLayout, type, ownSize],
  );
  const { isFocused, isDisabled, isInvalid, severity, showValidation } = state;
  const colors = useMemo(
    () => getFieldColors(theme.colors, { isFocused, isDisabled, isInvalid, severity, showValidation }),
    [theme, isFocused, isDisabled, isInvalid, severity, showValidation],
  );
  return useMemo(() => {
    const assembled = assemble(theme, measures, colors, overrides, { variant, labelLayout, isMultiline, isInRow });
    return { ...assembled, overrides, labelAnimation: measures.labelAnimation };
  }, [theme, measures, colors, overrides, variant, labelLayout, isMultiline, isInRow]);
}
