/** A field that folds to its label and what was chosen. */
import type { ReactNode, Ref } from 'react';
import { View } from 'react-native';
import type { InputHandle } from '@/forms/inputs/kit/contract';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { formatFieldValue } from '@/forms/values/formatValue';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Accordion } from './Accordion';
import { FieldAccordionHeader, type FieldAccordionHeaderProps } from './FieldAccordionHeader';
import type { FieldProps } from './fieldProps';
import type { ComputedFieldStyles } from './look/useFieldStyles';

interface FoldingFieldProps
  extends Omit<FieldAccordionHeaderProps, 'summary' | 'isMultiSelect' | 'styles'>,
    Pick<FieldProps, 'type' | 'value' | 'inputConfigs' | 'maxLength' | 'bounce'> {
  readonly ref: Ref<View>;
  readonly getInput: () => InputHandle | null;
  readonly styles: ComputedFieldStyles;
  /** Hint and message; they keep their own distance from the edge. */
  readonly notes: ReactNode;
  readonly children: ReactNode;
}

export function FoldingField({
  ref,
  type = InputType.TEXT,
  value,
  inputConfigs,
  maxLength,
  bounce,
  getInput,
  styles: { field, overrides },
  notes,
  children,
  ...header
}: FoldingFieldProps) {
  const translateLabel = useLabelTranslator();
  const { spacing } = useTheme();
  const { isComplete, isExpanded } = header;
  const summary =
    formatFieldValue(type, value, { inputConfigs, translateLabel }) || getInput()?.format().formattedValue;
  const completed = isComplete && !isExpanded ? overrides.accordionWrapperCompleted : undefined;
  return (
    <View ref={ref} style={[field.wrapper, overrides.accordionWrapper, completed]}>
      <Accordion
        isExpanded={isExpanded}
        bounce={bounce}
        header={
          <FieldAccordionHeader
            {...header}
            summary={summary ?? ''}
            isMultiSelect={Array.isArray(value) && maxLength !== 1}
            styles={overrides}
          />
        }
      >
        <View style={{ paddingHorizontal: spacing.md, paddingVertical: spacing.sm }}>{children}</View>
        {notes}
      </Accordion>
    </View>
  );
}
