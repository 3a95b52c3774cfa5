/** The choices for one piece of a product, under its picture. One group is open at a time. */
import { type ReactNode, type Ref, useEffect, useRef } from 'react';
import { useFormState, useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView, useRevealInScroll } from '@/forms/form/FormScrollView';
import { useFormScope } from '@/forms/form/formScope';
import type { FormStyles } from '@/forms/form/formStyles';
import type { DynamicListConfig } from '@/forms/inputs/kit/inputConfigs';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { FormSection } from '@/forms/layout/FormSection';
import { useWindowSize } from '@/platform/windowSize';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Theme } from '@/shared/ui/theme/theme';
import type { ConfigField } from './rules/fields';

/** Of the window. */
const IMAGE_HEIGHT = 0.32;
const MOST_WIDTH = 480;
const CHECKS = { mode: 'onChange' } as const;
/** A form that has just been drawn counts as wrong until it was checked, and may be gone again by then. */
const UNTIL_CHECKED_MS = 100;

export type ConfigureNested = NonNullable<DynamicListConfig['onConfigureNested']>;

interface ConfigFormProps {
  readonly ref?: Ref<FormHandle>;
  readonly fields: readonly ConfigField[];
  /** Read once. */
  readonly defaultValues: PlainObject;
  readonly imageUrl?: string;
  /** Which of several pieces it is: "2/3". */
  readonly place?: string;
  readonly onValuesChange: (values: PlainObject) => void;
  readonly onValidityChange: (isValid: boolean) => void;
  readonly onConfigureNested: ConfigureNested;
}

const createFormStyles = ({ colors, borderRadius, borderWidth, fontSize }: Theme): FormStyles => ({
  form: { flex: 1 },
  fieldStyles: {
    accordionWrapper: {
      backgroundColor: colors.background.grouped,
      borderRadius: borderRadius.md,
      borderWidth: borderWidth.xxs,
      borderColor: 'transparent',
    },
    accordionWrapperCompleted: { borderColor: applyOpacity(colors.semantic.info.main, 0.6) },
    accordionSummary: { color: colors.text.primary },
    label: { fontSize: fontSize.body2, color: colors.text.primary },
    labelTip: { fontSize: fontSize.caption1 },
    inputStyles: { optionTag: { fontWeight: 'bold' } },
  },
});

export function ConfigForm({ ref, defaultValues, ...content }: ConfigFormProps) {
  const theme = useTheme();
  return (
    <Form
      formRef={ref}
      defaultValues={defaultValues}
      formOptions={CHECKS}
      variant="traditional"
      styles={createFormStyles(theme)}
    >
      <FormScrollView showsVerticalScrollIndicator={false} nestedScrollEnabled style={styles.fill}>
        <Content {...content} />
      </FormScrollView>
    </Form>
  );
}

/** Tells whoever shows the form what it holds; drawn by itself, so that nothing else is drawn for it. */
function FormReporter({
  onValuesChange,
  onValidityChange,
}: Pick<ConfigFormProps, 'onValuesChange' | 'onValidityChange'>): null {
  const form = useFormScope()?.form;
  const values = useWatch({ control: form?.control });
  const { isValid } = useFormState({ control: form?.control });
  const latest = useRef({ onValuesChange, onValidityChange });
  useEffect(() => {
    latest.current = { onValuesChange, onValidityChange };
  });
  useEffect(() => latest.current.onValuesChange(values), [values]);
  useEffect(() => {
    const tell = () => latest.current.onValidityChange(isValid);
    if (isValid) return tell();
    const timer = setTimeout(tell, UNTIL_CHECKED_MS);
    return () => clearTimeout(timer);
  }, [isValid]);
  return null;
}

export const withNested = (field: ConfigField, onConfigureNested: ConfigureNested): ConfigField['inputConfigs'] => {
  const list = field.inputConfigs?.dynamicListConfig;
  return list ? { dynamicListConfig: { ...list, onConfigureNested } } : field.inputConfigs;
};

function Content({
  fields,
  imageUrl,
  place,
  onConfigureNested,
  ...reports
}: Omit<ConfigFormProps, 'ref' | 'defaultValues'>) {
  const { colors, spacing } = useTheme();
  const boxes = useRef(new Map<string, View | null>()).current;
  const showField = useShowInScroll();
  return (
    <View style={[styles.column, { paddingHorizontal: spacing.xl, paddingVertical: spacing.md, gap: spacing.lg }]}>
      <FormReporter {...reports} />
      {imageUrl ? <Picture url={imageUrl} place={place} /> : null}
      <FormSection
        accordion
        validationPlacement="inline"
        onAccordionExpandedChange={(name) => showField(boxes.get(name))}
      >
        {fields.map((field) => {
          const { key, labelTipVariant, isMainOptionsBundle: _main, ...props } = field;
          const isText = field.type === InputType.TEXTAREA;
          return (
            <View key={key} ref={(box) => void boxes.set(key, box)}>
              <OrvikField
                {...props}
                name={key}
                inputConfigs={withNested(field, onConfigureNested)}
                collapsible={!isText}
                compactWhenValid={!isText}
                bounce
                styles={
                  labelTipVariant ? { labelTip: { color: resolveTextColor(colors, 'error'), opacity: 1 } } : undefined
                }
              />
            </View>
          );
        })}
      </FormSection>
    </View>
  );
}

/** Scrolls to what has opened, once it has its height, unless all of it is in sight. */
function useShowInScroll(): (box: View | null | undefined) => void {
  const reveal = useRevealInScroll();
  const { height: windowHeight } = useWindowSize();
  const { size, spacing } = useTheme();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return (box) => {
    clearTimeout(timer.current);
    const show = () =>
      box?.measureInWindow((_x, top, _width, height) => {
        const isInSight = top >= size.headerBar && top + height <= windowHeight - size.m72 - spacing.xl;
        if (!isInSight) reveal?.(box);
      });
    timer.current = setTimeout(show, DURATION_STANDARD);
  };
}

function Picture({ url, place }: { readonly url: string; readonly place?: string }): ReactNode {
  const { height } = useWindowSize();
  const { borderRadius, spacing, colors } = useTheme();
  return (
    <View style={[styles.picture, { height: height * IMAGE_HEIGHT, borderRadius: borderRadius.md }]}>
      <CachedImage
        source={{ uri: url }}
        cacheProfile="web"
        placeholder={IMAGES.CARD_DEFAULT}
        resizeMode="cover"
        accessible={false}
        style={styles.filling}
      />
      {place ? (
        <View
          style={[
            styles.place,
            {
              left: spacing.sm,
              bottom: spacing.sm,
              paddingHorizontal: spacing.sm,
              paddingVertical: spacing.xxs,
              borderRadius: borderRadius.sm,
              backgroundColor: colors.background.primary,
            },
          ]}
        >
          <OrvikText size="caption1" weight="bold">
            {place}
          </OrvikText>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: '100%', maxWidth: MOST_WIDTH, alignSelf: 'center' },
  picture: { overflow: 'hidden' },
  filling: { width: '100%', height: '100%' },
  place: { position: 'absolute' },
});
