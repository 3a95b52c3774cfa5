/** What stands below the card: its name, and its widgets or its next step. */
import { useEffect } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import Animated, { FadeIn, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { useToolbarReach } from '@/shared/ui/scrolling/useToolbarReach';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_SIZE } from '@/shared/ui/theme/tokens';
import type { BaseWidget } from '@/widgets/baseWidget';
import { CardTopWidgets } from '@/widgets/grid/CardTopWidgets';
import { hasBack } from './machine/state';
import { RenewalNotice } from './RenewalNotice';
import { CardStepRenderer } from './steps/CardStepRenderer';
import { NearestStoreETA } from './stores/NearestStoreETA';

/** The window for which the largest name was drawn. */
const DESIGN_HEIGHT = 844;

interface CardDetailBodyProps {
  readonly cardId: string;
  readonly cardMaster: CardMaster | null;
  readonly step: StepType;
  readonly top: number;
  readonly isVisible: boolean;
  /** Until then nothing is drawn that could hold up the card in flight. */
  readonly hasLanded: boolean;
  readonly name: string | undefined;
  /** With the brand and the holder, whom only the card's picture tells. */
  readonly spokenName: string | undefined;
  readonly widgets: readonly BaseWidget[];
  /** Given when the widgets did not load. */
  readonly onRetryWidgets?: () => void;
  /** The design that was chosen above. */
  readonly imageIndex?: number;
}

export function CardDetailBody({
  cardId,
  cardMaster,
  step,
  top,
  isVisible,
  hasLanded,
  name,
  spokenName,
  widgets,
  onRetryWidgets,
  imageIndex,
}: CardDetailBodyProps) {
  const { spacing, size } = useTheme();
  const presence = useSharedValue(1);
  useEffect(() => {
    presence.value = withTiming(isVisible ? 1 : 0, { duration: DURATION_FAST });
  }, [isVisible, presence]);
  const fade = useAnimatedStyle(() => ({ opacity: presence.value }));
  const toolbarReach = useToolbarReach();
  // A panel too long for the window scrolls on below the toolbar.
  const area = {
    top,
    bottom: hasBack(step) ? toolbarReach : 0,
    pointerEvents: isVisible ? ('auto' as const) : ('none' as const),
  };
  return (
    <Animated.View {...unreachable(!isVisible)} style={[styles.area, area, fade]}>
      {hasBack(step) && <DisplayName name={name} spokenName={spokenName} />}
      {hasBack(step) && hasLanded && cardMaster && <RenewalNotice cardId={cardId} cardMaster={cardMaster} />}
      {hasLanded && (
        <Animated.View entering={FadeIn.duration(DURATION_FAST)} style={styles.rest}>
          {hasBack(step) ? (
            <CardTopWidgets
              widgets={widgets}
              onRetry={onRetryWidgets}
              // Kept free, so that nothing jumps when a store is found.
              below={{
                leastHeight: size.minHeight + spacing.md,
                content: cardMaster && <NearestStoreETA key={cardId} cardId={cardId} cardMaster={cardMaster} />,
              }}
            />
          ) : (
            <ScrollView
              contentContainerStyle={{
                paddingHorizontal: spacing.xl,
                paddingTop: spacing.lg,
                paddingBottom: toolbarReach + spacing.lg,
              }}
            >
              <CardStepRenderer cardId={cardId} step={step} imageIndex={imageIndex} />
            </ScrollView>
          )}
        </Animated.View>
      )}
    </Animated.View>
  );
}

function DisplayName({ name, spokenName }: Pick<CardDetailBodyProps, 'name' | 'spokenName'>) {
  const { spacing, isNarrow } = useTheme();
  const { height } = useWindowSize();
  const fitting = Math.round((height / DESIGN_HEIGHT) * FONT_SIZE.display1);
  const fontSize = Math.max(FONT_SIZE.heading1, Math.min(fitting, FONT_SIZE.display1));
  return (
    <OrvikText
      accessibilityRole="header"
      accessibilityLabel={spokenName}
      size={fontSize}
      weight="bold"
      numberOfLines={isNarrow ? 2 : 1}
      adjustsFontSizeToFit
      minimumFontScale={0.6}
      style={[styles.name, { marginTop: spacing.lg, marginBottom: spacing.md, paddingHorizontal: spacing.xl }]}
    >
      {name}
    </OrvikText>
  );
}

const styles = StyleSheet.create({
  area: { position: 'absolute', left: 0, right: 0 },
  name: { textAlign: 'center' },
  rest: { flex: 1 },
});
