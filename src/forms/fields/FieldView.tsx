/** Draws a field: the entry with its label and messages, the value where nothing is edited, or a folded summary. */
import { type ReactNode, type Ref, useId } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { useFormSettings } from '@/forms/form/formSettings';
import { DEFAULT_VALIDATE_RESULT, type InputHandle } from '@/forms/inputs/kit/contract';
import { DEFAULT_VALIDATE_MODE, FieldProvider, useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { InputLayout } from '@/forms/inputs/kit/InputLayout';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { resolveValidationMessage } from '@/forms/validation/messages';
import {
  checkHasLabelValue,
  checkHasValue,
  isMultilineInput,
  isNonTextInput,
  isRenderlessInput,
} from '@/forms/values/inputFacts';
import { FieldLabel } from './FieldLabel';
import { FoldingField } from './FoldingField';
import { FieldDisplay, FieldHint, FieldIcon, FieldValidation } from './fieldParts';
import type { FieldProps } from './fieldProps';
import { useFieldLayout, useFieldLook, useIsMessageInline } from './look/useFieldLook';
import { useCollapsible } from './useCollapsible';
import { type Revealed, useOwnersHandle, useReveal } from './useFieldHandles';
import { useFieldLink } from './useFieldLink';

interface FieldViewProps extends FieldProps {
  readonly ref?: Ref<InputHandle>;
  readonly revealRef?: Ref<Revealed>;
}

export function FieldView(props: FieldViewProps) {
  const {
    ref,
    revealRef,
    label: givenLabel,
    labelTip,
    labelLayout: _layout,
    hint,
    icon: givenIcon,
    variant: _variant,
    mode: _mode,
    renderView,
    validationPlacement,
    validationMessages,
    validationMode = DEFAULT_VALIDATE_MODE,
    externalValidationResult,
    styles: ownStyles,
    inputComponent: Input = OrvikInput,
    collapsible,
    autoCollapse,
    defaultExpanded,
    compactWhenValid,
    bounce,
    ...inputProps
  } = props;
  const { name, type = InputType.TEXT, value, inputConfigs, required, maxLength } = inputProps;
  const { editable = true, readOnly = false, multiline = isMultilineInput(type), numberOfLines } = inputProps;
  const translateLabel = useLabelTranslator();
  const { reattachTick } = useFormSettings();
  const isMessageInline = useIsMessageInline(validationPlacement);
  const layout = useFieldLayout(props);
  const isViewed = layout.mode === 'view';
  const label = typeof givenLabel === 'function' ? givenLabel(value) : givenLabel;
  const icon = typeof givenIcon === 'function' ? givenIcon(value) : givenIcon;

  const { context, getInput } = useFieldLink({
    label: translateLabel(label) || undefined,
    isDisabled: !editable,
    isReadOnly: readOnly,
    validationMode,
  });
  const result = externalValidationResult ?? context.validationResult ?? DEFAULT_VALIDATE_RESULT;
  const showValidation = externalValidationResult ? result.message !== '' : context.showValidation;
  const hasValue = checkHasLabelValue(value, type, inputConfigs);
  const isComplete = result.isValid && checkHasValue(value, type, inputConfigs);
  const { isCollapsible, isExpanded, toggleExpanded } = useCollapsible({
    name,
    type,
    value,
    maxLength,
    inputConfigs,
    collapsible,
    autoCollapse,
    defaultExpanded,
    mode: layout.mode,
    isComplete,
  });

  useOwnersHandle(ref, getInput);
  const unfold = isCollapsible && !isExpanded ? toggleExpanded : undefined;
  const box = useReveal(revealRef, { type, getInput, unfold });

  const drawn = isCollapsible ? ({ ...layout, labelLayout: 'top' } as const) : layout;
  const look = useFieldLook(drawn, props, {
    isFocused: context.isFocused,
    isDisabled: !editable,
    isInvalid: !result.isValid,
    hasValue,
    isExpanded,
    severity: result.severity,
    showValidation,
  });
  const { field, input, labelAnimation } = look;

  // Two texts in one place can't be read.
  const isLabelOverEntry = drawn.labelLayout === 'top-floating' && Boolean(label) && !context.isFocused;
  const placeholder = isLabelOverEntry ? undefined : inputProps.placeholder;
  const messageId = useId();
  const message = showValidation ? resolveValidationMessage(result.message, validationMessages, translateLabel) : '';
  const said = {
    'aria-required': required,
    'aria-invalid': message !== '' && !result.isValid,
    'aria-describedby': message && isMessageInline ? messageId : undefined,
    // Phones know no such reference.
    accessibilityHint: message || inputProps.accessibilityHint,
  };
  const entry = <Input {...inputProps} {...said} multiline={multiline} styles={input} placeholder={placeholder} />;
  if (isRenderlessInput(type)) return <FieldProvider value={context}>{entry}</FieldProvider>;

  const notes = (
    <>
      <FieldHint hint={hint} style={field.hint} />
      {isMessageInline ? <FieldValidation id={messageId} text={message} style={field.validation} /> : null}
    </>
  );

  if (isCollapsible) {
    return (
      <FieldProvider value={context}>
        <FoldingField
          ref={box}
          {...{ type, value, inputConfigs, maxLength, label, labelTip, required, compactWhenValid, bounce }}
          isComplete={isComplete}
          showError={showValidation && !result.isValid}
          isExpanded={isExpanded}
          onPress={toggleExpanded}
          getInput={getInput}
          styles={look}
          notes={notes}
        >
          {entry}
        </FoldingField>
      </FieldProvider>
    );
  }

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
            layout={drawn.labelLayout}
            isUp={context.isFocused || hasValue || (isViewed && renderView !== undefined)}
            animation={labelAnimation}
            reattachTick={reattachTick}
            containerStyle={field.labelContainer}
            labelStyle={field.label}
            tipStyle={field.labelTip}
            isSaidElsewhere={!isViewed && !isNonTextInput(type)}
          />
          {isViewed ? (
            <InputLayout styles={input}>
              <FieldDisplay
                type={type}
                value={value}
                inputConfigs={inputConfigs}
                numberOfLines={numberOfLines}
                renderView={renderView}
                containerStyle={field.displayContainer}
                textStyle={field.displayValue}
              />
            </InputLayout>
          ) : (
            entry
          )}
        </FieldContainer>
        {isViewed ? null : notes}
      </View>
    </FieldProvider>
  );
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
