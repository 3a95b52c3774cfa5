/** A list of rows that the person adds to and takes from, such as phone numbers. */
import { Fragment, type ReactNode, useCallback, useMemo } from 'react';
import { type GestureResponderEvent, StyleSheet, View, type ViewProps } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getArrayLabelFontSize } from '@/forms/fields/look/typography';
import { type FormScope, useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import type { FormStyles } from '@/forms/form/formStyles';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FormArrayProvider } from './formArrayContext';
import { useFormRows } from './useFormRows';

export type AddItem = (append: (item: unknown) => void) => void;

interface FormArrayProps extends Omit<ViewProps, 'children'> {
  readonly name: string;
  readonly label?: string;
  readonly labelProps?: OrvikTextProps;
  readonly minItems?: number;
  readonly maxItems?: number;
  /** What a new row holds. */
  readonly defaultValue?: unknown;
  /** What it gives wins over `defaultValue`. */
  readonly getDefaultValue?: () => unknown;
  readonly addButton?: Partial<OrvikButtonProps>;
  /** Adds what it wants when it wants, for example once a picker has closed. */
  readonly onAddItem?: AddItem;
  readonly renderItem: (
    item: unknown,
    index: number,
    remove: () => void,
    append: () => void,
    canAdd: boolean,
    canRemove: boolean,
  ) => ReactNode;
  readonly styles?: FormStyles['array'];
}

export function FormArray(props: FormArrayProps) {
  const form = useFormScope()?.form;
  if (!form) throw new Error('FormArray must be used within a Form component');
  return <Rows {...props} form={form} />;
}

const ADD_ICON = { name: 'add-card', type: 'tesvo' };
const NEW_ROW = {};

function Rows({
  form,
  name,
  label,
  labelProps,
  minItems = 0,
  maxItems = Number.POSITIVE_INFINITY,
  defaultValue = NEW_ROW,
  getDefaultValue,
  addButton,
  onAddItem,
  renderItem,
  styles: own,
  style,
  ...rest
}: FormArrayProps & Pick<FormScope, 'form'>) {
  const { mode, variant, styles: formStyles } = useFormSettings();
  const formWide = formStyles?.array;
  const { spacing, fontSize } = useTheme();
  const { t } = useTranslation();
  const { keys, append, remove } = useFormRows(form, name);
  const canAdd = keys.length < maxItems;
  const canRemove = keys.length > minItems;
  const context = useMemo(() => ({ arrayName: name, remove }), [name, remove]);

  const appendNew = useCallback(
    () => append(getDefaultValue?.() ?? defaultValue),
    [append, getDefaultValue, defaultValue],
  );
  const add = (event: GestureResponderEvent) => {
    addButton?.onPress?.(event);
    if (onAddItem) onAddItem(append);
    else appendNew();
  };

  const line = variant === 'material' && { marginHorizontal: spacing.md };
  return (
    <FormArrayProvider value={context}>
      <View {...rest} style={[{ paddingVertical: spacing.sm }, formWide?.wrapper, own?.wrapper, style]}>
        {label ? (
          <OrvikText
            color="tertiary"
            size={getArrayLabelFontSize(fontSize, variant)}
            {...labelProps}
            style={[{ paddingHorizontal: spacing.md }, formWide?.label, own?.label, labelProps?.style]}
          >
            {label}
          </OrvikText>
        ) : null}
        <View style={[formWide?.container, own?.container]}>
          {keys.map((key, index) => (
            <Fragment key={key}>
              {index > 0 ? (
                <Divider style={[line, formStyles?.section?.divider, formWide?.divider, own?.divider]} />
              ) : null}
              {renderItem(form.getValues(`${name}.${index}`), index, () => remove(index), appendNew, canAdd, canRemove)}
            </Fragment>
          ))}
        </View>
        {mode === 'edit' && canAdd ? (
          <OrvikButton
            variant="clear"
            color="brand"
            accessibilityLabel={addButton?.title ?? t('buttons.add')}
            {...addButton}
            icon={{ ...ADD_ICON, ...addButton?.icon, style: [{ marginRight: spacing.xs }, addButton?.icon?.style] }}
            onPress={add}
            style={[styles.add, { paddingHorizontal: spacing.md }, addButton?.style]}
          />
        ) : null}
      </View>
    </FormArrayProvider>
  );
}

const styles = StyleSheet.create({ add: { alignSelf: 'flex-start' } });
