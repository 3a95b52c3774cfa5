/**
 * The measures of a field by the look of its form and the place of its label. Everything grows
 * from the size of the entry's type, so that a field with larger text keeps its proportions. They are
 * the same whether it is read or edited: a form stays still when it is opened for changes.
 */
import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import type { FormVariant, LabelLayout } from '@/forms/labels/labelLayout';
import type { Theme } from '@/shared/ui/theme/theme';
import { getInputFontSize, TYPOGRAPHY_RATIOS } from './typography';

export interface LabelAnimation {
  readonly translateY: number;
  readonly scale: number;
}
const AT_REST: LabelAnimation = { translateY: 0, scale: 1 };

interface Look {
  readonly variant: FormVariant;
  readonly labelLayout: LabelLayout;
}

function containerStyle({ spacing }: Theme, { variant, labelLayout }: Look): ViewStyle {
  const isBeside = labelLayout === 'left' || labelLayout === 'right';
  const directions: Partial<Record<LabelLayout, ViewStyle['flexDirection']>> = { left: 'row', right: 'row-reverse' };
  return {
    overflow: 'hidden',
    flexDirection: directions[labelLayout] ?? 'column',
    paddingHorizontal: variant === 'material' ? spacing.md : 0,
    columnGap: isBeside ? spacing.sm + spacing.xs : 0,
    alignItems: isBeside ? 'center' : 'stretch',
  };
}

/** The box around the entry: only the traditional look draws one. */
function frameStyles({ spacing, borderRadius }: Theme, variant: FormVariant) {
  const isBox = variant === 'traditional';
  const layoutWrapper: ViewStyle = {
    flexGrow: 1,
    flexShrink: 1,
    borderWidth: isBox ? StyleSheet.hairlineWidth : 0,
    borderRadius: isBox ? borderRadius.xs : 0,
  };
  const layoutContainer: ViewStyle = {
    flexGrow: 1,
    flexShrink: 1,
    columnGap: spacing.md,
    rowGap: spacing.xs,
    paddingHorizontal: isBox ? spacing.sm + spacing.xxs : 0,
    paddingVertical: variant === 'material' ? spacing.xs : 0,
  };
  return { layoutWrapper, layoutContainer };
}

export function getFieldStaticStyles(theme: Theme, look: Look, type?: string, ownFontSize?: number) {
  const { spacing, size, fontSize } = theme;
  const { variant, labelLayout } = look;
  const ratios = TYPOGRAPHY_RATIOS[variant];
  const isFloating = labelLayout === 'top-floating';
  const textSize = ownFontSize ?? getInputFontSize(fontSize, variant, type);

  const { layoutWrapper, layoutContainer } = frameStyles(theme, variant);
  const entryPadding = variant === 'traditional' ? spacing.xs + spacing.xxs : 0;
  const entryLeast = variant === 'material' ? 0 : size.minHeight;
  const framePadding = Number(layoutContainer.paddingVertical);
  const inputHeight = Math.max(entryLeast, textSize * ratios.line + 2 * (entryPadding + framePadding));
  /** Room above the entry for the label that floated up. */
  const gap = isFloating ? spacing.xxl : 0;

  const inputContainer: TextStyle = {
    flexGrow: 1,
    flexShrink: 1,
    paddingVertical: entryPadding,
    paddingHorizontal: 0,
    minHeight: entryLeast,
  };
  const labelContainer: ViewStyle = {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-start',
    width: labelLayout === 'left' ? '28%' : undefined,
    height: variant === 'material' && isFloating ? inputHeight + gap : undefined,
    marginBottom: labelLayout === 'left' ? 0 : spacing.xs,
  };
  return {
    container: { ...containerStyle(theme, look), minHeight: inputHeight + (isFloating ? spacing.xl : spacing.sm) },
    layoutWrapper,
    layoutContainer,
    inputWrapper: { marginTop: gap },
    inputContainer,
    inputText: { fontSize: textSize },
    labelContainer,
    label: { fontSize: textSize * ratios.label },
    labelTip: { fontSize: textSize * ratios.tip },
    hint: { fontSize: textSize * ratios.hint },
    // Never larger than a hint: what went wrong is said by its colour and its place.
    validation: { fontSize: textSize * Math.min(ratios.label, ratios.hint) },
    labelAnimation: isFloating ? { translateY: framePadding - gap * ratios.floated, scale: ratios.floated } : AT_REST,
    displayContainer: { flexGrow: 1, flexShrink: 1 },
    clearButton: { alignSelf: 'center' },
    selectIcon: { position: 'relative', top: -gap / 2 },
    // A unit stands on the line of its number, below the room for the label.
    addonSuffix: { position: 'relative', top: gap / 2 },
  } as const;
}
export type FieldStaticStyles = ReturnType<typeof getFieldStaticStyles>;
