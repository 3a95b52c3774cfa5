/** A field's label, with what is said beside it. It may lie over the empty entry and float up from there. */
import { memo, type ReactNode, useEffect } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { LabelLayout } from '@/forms/labels/labelLayout';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FieldProps } from './fieldProps';
import type { LabelAnimation } from './look/fieldMeasures';

export type LabelTip = FieldProps['labelTip'];

/** All of them in one text. */
export const joinTips = (tip: LabelTip, translateLabel: (label: unknown) => string): string =>
  [tip ?? []].flat().map(translateLabel).filter(Boolean).join(' ');

interface FieldLabelProps {
  readonly label?: string;
  readonly labelTip?: LabelTip;
  readonly required?: boolean;
  readonly icon?: IconDescription;
  readonly layout?: LabelLayout;
  /** The entry is in use or filled. */
  readonly isUp: boolean;
  readonly animation: LabelAnimation;
  readonly reattachTick?: SharedValue<number>;
  readonly containerStyle?: TextStyle;
  readonly labelStyle?: TextStyle;
  readonly tipStyle?: TextStyle;
  /** The entry says its name itself. */
  readonly isSaidElsewhere?: boolean;
}

export const FieldLabel = memo(function FieldLabel({
  label = '',
  labelTip,
  required = false,
  icon,
  layout = 'top-floating',
  isUp,
  animation,
  reattachTick,
  containerStyle,
  labelStyle,
  tipStyle,
  isSaidElsewhere = false,
}: FieldLabelProps) {
  const translateLabel = useLabelTranslator();
  const { spacing, isNarrow } = useTheme();
  const tips = joinTips(labelTip, translateLabel);
  if (layout === 'none' || (!label && !tips)) return null;
  // In a narrow column a second line beats a cut word.
  const isBeside = layout === 'left' || layout === 'right';

  const content = (
    <>
      {icon ? (
        <OrvikIcon accessible={false} aria-hidden {...icon} style={[{ color: labelStyle?.color }, icon.style]} />
      ) : null}
      {label ? (
        <OrvikText
          numberOfLines={isBeside ? 2 : 1}
          {...(isNarrow && { adjustsFontSizeToFit: true, minimumFontScale: 0.7 })}
          style={[labelStyle, tips ? styles.shrinks : undefined]}
        >
          {translateLabel(label) + (required ? '*' : '')}
        </OrvikText>
      ) : null}
      {tips ? (
        <OrvikText
          numberOfLines={1}
          style={[tipStyle, label ? [styles.keeps, { marginLeft: isBeside ? 0 : spacing.sm }] : undefined]}
        >
          {tips}
        </OrvikText>
      ) : null}
    </>
  );
  const box = { style: isBeside ? [containerStyle, styles.wraps] : containerStyle, isHidden: isSaidElsewhere && !tips };
  if (layout !== 'top-floating') return <Still {...box}>{content}</Still>;
  return (
    <Floating {...box} isUp={isUp} animation={animation} reattachTick={reattachTick}>
      {content}
    </Floating>
  );
});
FieldLabel.displayName = 'FieldLabel';

interface BoxProps {
  readonly style?: StyleProp<TextStyle>;
  readonly isHidden: boolean;
  readonly children: ReactNode;
}

/** A touch goes to the entry below. */
const Still = ({ style, isHidden, children }: BoxProps) => (
  <View pointerEvents="none" aria-hidden={isHidden} style={[styles.row, style]}>
    {children}
  </View>
);

interface FloatingProps extends BoxProps, Pick<FieldLabelProps, 'isUp' | 'animation' | 'reattachTick'> {}

function Floating({ style, isHidden, isUp, animation, reattachTick, children }: FloatingProps) {
  const progress = useSharedValue(isUp ? 1 : 0);
  useEffect(() => {
    progress.value = withTiming(isUp ? 1 : 0, { duration: DURATION_FAST });
  }, [isUp, progress]);

  const { translateY, scale } = animation;
  const moved = useAnimatedStyle(() => {
    // Read for its changes: a screen that comes back has lost the place of its labels.
    void reattachTick?.value;
    const share = progress.value;
    return { transform: [{ translateY: translateY * share }, { scale: 1 + (scale - 1) * share }] };
  });
  return (
    <Animated.View pointerEvents="none" aria-hidden={isHidden} style={[styles.row, style, styles.fromLeft, moved]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fromLeft: { transformOrigin: 'left center' },
  shrinks: { flexShrink: 1, flexGrow: 0 },
  keeps: { flexShrink: 0 },
  wraps: { flexWrap: 'wrap' },
});
