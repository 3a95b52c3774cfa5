/** The head of a folding field: whether it is done, what it is called, and in short what was chosen. */
import { memo, useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { joinTips, type LabelTip } from './FieldLabel';
import type { FieldStyles } from './fieldProps';

const TURN_MS = 250;

export interface FieldAccordionHeaderProps {
  readonly label?: string;
  readonly labelTip?: LabelTip;
  readonly required?: boolean;
  /** Filled and valid. */
  readonly isComplete: boolean;
  readonly showError: boolean;
  readonly summary: string;
  readonly isExpanded: boolean;
  readonly compactWhenValid?: boolean;
  readonly isMultiSelect?: boolean;
  readonly onPress: () => void;
  readonly styles: FieldStyles;
}

export const FieldAccordionHeader = memo(function FieldAccordionHeader({
  label,
  labelTip,
  required = false,
  isComplete,
  showError,
  summary,
  isExpanded,
  compactWhenValid = false,
  isMultiSelect = false,
  onPress,
  styles: own,
}: FieldAccordionHeaderProps) {
  const translateLabel = useLabelTranslator();
  const { spacing } = useTheme();
  const name = translateLabel(label);
  const tips = joinTips(labelTip, translateLabel);
  const isCompact = compactWhenValid && !isExpanded && isComplete && summary !== '';
  const isError = showError && !isComplete;

  return (
    <Pressable
      accessibilityRole="button"
      // What is written names it, except where the summary stands alone.
      accessibilityLabel={isCompact && isMultiSelect ? `${name} ${summary}` : undefined}
      aria-expanded={isExpanded}
      onPress={onPress}
      style={[
        styles.row,
        { paddingTop: spacing.md, paddingHorizontal: spacing.md, paddingBottom: isExpanded ? 0 : spacing.md },
        { columnGap: spacing.sm },
        own.accordionHeader,
      ]}
    >
      <View style={[styles.top, { marginTop: spacing.xxs }, own.accordionStatusIcon]}>
        <SelectMark
          type="circleCheck"
          isSelected={isComplete}
          color={isComplete ? 'info' : isError ? 'error' : 'tertiary'}
          size="body1"
        />
      </View>
      <View style={[styles.centre, { columnGap: spacing.md, rowGap: spacing.sm }, own.accordionContentContainer]}>
        {isCompact && isMultiSelect ? null : (
          <View style={[styles.label, { columnGap: spacing.sm }, own.accordionLabelContainer]}>
            <OrvikText style={[styles.shrinks, own.label]}>{name + (required ? '*' : '')}</OrvikText>
            {tips && !isCompact ? (
              <OrvikText size="tip1" color="tertiary" style={[styles.keeps, own.labelTip]}>
                {tips}
              </OrvikText>
            ) : null}
          </View>
        )}
        {summary && !isExpanded ? (
          <OrvikText style={[styles.summary, own.accordionSummary]}>{summary}</OrvikText>
        ) : null}
      </View>
      <Chevron isUp={isExpanded} />
    </Pressable>
  );
});
FieldAccordionHeader.displayName = 'FieldAccordionHeader';

function Chevron({ isUp }: { readonly isUp: boolean }) {
  const { spacing } = useTheme();
  const turn = useSharedValue(isUp ? -180 : 0);
  useEffect(() => {
    turn.value = withTiming(isUp ? -180 : 0, { duration: TURN_MS });
  }, [isUp, turn]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value}deg` }] }));
  return (
    <Animated.View style={[styles.top, { marginRight: -spacing.xs }, turned]}>
      <OrvikIcon
        name="keyboard_arrow_down"
        type="material"
        size="title2"
        color="tertiary"
        accessible={false}
        aria-hidden
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'baseline' },
  top: { alignSelf: 'flex-start' },
  centre: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
  },
  label: { flexDirection: 'row', alignItems: 'baseline', flexShrink: 1 },
  shrinks: { flexShrink: 1 },
  keeps: { flexShrink: 0 },
  summary: { flexShrink: 1, marginLeft: 'auto', textAlign: 'right' },
});
