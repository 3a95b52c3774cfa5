/** How a field is drawn right now: by the form's settings, its own, and the state that it is in. */
import { useMemo } from 'react';
import { resolveThemeStyles } from '@/forms/definition/themeReferences';
import { useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import { useIsInRow } from '@/forms/form/rowContext';
import { useSectionContext } from '@/forms/form/sectionContext';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { getVariantDefaultLabelLayout } from '@/forms/labels/labelLayout';
import { isMultilineInput } from '@/forms/values/inputFacts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FieldProps, FieldStyleState } from '../fieldProps';
import { type ComputedFieldStyles, mergeFieldStyles, useFieldStyles } from './useFieldStyles';

/** A message is never lost: without a section or a form to list it, it stands under its field. */
export function useIsMessageInline(own: FieldProps['validationPlacement']): boolean {
  const settings = useFormSettings();
  const section = useSectionContext();
  const form = useFormScope();
  const wanted = own ?? settings.validationPlacement;
  return wanted === 'inline' || !form || (wanted === 'section' && !section);
}

export function useFieldLayout({ variant: ownVariant, mode: ownMode, labelLayout, type }: FieldProps) {
  const settings = useFormSettings();
  const variant = ownVariant ?? settings.variant;
  const mode = ownMode ?? settings.mode;
  // Read, every value is a text.
  const shownType = mode === 'view' ? undefined : type;
  return { variant, mode, labelLayout: labelLayout ?? getVariantDefaultLabelLayout(variant, shownType) };
}

export function useFieldLook(
  layout: ReturnType<typeof useFieldLayout>,
  { type = InputType.TEXT, multiline = isMultilineInput(type), numberOfLines = 0, styles: own }: FieldProps,
  { isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation }: FieldStyleState,
): ComputedFieldStyles {
  const theme = useTheme();
  const formWide = useFormSettings().styles?.fieldStyles;
  const isInRow = useIsInRow();
  const state = useMemo(
    () => ({ isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation }),
    [isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation],
  );
  const given = useMemo(() => (typeof own === 'function' ? own(state) : own), [own, state]);
  const overrides = useMemo(
    () => resolveThemeStyles(mergeFieldStyles(formWide, given), theme),
    [formWide, given, theme],
  );
  const isMultiline = multiline || numberOfLines > 0;
  const { variant, labelLayout } = layout;
  return useFieldStyles({ variant, labelLayout, type, isMultiline, isInRow }, state, overrides);
}
