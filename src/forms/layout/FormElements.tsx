/** The elements of a form's view: fields, sections, rows and lists, to any depth. */
import type { ReactNode } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { isObject } from '@/core/util/objects';
import {
  type ArrayConfig,
  type ArrayElement,
  type FieldElement,
  isArrayElement,
  isFieldElement,
  isGroupElement,
} from '@/forms/definition/processFormDefinition';
import { OrvikField } from '@/forms/fields/OrvikField';
import { useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import { type TranslateLabel, useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { type AddItem, FormArray } from './FormArray';
import { FormRow } from './FormRow';
import { FormSection } from './FormSection';

const log = logger('DynamicForm');

export type ArrayHandlers = Readonly<Partial<Record<string, AddItem>>>;

interface FormElementsProps {
  readonly elements: readonly unknown[];
  readonly arrayHandlers?: ArrayHandlers;
}

interface Place {
  readonly arrayHandlers?: ArrayHandlers;
  readonly translateLabel: TranslateLabel;
  /** The row of a list, "phones.2": it begins the names of its fields. */
  readonly row?: string;
}

export function FormElements({ elements, arrayHandlers }: FormElementsProps) {
  const translateLabel = useLabelTranslator();
  return drawElements(elements, { arrayHandlers, translateLabel });
}

/** Not a component for each: sections and rows look at the fields that they hold. */
const drawElements = (elements: readonly unknown[], place: Place): ReactNode[] =>
  elements.map((element, index) => drawElement(element, index, place));

function drawElement(element: unknown, index: number, place: Place): ReactNode {
  const { translateLabel, row } = place;
  if (isFieldElement(element)) {
    const name = row ? `${row}.${element.name}` : element.name;
    return drawField({ ...element, name }, translateLabel);
  }
  if (isGroupElement(element)) {
    const { renderType, title, description, styles: own } = element;
    const children = drawElements(element.elements, place);
    const parts = isObject(own) ? own : undefined;
    const key = `${renderType}-${index}`;
    if (renderType === 'row') {
      return (
        <FormRow key={key} styles={parts}>
          {children}
        </FormRow>
      );
    }
    return (
      <FormSection key={key} title={translateLabel(title)} description={translateLabel(description)} styles={parts}>
        {children}
      </FormSection>
    );
  }
  if (isArrayElement(element)) {
    const own = element.name || `array-${index}`;
    const name = row ? `${row}.${own}` : own;
    const onAddItem = place.arrayHandlers?.[own] ?? element.arrayConfig.onAddItem;
    return <ElementArray key={name} {...element} name={name} onAddItem={onAddItem} place={place} />;
  }
  log.warn('Unknown element type:', { element });
  return null;
}

/** The field puts its label into words itself. */
function drawField(
  { renderType: _, rule: __, hint, placeholder, ...field }: FieldElement,
  translateLabel: TranslateLabel,
) {
  return (
    <OrvikField
      key={field.name}
      {...field}
      hint={translateLabel(hint)}
      placeholder={translateLabel(placeholder) || undefined}
    />
  );
}

interface ElementArrayProps extends ArrayElement {
  readonly name: string;
  readonly onAddItem?: AddItem;
  readonly place: Place;
}

function ElementArray({ name, title, elements, arrayConfig, onAddItem, style, place }: ElementArrayProps) {
  const { translateLabel } = place;
  const { minItems, maxItems, defaultValue, addButtonLabel, template } = arrayConfig;
  return (
    <FormArray
      name={name}
      label={translateLabel(title)}
      minItems={minItems}
      maxItems={maxItems}
      defaultValue={defaultValue}
      onAddItem={onAddItem}
      addButton={{ title: translateLabel(addButtonLabel) || undefined }}
      style={isObject(style) ? style : undefined}
      renderItem={(_, index, remove, _append, _canAdd, canRemove) => (
        <ArrayRow path={`${name}.${index}`} config={arrayConfig} canRemove={canRemove} onRemove={remove}>
          {template
            ? template(index).map((field) => (isFieldElement(field) ? drawField(field, translateLabel) : null))
            : drawElements(elements, { ...place, row: `${name}.${index}` })}
        </ArrayRow>
      )}
    />
  );
}

interface ArrayRowProps {
  readonly path: string;
  readonly config: ArrayConfig;
  readonly canRemove: boolean;
  readonly onRemove: () => void;
  readonly children: ReactNode;
}

function ArrayRow({
  path,
  config: { canDelete, showDeleteButton = true },
  canRemove,
  onRemove,
  children,
}: ArrayRowProps) {
  const { t } = useTranslation();
  const { mode } = useFormSettings();
  const control = useFormScope()?.form.control;
  const value: unknown = useWatch({ control, name: `${path}.${canDelete?.key}`, disabled: !canDelete });
  if (!showDeleteButton || mode === 'view') return children;

  const isKept = canDelete?.notIn ? canDelete.notIn.includes(value) : canDelete?.in && !canDelete.in.includes(value);
  const isRemovable = canRemove && !isKept;
  return (
    <View style={styles.row}>
      <IconButton
        variant="clear"
        color="error"
        size="sm"
        icon={{ name: 'trash-o', type: 'tesvo' }}
        accessibilityLabel={t('form.removeRow')}
        disabled={!isRemovable}
        // It keeps its place, so that the rows stay aligned.
        aria-hidden={!isRemovable}
        style={isRemovable ? undefined : styles.unseen}
        onPress={onRemove}
      />
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  content: { flex: 1 },
  unseen: { opacity: 0 },
});
