/** What the brand is told from the person's profile, as lines to read. */
import type { PlainObject } from '@/core/util/objects';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { isFieldElement, processFormDefinition } from '@/forms/definition/processFormDefinition';
import { findInViewElements, getViewFieldName } from '@/forms/definition/viewElements';
import type { TranslateLabel } from '@/forms/labels/useLabelTranslator';
import { formatFieldValue } from '@/forms/values/formatValue';

export interface SharedField {
  readonly key: string;
  readonly label: string;
  readonly value: string;
}

interface SharedProfile {
  readonly definition: FormDefinition;
  readonly keys: ReadonlySet<string>;
  readonly values: PlainObject;
  readonly displayName: string;
}

/** Both names make one line. What has no text to show is left out. */
export function describeSharedFields(
  { definition, keys, values, displayName }: SharedProfile,
  translateLabel: TranslateLabel,
): SharedField[] {
  const hasFullName = keys.has('givenName') && keys.has('familyName');
  const describe = (key: string): SharedField => {
    if (hasFullName && key === 'givenName') {
      return { key, label: translateLabel('i18n:form.name'), value: displayName };
    }
    const own = findInViewElements(definition.view?.elements ?? [], (element) => getViewFieldName(element) === key);
    const { view } = processFormDefinition({ schema: definition.schema, view: { elements: [own ?? key] } });
    const [field] = view.elements.filter(isFieldElement);
    const value = field ? formatFieldValue(field.type, values[key], { ...field, translateLabel }) : '';
    return { key, label: translateLabel(field?.label) || key, value };
  };
  return [...keys]
    .filter((key) => !(hasFullName && key === 'familyName'))
    .map(describe)
    .filter(({ value }) => value !== '');
}
