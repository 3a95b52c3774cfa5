/** The buttons that end a form. */
import { useEffect } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useFormScope } from '@/forms/form/formScope';
import { type SubmitHandler, useFormSettings } from '@/forms/form/formSettings';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface FormButtonsProps extends ViewProps {
  readonly submitText?: string;
  readonly cancelText?: string;
  /** Given the values once everything holds; the button waits for it. */
  readonly onSubmit?: SubmitHandler;
  readonly onCancel?: () => void;
  readonly showSubmit?: boolean;
  readonly showCancel?: boolean;
  readonly isSubmitting?: boolean;
  readonly reverseOrder?: boolean;
  readonly submitButtonProps?: Partial<OrvikButtonProps>;
  readonly cancelButtonProps?: Partial<OrvikButtonProps>;
}

export function FormButtons({
  submitText,
  cancelText,
  onSubmit,
  onCancel,
  showSubmit = true,
  showCancel = onCancel !== undefined,
  isSubmitting = false,
  reverseOrder = false,
  submitButtonProps,
  cancelButtonProps,
  style,
  ...rest
}: FormButtonsProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const form = useFormScope()?.form;
  const { submit, registerSubmitHandler } = useFormSettings();

  useEffect(() => {
    registerSubmitHandler?.(onSubmit ?? null);
    return () => registerSubmitHandler?.(null);
  }, [registerSubmitHandler, onSubmit]);

  const cancel = () => {
    form?.reset();
    onCancel?.();
  };
  // The button ignores further taps until this is done: nobody registers or pays twice.
  const send = async () => {
    const result = await submit?.();
    if (result?.success) await onSubmit?.(result.data);
  };

  return (
    <View
      {...rest}
      style={[
        styles.bar,
        { marginTop: spacing.xl, gap: spacing.md, flexDirection: reverseOrder ? 'row-reverse' : 'row' },
        style,
      ]}
    >
      {showCancel ? (
        <OrvikButton
          color="secondary"
          title={cancelText ?? t('buttons.cancel')}
          disabled={isSubmitting}
          onPress={cancel}
          {...cancelButtonProps}
          style={[styles.button, cancelButtonProps?.style]}
        />
      ) : null}
      {showSubmit ? (
        <OrvikButton
          title={submitText ?? t('buttons.submit')}
          disabled={isSubmitting}
          loading={isSubmitting ? {} : undefined}
          onPress={send}
          {...submitButtonProps}
          style={[styles.button, submitButtonProps?.style]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { justifyContent: 'space-between' },
  button: { flex: 1 },
});
