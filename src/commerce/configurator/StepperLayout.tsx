/**
 * One group of choices at a time, for products with many of them. Who has chosen is led on after a moment,
 * until each group was seen once.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useFormState, useWatch } from 'react-hook-form';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlainObject } from '@/core/util/objects';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import { useFormScope } from '@/forms/form/formScope';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { useWindowSize } from '@/platform/windowSize';
import { Header } from '@/shared/ui/headers/Header';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type ConfigureNested, withNested } from './ConfigForm';
import type { LayoutProps } from './layout';
import type { ConfigField } from './rules/fields';
import { StepperFooter, StepperHeader, StepperProvider, useStepperContext } from './Stepper';
import { isStepFilled } from './steps';

/**
 * Validation runs at each change and not just on submit, so the errors that Choices reads keep up
 * with what is being chosen.
 */
const CHECKS = { mode: 'onChange' } as const;
/** Long enough to change one's mind, or to choose a second one. */
const LEAD_ON_MS = 2000;
/** Pages on each side of the one in front. */
const NEARBY = 2;
/**
 * Critical damping would be 2 · √(200 · 1) ≈ 28.3, so 26 lets a page arrive quickly with hardly
 * any overshoot.
 */
const TURNING = { damping: 26, stiffness: 200, mass: 1 } as const;
const LINE = 1.4;

/**
 * The order of nesting matters: Form stands outside because Choices finds the form through
 * useFormScope, and StepperProvider stands between them because Choices also reads the steps.
 */
export function StepperLayout({ title, initialValues, onCancel, ...rest }: LayoutProps) {
  const { colors } = useTheme();
  return (
    <View style={{ backgroundColor: colors.background.primary }}>
      <Header kind="sheet" title={title} onLeave={onCancel} />
      <Form defaultValues={initialValues} formOptions={CHECKS} variant="traditional" validationPlacement="form">
        <Steps {...rest} />
      </Form>
    </View>
  );
}

type StepsProps = Omit<LayoutProps, 'title' | 'initialValues' | 'onCancel'>;

function Steps({ initialStep, ...rest }: StepsProps) {
  const { fields } = rest;
  const translateLabel = useLabelTranslator();
  const steps = useMemo(
    () => fields.map(({ key, label, required = false }) => ({ key, title: translateLabel(label), required })),
    [fields, translateLabel],
  );
  return (
    <StepperProvider steps={steps} initialStep={initialStep}>
      <Choices {...rest} />
    </StepperProvider>
  );
}

function Choices({ fields, submitText, formatPrice, onSubmit, onConfigureNested }: Omit<StepsProps, 'initialStep'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const form = useFormScope()?.form;
  const values: PlainObject = useWatch({ control: form?.control });
  const { errors } = useFormState({ control: form?.control });
  const { steps, activeIndex: active, goToStep, isCompleted, markCompleted, ...stepper } = useStepperContext();
  const [isNestedOpen, setNestedOpen] = useState(false);
  // Before anybody sees the steps.
  useLayoutEffect(() => {
    // Without a dependency list this runs after each render, so marking a step the way it is
    // already marked must not cause another render, or the two would chase each other without end.
    // A group counts as completed when it is filled and has no error; either alone won't do.
    for (const field of fields) markCompleted(field.key, isStepFilled(field, values[field.key]) && !errors[field.key]);
  });
  // While a nested choice is open the group isn't ready, so the page doesn't turn behind it.
  const isReady = !isNestedOpen && isCompleted(fields[active]?.key ?? '');
  useLeadOn({ fields, active, values, isReady, setActive: goToStep });

  const configureNested: ConfigureNested = async (request) => {
    setNestedOpen(true);
    try {
      // The await matters: without it the finally block would run while the nested choice is still
      // open. A choice that fails passes through there too, so leading on doesn't stay switched
      // off.
      return await onConfigureNested(request);
    } finally {
      setNestedOpen(false);
    }
  };
  // Validates the whole form, also groups nobody turned to, and hands over a list of one, as this
  // layout keeps a single set of choices.
  const submit = async () => {
    if (form && (await form.trigger())) onSubmit([form.getValues()]);
  };
  // Answers a press on the disabled button: turns to the first required group that is incomplete,
  // then names it in a toast.
  const showMissing = () => {
    const missing = stepper.firstIncompleteRequiredIndex;
    goToStep(missing);
    const category = steps[missing]?.title ?? '';
    return showErrorToast(t('configurator.pleaseComplete', { category }), { tag: 'configurator-error' });
  };
  return (
    <View style={{ paddingBottom: getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]), gap: spacing.md }}>
      <StepperHeader />
      <Pages {...{ fields, active }} onConfigureNested={configureNested} />
      <StepperFooter
        hideNavigation
        confirmText={[submitText, formatPrice([values])].filter(Boolean).join(' · ')}
        onConfirm={submit}
        onDisabledPress={showMissing}
      />
    </View>
  );
}

