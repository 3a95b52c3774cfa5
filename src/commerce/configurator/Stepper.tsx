/** Steps that people go through one by one, in any order: chips that lead to each, and a button for the end. */
import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { type ChipListHandle, OrvikChipList } from '@/shared/ui/controls/OrvikChipList';
import { Announced } from '@/shared/ui/primitives/Announced';
import { chosenColor, resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface Step {
  readonly key: string;
  readonly title: string;
  readonly required: boolean;
  /** For `StepperContent`. */
  readonly content?: ReactNode;
}

export interface Stepper {
  readonly steps: readonly Step[];
  readonly activeIndex: number;
  /** Stops at the ends. */
  readonly goToStep: (index: number) => void;
  readonly goToPrevious: () => void;
  readonly goToNext: () => void;
  readonly canGoPrevious: boolean;
  readonly canGoNext: boolean;
  readonly isCompleted: (key: string) => boolean;
  readonly markCompleted: (key: string, completed: boolean) => void;
  /** -1 when there is none. */
  readonly firstIncompleteRequiredIndex: number;
  readonly isAllRequiredCompleted: boolean;
}

const StepperContext = createContext<Stepper | null>(null);

export function useStepperContext(): Stepper {
  const stepper = use(StepperContext);
  if (!stepper) throw new Error('Only inside of a StepperProvider');
  return stepper;
}

interface StepperProviderProps {
  readonly steps: readonly Step[];
  readonly initialStep?: number;
  readonly children: ReactNode;
}

export function StepperProvider({ steps, initialStep = 0, children }: StepperProviderProps) {
  const [activeIndex, setActiveIndex] = useState(initialStep);
  const [completed, setCompleted] = useState<ReadonlySet<string>>(new Set());
  const last = steps.length - 1;
  const goToStep = useCallback((index: number) => setActiveIndex(Math.max(0, Math.min(last, index))), [last]);
  const markCompleted = useCallback(
    (key: string, isDone: boolean) =>
      setCompleted((known) => {
        if (known.has(key) === isDone) return known;
        return new Set(isDone ? [...known, key] : [...known].filter((other) => other !== key));
      }),
    [],
  );
  const stepper = useMemo((): Stepper => {
    const missing = steps.findIndex(({ key, required }) => required && !completed.has(key));
    return {
      steps,
      activeIndex,
      goToStep,
      markCompleted,
      goToPrevious: () => goToStep(activeIndex - 1),
      goToNext: () => goToStep(activeIndex + 1),
      canGoPrevious: activeIndex > 0,
      canGoNext: activeIndex < last,
      isCompleted: (key) => completed.has(key),
      firstIncompleteRequiredIndex: missing,
      isAllRequiredCompleted: missing < 0,
    };
  }, [steps, activeIndex, goToStep, markCompleted, completed, last]);
  return <StepperContext value={stepper}>{children}</StepperContext>;
}

interface StepperHeaderProps {
  readonly style?: StyleProp<ViewStyle>;
  readonly tabStyle?: ViewStyle;
  readonly activeTabStyle?: ViewStyle;
  /** Besides going there. */
  readonly onStepPress?: (index: number) => void;
}

export function StepperHeader({ style, tabStyle, activeTabStyle, onStepPress }: StepperHeaderProps) {
  const { steps, activeIndex, goToStep, isCompleted } = useStepperContext();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const list = useRef<ChipListHandle>(null);
  useEffect(() => list.current?.scrollToIndex(activeIndex), [activeIndex]);
  const signOf = ({ key, required }: Step) => {
    if (isCompleted(key)) return { name: 'checkcircle-checked', style: { color: resolveTextColor(colors, 'info') } };
    return required ? { name: 'radiobutton-fill', style: { color: resolveTextColor(colors, 'error') } } : undefined;
  };
  const stateOf = ({ key, required }: Step): string | undefined => {
    if (isCompleted(key)) return t('configurator.chosen');
    return required ? t('form.required') : undefined;
  };
  return (
    <OrvikChipList
      ref={list}
      data={steps}
      keyExtractor={({ key }) => key}
      contentContainerStyle={[{ paddingHorizontal: spacing.xl }, style]}
      renderChip={(step, _isSelected, _choose, index) => (
        <OrvikChip
          label={step.title}
          accessibilityRole="radio"
          accessibilityLabel={listTexts(step.title, stateOf(step))}
          icon={signOf(step)}
          compact={false}
          selected={index === activeIndex}
          selectedStyle={{
            backgroundColor: 'transparent',
            borderColor: chosenColor(colors),
            color: resolveTextColor(colors, 'brand'),
            ...activeTabStyle,
          }}
          style={[{ borderColor: 'transparent' }, tabStyle]}
          onPress={() => {
            onStepPress?.(index);
            goToStep(index);
          }}
        />
      )}
    />
  );
}

export function StepperContent({ style }: { readonly style?: StyleProp<ViewStyle> }) {
  const { steps, activeIndex } = useStepperContext();
  const step = steps[activeIndex];
  return step ? <View style={[styles.fill, style]}>{step.content}</View> : null;
}

interface StepperFooterProps {
  readonly confirmText?: string;
  readonly confirmDisabled?: boolean;
  readonly onConfirm: () => unknown;
  /** Leads to what is missing: then the button can be pressed, and only looks as if it had to wait. */
  readonly onDisabledPress?: () => unknown;
  readonly style?: StyleProp<ViewStyle>;
  readonly hideNavigation?: boolean;
}

export function StepperFooter({
  confirmText,
  confirmDisabled = false,
  onConfirm,
  onDisabledPress,
  style,
  hideNavigation = false,
}: StepperFooterProps) {
  const { canGoPrevious, canGoNext, goToPrevious, goToNext, isAllRequiredCompleted } = useStepperContext();
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const title = confirmText ?? t('buttons.confirm');
  const isWaiting = confirmDisabled || !isAllRequiredCompleted;
  const arrow = (name: string, label: string, isUsable: boolean, go: () => void) => (
    <IconButton
      variant="clear"
      icon={{ name, type: 'material' }}
      accessibilityLabel={label}
      disabled={!isUsable}
      onPress={go}
    />
  );
  return (
    <View style={[styles.row, { paddingHorizontal: spacing.xl, gap: spacing.sm }, style]}>
      {hideNavigation ? null : arrow('chevron_left', t('buttons.back'), canGoPrevious, goToPrevious)}
      {hideNavigation ? null : arrow('chevron_right', t('buttons.continue'), canGoNext, goToNext)}
      <Announced onlyChanges words={title} style={styles.fill}>
        <OrvikButton
          size="lg"
          title={title}
          disabled={isWaiting && !onDisabledPress}
          style={isWaiting && onDisabledPress ? styles.waiting : undefined}
          onPress={isWaiting ? onDisabledPress : onConfirm}
        />
      </Announced>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  waiting: { opacity: 0.5 },
});
