/** Draws a field: the entry with its label and messages, or the value where nothing is edited. */
import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { resolveThemeStyles } from '@/forms/definition/themeReferences';
import { useRevealInScroll } from '@/forms/form/FormScrollView';
import { useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import { useIsInRow } from '@/forms/form/rowContext';
import { useSectionContext } from '@/forms/form/sectionContext';
import { DEFAULT_VALIDATE_RESULT, type InputHandle } from '@/forms/inputs/kit/contract';
import { DEFAULT_VALIDATE_MODE, FieldProvider, useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { getVariantDefaultLabelLayout } from '@/forms/labels/labelLayout';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { checkHasLabelValue, isNonTextInput, isPickerInput, isRenderlessInput } from '@/forms/values/inputFacts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FieldLabel } from './FieldLabel';
import { FieldDisplay, FieldHint, FieldIcon, FieldValidation } from './fieldParts';
import type { FieldProps, FieldStyleState } from './fieldProps';
import { useFieldLink } from './useFieldLink';
import { mergeFieldStyles, useFieldStyles } from './useFieldStyles';

export interface FieldViewProps extends FieldProps {
  readonly ref?: Ref<InputHandle>;
  /** For the form, which brings the first mistake into view. */
  readonly revealRef?: Ref<Revealed>;
}

export interface Revealed {
  focus(): void;
}

export function FieldView({
  ref,
  revealRef,
  label: givenLabel,
  labelTip,
  labelLayout: givenLayout,
  hint,
  icon: givenIcon,
  variant: givenVariant,
  mode: givenMode,
  renderView,
  validationPlacement,
  validationMessages,
  validationMode = DEFAULT_VALIDATE_MODE,
  externalValidationResult,
  styles: ownStyles,
  inputComponent: Input = OrvikInput,
  ...inputProps
}: FieldViewProps) {
  const { type = InputType.TEXT, value, inputConfigs, required, editable = true, readOnly = false } = inputProps;
  const { multiline = type === InputType.TEXTAREA, numberOfLines = 0 } = inputProps;
  const settings = useFormSettings();
  const placement = usePlacement(validationPlacement ?? settings.validationPlacement);
  const translateLabel = useLabelTranslator();

  const variant = givenVariant ?? settings.variant;
  const mode = givenMode ?? settings.mode;
  const label = typeof givenLabel === 'function' ? givenLabel(value) : givenLabel;
  const icon = typeof givenIcon === 'function' ? givenIcon(value) : givenIcon;
  const isViewed = mode === 'view';
  const wantedLayout = givenLayout ?? getVariantDefaultLabelLayout(variant, type);
  const labelLayout = isViewed && wantedLayout === 'top-floating' ? 'top' : wantedLayout;

  const { context, getInput } = useFieldLink({
    label: translateLabel(label) || undefined,
    isDisabled: !editable,
    isReadOnly: readOnly,
    validationMode,
  });
  useInputOfField(ref, getInput);
  const box = useReveal(revealRef, type, getInput);

  const result = externalValidationResult ?? context.validationResult ?? DEFAULT_VALIDATE_RESULT;
  const hasValue = checkHasLabelValue(value, type, inputConfigs);
  const state = useStyleState({
    isFocused: context.isFocused,
    isDisabled: !editable,
    isInvalid: !result.isValid,
    hasValue,
    isExpanded: false,
    severity: result.severity,
    showValidation: externalValidationResult ? result.message !== '' : context.showValidation,
  });
  const isMultiline = multiline || numberOfLines > 0;
  const look = { variant, labelLayout, mode, type, isMultiline, isInRow: useIsInRow() };
  const { field, input, labelAnimation } = useFieldStyles(look, state, useOverrides(ownStyles, state));

  const isLabelOverEntry = labelLayout === 'top-floating' && Boolean(label) && !context.isFocused;
  const entry = (
    <Input
      {...inputProps}
      multiline={multiline}
      styles={input}
      // Two texts in one place can't be read.
      placeholder={isLabelOverEntry ? undefined : inputProps.placeholder}
    />
  );
  if (isRenderlessInput(type)) return <FieldProvider value={context}>{entry}</FieldProvider>;

  return (
    <FieldProvider value={context}>
      <View ref={box} style={field.wrapper}>
        <FieldContainer type={type} style={field.container}>
          {icon && label === undefined ? <FieldIcon icon={icon} style={field.label} /> : null}
          <FieldLabel
            label={label}
            labelTip={labelTip}
            required={required && !isViewed}
            icon={icon}
            layout={labelLayout}
            isUp={context.isFocused || hasValue}
            animation={labelAnimation}
            reattachTick={settings.reattachTick}
            containerStyle={field.labelContainer}
            labelStyle={field.label}
            tipStyle={field.labelTip}
            isSaidElsewhere={!isViewed && !isNonTextInput(type)}
          />
          {isViewed ? (
            <FieldDisplay
              type={type}
              value={value}
              inputConfigs={inputConfigs}
              numberOfLines={numberOfLines || undefined}
              renderView={renderView}
              containerStyle={field.displayContainer}
              textStyle={field.displayValue}
            />
          ) : (
            entry
          )}
        </FieldContainer>
        {isViewed ? null : <FieldHint hint={hint} style={field.hint} />}
        {isViewed || placement !== 'inline' ? null : (
          <FieldValidation
            isShown={state.showValidation}
            message={result.message}
            validationMessages={validationMessages}
            style={field.validation}
          />
        )}
      </View>
    </FieldProvider>
  );
}

/** A message is never lost: without a section or a form to list it, it stands under its field. */
function usePlacement(wanted: FieldProps['validationPlacement']): FieldProps['validationPlacement'] {
  const section = useSectionContext();
  const form = useFormScope();
  return form && (wanted !== 'section' || section) ? wanted : 'inline';
}

/** The owner of a field speaks to its input, also before there is one. */
function useInputOfField(ref: Ref<InputHandle> | undefined, getInput: () => InputHandle | null): void {
  useImperativeHandle(
    ref,
    () => ({
      focus: () => getInput()?.focus(),
      blur: () => getInput()?.blur(),
      clear: () => getInput()?.clear(),
      isFocused: () => getInput()?.isFocused() ?? false,
      validate: () => getInput()?.validate() ?? DEFAULT_VALIDATE_RESULT,
      format: () => getInput()?.format() ?? { formattedValue: '' },
      getValue: () => getInput()?.getValue() ?? '',
    }),
    [getInput],
  );
}

/** A text is there to be corrected at once; a picker should not open by itself. */
function useReveal(ref: Ref<Revealed> | undefined, type: InputType, getInput: () => InputHandle | null) {
  const box = useRef<View>(null);
  const reveal = useRevealInScroll();
  useImperativeHandle(
    ref,
    () => ({
      focus: () => {
        if (box.current) reveal?.(box.current);
        if (!isNonTextInput(type) && !isPickerInput(type)) getInput()?.focus();
      },
    }),
    [type, getInput, reveal],
  );
  return box;
}

/** The same object until a part of it changes. */
function useStyleState(state: FieldStyleState): FieldStyleState {
  const { isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation } = state;
  return useMemo(
    () => ({ isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation }),
    [isFocused, isDisabled, isInvalid, hasValue, isExpanded, severity, showValidation],
  );
}

function useOverrides(own: FieldProps['styles'], state: FieldStyleState) {
  const theme = useTheme();
  const formWide = useFormSettings().styles?.fieldStyles;
  const given = useMemo(() => (typeof own === 'function' ? own(state) : own), [own, state]);
  return useMemo(() => resolveThemeStyles(mergeFieldStyles(formWide, given), theme), [formWide, given, theme]);
}

interface FieldContainerProps {
  readonly type: InputType;
  readonly style: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

/** A tap beside the entry means the entry. */
function FieldContainer({ type, style, children }: FieldContainerProps) {
  const field = useFieldContext();
  if (isNonTextInput(type)) return <View style={style}>{children}</View>;
  const isReady = field && !field.isDisabled && !field.isReadOnly && !field.isFocused;
  return (
    // Never `disabled`: for a screen reader that would hold for the entry, too.
    <Pressable accessible={false} tabIndex={-1} onPress={isReady ? field.focusInput : undefined} style={style}>
      {children}
    </Pressable>
  );
}