interface Leading {
  readonly fields: readonly ConfigField[];
  readonly active: number;
  readonly values: PlainObject;
  readonly isReady: boolean;
  /**
   * A dependency of the effect in useLeadOn, so it should keep its identity between renders; a new
   * function each time would start the wait over.
   */
  readonly setActive: (index: number) => void;
}

/** A choice made here, and not one that was there already, leads to the next group. */
function useLeadOn({ fields, active, values, isReady, setActive }: Leading): void {
  const key = fields[active]?.key ?? '';
  // Compared as text, so a new object with the same content doesn't count as a new choice. A
  // missing value becomes 'null'.
  const choice = JSON.stringify(values[key] ?? null);
  // The first group counts as seen from the start, also where the layout opens at a later one.
  const seen = useRef(new Set([0]));
  const atArrival = useRef({ active: -1, choice: '' });
  useEffect(() => {
    // Arriving records the choice that is already there and sets no timer; it takes a choice that
    // differs from it to start one. No group has index -1, so the first run is an arrival too.
    if (atArrival.current.active !== active) {
      atArrival.current = { active, choice };
      seen.current.add(active);
      return;
    }
    const hasSeenAll = seen.current.size >= fields.length;
    // A choice taken back to what it was at arrival also ends here, the cleanup having cleared its
    // timer by then. The last group has no next one to lead to.
    if (!isReady || hasSeenAll || active >= fields.length - 1 || atArrival.current.choice === choice) return;
    // Another choice within the wait starts it over: chosen at 0 s and again at 1.5 s, the page
    // turns at 3.5 s.
    const timer = setTimeout(() => setActive(active + 1), LEAD_ON_MS);
    return () => clearTimeout(timer);
  }, [active, choice, isReady, fields.length, setActive]);
}

interface PagesProps {
  readonly fields: readonly ConfigField[];
  readonly active: number;
  readonly onConfigureNested: ConfigureNested;
}

/** Each as high as the highest, so that the sheet keeps its height. */
function Pages({ fields, active, onConfigureNested }: PagesProps) {
  const translateLabel = useLabelTranslator();
  const theme = useTheme();
  const { colors, spacing, size, fontSize } = theme;
  const { width } = useWindowSize();
  // Starts at the page in front, so opening at a later step shows no sliding: index 2 at a width
  // of 400 gives -800.
  const offset = useSharedValue(-active * width);
  useEffect(() => {
    offset.value = withSpring(-active * width, TURNING);
  }, [active, width, offset]);
  const slide = useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }));
  const lines = (font: number, count: number) => Math.ceil(font * LINE) * count;
  const hasPictures = fields.some(({ inputConfigs }) =>
    inputConfigs?.dynamicListConfig?.options?.some(({ image }) => image),
  );
  const texts = lines(fontSize.body1, 2) + lines(fontSize.caption1, 2) + lines(fontSize.caption2, 1);
  const card = (hasPictures ? size.m96 : 0) + 3 * spacing.md + texts;
  // Reckoned and not measured, so a change to the card's texts or gaps has to be repeated here.
  // Content that turns out higher can still be scrolled within its page.
  const height = card + 4 * spacing.md + lines(fontSize.body1, 1) + spacing.xs;

  const draw = useCallback(
    (field: ConfigField) => {
      const { key, label, labelTipVariant, isMainOptionsBundle: _main, ...props } = field;
      return (
        <OrvikField
          {...props}
          name={key}
          // The chip above the page shows it.
          accessibilityLabel={translateLabel(label)}
          inputConfigs={withNested(field, onConfigureNested)}
          collapsible={false}
          styles={{
            labelTip: {
              fontSize: fontSize.body1,
              ...(labelTipVariant && { color: resolveTextColor(colors, 'error'), opacity: 1 }),
            },
            inputStyles: {
              optionTag: { fontWeight: 'bold' },
              // The page has its margins, and the ground of all that is filled in.
              optionsCarousel: { paddingHorizontal: 0 },
              optionWrapper: { backgroundColor: colors.background.grouped },
            },
          }}
        />
      );
    },
    [onConfigureNested, translateLabel, fontSize, colors],
  );
  // Each page lies at index · width and the whole row is shifted. With index 3 in front, pages 1
  // to 5 are mounted and the others are not, so a page must keep nothing of worth in its own
  // state.
  return (
    <View style={[styles.pages, { height }]}>
      <Animated.View style={[styles.pager, slide]}>
        {fields.map((field, index) =>
          Math.abs(index - active) > NEARBY ? null : (
            <View
              key={field.key}
              style={[styles.page, { width, left: index * width }]}
              {...unreachable(index !== active)}
            >
              <ScrollView
                {...SCROLLVIEW_PROPS}
                bounces={false}
                overScrollMode="never"
                contentContainerStyle={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm }}
              >
                {draw(field)}
              </ScrollView>
            </View>
          ),
        )}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  pages: { overflow: 'hidden' },
  pager: { flex: 1 },
  page: { position: 'absolute', top: 0, bottom: 0 },
});
