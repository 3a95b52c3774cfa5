/** The parts of a name, and the order in which the person goes by them. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { asText, isObject, type PlainObject } from '@/core/util/objects';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { useFormScope } from '@/forms/form/formScope';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { FormSection } from '@/forms/layout/FormSection';
import { getDisplayName, nameOrderOf } from '@/settings/person/names';
import type { ProfileName } from '@/settings/person/profile';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const ORDERS = ['givenfamily', 'familygiven', 'given', 'family'];
/**
 * Only the given name must be filled in; family name and alias may stay empty. The alias limit of
 * 32 is repeated on its input below, so keep both numbers equal.
 */
const SCHEMA: JsonSchema = {
  type: 'object',
  properties: {
    givenName: { type: 'string', format: 'name', minLength: 1 },
    familyName: { type: 'string', format: 'name' },
    alias: { type: 'string', maxLength: 32 },
  },
  required: ['givenName'],
};

/** Single parts of the name win over those of `value`. */
interface EditNameParams extends Partial<ProfileName> {
  /**
   * Typed as unknown because it comes from navigation parameters: it is used only if it is an
   * object, and is otherwise passed over.
   */
  readonly value?: unknown;
  /** Of the form that opened the screen; others give `onSave`. */
  readonly onSuccess?: (name: ProfileName) => unknown;
  /**
   * Called only when `onSuccess` is absent. If both are given, this one is left out.
   */
  readonly onSave?: (name: ProfileName) => unknown;
}

/**
 * Gives a string in every case. Something that is not an object, or a part without text, becomes
 * '', and blanks at the ends go: " Lim " becomes "Lim" and " " becomes ''.
 */
const textIn = (values: unknown, name: string): string =>
  (isObject(values) ? asText(values[name]) : undefined)?.trim() ?? '';

/**
 * Used on the way in, for the defaults, and on the way out, for the result, so both have the same
 * shape. The order is worked out from the trimmed names, so a family name of blanks counts as none
 * when it is decided.
 */
function nameOf(values: unknown): ProfileName {
  const names = { givenName: textIn(values, 'givenName'), familyName: textIn(values, 'familyName') };
  const nameOrder = nameOrderOf({ ...names, nameOrder: textIn(values, 'nameOrder') });
  return { ...names, alias: textIn(values, 'alias'), nameOrder };
}

export function EditNameScreen() {
  const { value, onSuccess, onSave, ...parts }: EditNameParams = useRoute().params ?? {};
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const form = useRef<FormHandle>(null);
  const initial = useRef<ProfileName>(null);
  // Built at the first render and then kept, so later parameters can't replace what is being
  // edited. The single parts are spread last and so win over `value`; if that is no object,
  // `false` is spread, which adds nothing.
  initial.current ??= nameOf({ ...(isObject(value) && value), ...parts });
  useScreenBackHandler();

  // A form that doesn't validate, or isn't mounted yet, stops here and the screen stays open.
  // Otherwise the name is handed over before going back, and its receiver isn't waited for: a
  // promise that it returns doesn't hold the screen. `canGoBack` covers a screen opened as the
  // first one, which stays where it is.
  const save = async () => {
    const result = await form.current?.submit();
    if (!result?.success) return;
    (onSuccess ?? onSave)?.(nameOf(result.data));
    if (navigation.canGoBack()) navigation.goBack();
  };
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <Header
        kind="over"
        title={t('me.editName')}
        action={{ title: t('buttons.save'), titleStyle: styles.main, onPress: save }}
      />
      <FormScrollView contentContainerStyle={{ padding: spacing.xl }}>
        <Form
          formRef={form}
          schema={SCHEMA}
          defaultValues={{ ...initial.current } satisfies PlainObject}
          formOptions={{ mode: 'onBlur' }}
          validationPlacement="inline"
        >
          <FormContent firstOrder={initial.current.nameOrder} />
        </Form>
      </FormScrollView>
    </View>
  );
}

/** The choices are the name itself, as it is typed. */
function FormContent({ firstOrder }: { readonly firstOrder: string }) {
  const control = useFormScope()?.form.control;
  // Watching the three fields redraws this part on each change, which keeps the labels of the
  // order choices in step with the typing.
  const [givenName, familyName, alias] = useWatch({ control, name: ['givenName', 'familyName', 'alias'] });
  const parts = { givenName: asText(givenName), familyName: asText(familyName), alias: asText(alias) };
  // People of other versions go by their nickname alone, for instance.
  const orders = ORDERS.includes(firstOrder) ? ORDERS : [firstOrder, ...ORDERS];
  // The value is the order and the label is the name as written in that order. An unknown first
  // order has been put in front, which makes five choices out of four, so the person's present
  // setting stays selectable and isn't lost on saving.
  const toggles = orders.map((nameOrder) => ({ value: nameOrder, label: getDisplayName({ ...parts, nameOrder }) }));
  return (
    <FormSection>
      <OrvikField
        name="givenName"
        label="i18n:form.givenName"
        autoFocus
        autoCapitalize="words"
        autoComplete="given-name"
      />
      <OrvikField name="familyName" label="i18n:form.familyName" autoCapitalize="words" autoComplete="family-name" />
      <OrvikField name="alias" label="i18n:form.alias" autoCapitalize="words" maxLength={32} />
      <OrvikField
        name="nameOrder"
        type={InputType.TOGGLE}
        label="i18n:form.displayAs"
        inputConfigs={{
          toggleConfig: { toggles, toggleButton: { icon: { name: 'name-switch', type: 'tesvo' }, size: 'md' } },
        }}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 }, main: { fontWeight: '700' } });
