/** Lists what is wrong with the fields of a form or a section, one line a message. */

import { useFormState, useWatch } from 'react-hook-form';
import type { StyleProp, TextStyle } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getText, getValue, isObject } from '@/core/util/objects';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { resolveValidationMessage, type ValidationMessages } from '@/forms/validation/messages';
import { WARNINGS_KEY } from '@/forms/values/formValues';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type FormScope, useFormScope } from './formScope';
import { useFormSettings } from './formSettings';

type Severity = 'error' | 'warning';

interface FormValidationProps {
  /** Only these fields, in this order. */
  readonly scope?: readonly string[];
  readonly title?: string;
  readonly maxItems?: number;
  readonly validationMessages?: ValidationMessages;
  readonly style?: StyleProp<TextStyle>;
  readonly titleStyle?: StyleProp<TextStyle>;
  readonly itemStyle?: StyleProp<TextStyle>;
}

/** The fields with an error, "phones.1.number" inside a list. */
function collectErrorPaths(errors: unknown, path = ''): string[] {
  if (typeof errors !== 'object' || errors === null) return [];
  if (typeof Reflect.get(errors, 'message') === 'string') return [path];
  return (
    Object.entries(errors)
      // The input itself, which the form library keeps beside its message.
      .filter(([key]) => key !== 'ref')
      .flatMap(([key, value]) => collectErrorPaths(value, path ? `${path}.${key}` : key))
  );
}

interface Line {
  readonly severity: Severity;
  readonly text: string;
  readonly names: string[];
}

/** Fields with the same message share a line. */
function toLines(entries: ReadonlyArray<{ name: string; severity: Severity; text: string }>): Line[] {
  const lines = new Map<string, Line>();
  for (const { name, severity, text } of entries) {
    const line = lines.get(severity + text) ?? { severity, text, names: [] };
    line.names.push(name);
    lines.set(severity + text, line);
  }
  return [...lines.values()];
}

export function FormValidation(props: FormValidationProps) {
  const form = useFormScope()?.form;
  return form ? <Summary {...props} form={form} /> : null;
}

function Summary({
  form,
  scope = [],
  title,
  maxItems,
  validationMessages,
  style,
  titleStyle,
  itemStyle,
}: FormValidationProps & Pick<FormScope, 'form'>) {
  const { errors } = useFormState({ control: form.control });
  const warnings = useWatch({ control: form.control, name: WARNINGS_KEY });
  const { styles: formStyles, fieldMetadata } = useFormSettings();
  const { spacing } = useTheme();
  const translateLabel = useLabelTranslator();
  const { t } = useTranslation();

  const warned = isObject(warnings) ? warnings : {};
  const names = scope.length ? scope : [...new Set([...collectErrorPaths(errors), ...Object.keys(warned)])];
  const entries = names.flatMap((name) => {
    const error = getText(getValue(errors, name), 'message');
    const message = error || getText(warned[name], 'message');
    const text = resolveValidationMessage(message, validationMessages, translateLabel);
    return text ? [{ name, text, severity: error ? ('error' as const) : ('warning' as const) }] : [];
  });
  if (entries.length === 0) return null;

  const own = formStyles?.validation;
  const labelOf = (name: string): string => translateLabel(fieldMetadata?.get(name)?.label) || name;
  const lines = toLines(entries.slice(0, maxItems)).map(({ severity, text, names: fields }) => ({
    severity,
    text: t('common.labelled', { label: fields.map(labelOf).join(t('common.listSeparator')), text }),
  }));
  return (
    <Announced
      words={listTexts(title, ...lines.map(({ text }) => text))}
      style={[{ marginTop: spacing.sm, paddingHorizontal: spacing.xl }, own?.container, style]}
    >
      {title ? <OrvikText style={[own?.title, titleStyle]}>{title}</OrvikText> : null}
      {lines.map(({ severity, text }) => (
        <OrvikText
          key={severity + text}
          size="caption1"
          color={severity}
          style={[own?.item, itemStyle, severity === 'warning' && own?.itemWarning]}
        >
          {text}
        </OrvikText>
      ))}
    </Announced>
  );
}
