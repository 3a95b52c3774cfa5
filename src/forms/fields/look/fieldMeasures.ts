/**
 * The measures of a field by the look of its form and the place of its label. Everything grows
 * from the size of the entry's type, so that a field with larger text keeps its proportions.
 */
import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import type { FormVariant, LabelLayout } from '@/forms/labels/labelLayout';
import type { Theme } from '@/shared/ui/theme/theme';
import type { FormMode } from '../fieldProps';
import { getInputFontSize, TYPOGRAPHY_RATIOS } from './typography';

export interface LabelAnimation {
  readonly translateY: number;
  readonly scale: number;
}
const AT_REST: LabelAnimation = { translateY: 0, scale: 1 };

interface Look {
  readonly variant: FormVariant;
  readonly labelLayout: LabelLayout;
  readonly mode: FormMode;
}

function containerStyle({ spacing }: Theme, { variant, labelLayout, mode }: Look): ViewStyle {
  const isBeside = labelLayout === 'left' || labelLayout === 'right';
  const directions: Partial<Record<LabelLayout, ViewStyle['flexDirection']>> = { left: 'row', right: 'row-reverse' };
  return {
    overflow: 'hidden',
    flexDirection: directions[labelLayout] ?? 'column',
    paddingVertical: mode === 'view' ? spacing.sm + spacing.xs : 0,
    paddingHorizontal: variant === 'material' ? spacing.md : 0,
    columnGap: isBeside ? spacing.sm + spacing.xs : 0,
    alignItems: mode === 'view' ? 'baseline' : isBeside ? 'center' : 'stretch',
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
  const { variant, labelLayout, mode } = look;
  const ratios = TYPOGRAPHY_RATIOS[variant];
  const isFloating = labelLayout === 'top-floating';
  // Where nothing is typed the label has already made room.
  const isFloatedForGood = mode === 'view' && labelLayout === 'top';
  const textSize = ownFontSize ?? getInputFontSize(fontSize, variant, type);

  const container = containerStyle(theme, look);
  const { layoutWrapper, layoutContainer } = frameStyles(theme, variant);
  const entryPadding = variant === 'traditional' ? spacing.xs + spacing.xxs : 0;
  const entryLeast = variant === 'material' ? 0 : size.minHeight;
  const framePadding = Number(layoutContainer.paddingVertical);
  const rowPadding = 2 * Number(container.paddingVertical);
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
    height: mode === 'edit' && variant === 'material' && isFloating ? inputHeight + gap + rowPadding : undefined,
    marginBottom: labelLayout === 'left' ? 0 : spacing.xs,
  };
  const leastHeight = inputHeight + (isFloating ? spacing.xl : spacing.sm) + rowPadding;
  return {
    container: { ...container, minHeight: mode === 'view' ? undefined : leastHeight },
    layoutWrapper,
    layoutContainer,
    inputWrapper: { marginTop: gap },
    inputContainer,
    inputText: { fontSize: textSize },
    labelContainer,
    label: { fontSize: textSize * (isFloatedForGood ? ratios.floated : ratios.label) },
    labelTip: { fontSize: textSize * ratios.tip },
    hint: { fontSize: textSize * ratios.hint },
    // Never larger than a hint: what went wrong is said by its colour and its place.
    validation: { fontSize: textSize * Math.min(ratios.label, ratios.hint) },
    labelAnimation: isFloating
      ? {
          translateY: -gap * ratios.floated + Number(container.paddingVertical) + framePadding,
          scale: ratios.floated,
        }
      : AT_REST,
    displayContainer: { flexGrow: 1, flexShrink: 1 },
    clearButton: { alignSelf: 'center' },
    selectIcon: { position: 'relative', top: -gap / 2 },
    // A unit stands on the line of its number, below the room for the label.
    addonSuffix: { position: 'relative', top: gap / 2 },
  } as const;
}
export type FieldStaticStyles = ReturnType<typeof getFieldStaticStyles>;
