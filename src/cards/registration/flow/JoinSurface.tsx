/**
 * The surface on which somebody joins a brand: a panel with the invitation that grows into the
 * screen with the form, and the card, which lies above both and moves from its place in the one to
 * its place over the other.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { FIXED_POSITION, MODAL_BACKDROP_COLOR, MODAL_BACKDROP_OPACITY } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BrandStyle } from '@/shared/ui/theme/theme';
import { ZarboStage, type ZarboStageProps } from '../invitation/ZarboStage';
import type { ExpansionAnimation } from '../motion/useExpansionAnimation';
import type { JoinLayout } from './useJoinLayout';
import type { JoinStage } from './useJoinStages';
import { useKeyboardRetreat } from './useKeyboardRetreat';

const EXIT_DROP = 300;
const FORM_RISE = 20;

type Invitation = Omit<
  ZarboStageProps,
  'cardSlotWidth' | 'onCardSlotLayout' | 'onContentLayout' | 'onPressIn' | 'onPressOut'
>;

interface JoinSurfaceProps {
  readonly motion: ExpansionAnimation;
  readonly layout: JoinLayout;
  readonly stage: JoinStage;
  /** Absent when the form comes first. */
  readonly invitation?: Invitation;
  /** Absent until it is to be mounted. */
  readonly form?: ReactNode;
  /** Behind the form. */
  readonly formBackground: string;
  /** Drawn in the box that the layout has for it. */
  readonly card: ReactNode;
  /** False where it lies on a ground of its own. */
  readonly hasBackdrop?: boolean;
  /** Makes the styles count again when the app comes back. */
  readonly reattachTick: SharedValue<number>;
}

export function JoinSurface({
  motion,
  layout,
  stage,
  invitation,
  form,
  formBackground,
  card,
  hasBackdrop = true,
  reattachTick,
}: JoinSurfaceProps) {
  const { window, modalWidth, modalBorderRadius, formCardBoxTop } = layout;
  const { expansion, entrance, containerOpacity, backdropOpacity, sink, exitProgress } = motion;
  const panelHeight = useSharedValue(window.height);
  const slotTop = useSharedValue(0);
  const scrolled = useSharedValue(0);

  const backdrop = useAnimatedStyle(() => {
    void reattachTick.value;
    return { opacity: backdropOpacity.value * MODAL_BACKDROP_OPACITY };
  });
  const place = useAnimatedStyle(() => {
    void reattachTick.value;
    // A panel swings past its place; the whole screen would show what lies behind it.
    const arrived = expansion.value < 1 ? entrance.value : Math.min(1, entrance.value);
    return {
      opacity: Math.min(1, 2 * arrived) * containerOpacity.value,
      transform: [
        { translateY: ((1 - arrived) * window.height) / 2 + exitProgress.value * EXIT_DROP },
        { scale: sink.value },
      ],
    };
  }, [window.height]);
  const surface = useAnimatedStyle(() => {
    void reattachTick.value;
    const grown = expansion.value;
    return {
      width: modalWidth + (window.width - modalWidth) * grown,
      height: panelHeight.value + (window.height - panelHeight.value) * grown,
      borderRadius: Math.max(0, modalBorderRadius * (1 - grown)),
    };
  }, [modalWidth, window, modalBorderRadius]);
  const cardPlace = useAnimatedStyle(() => {
    void reattachTick.value;
    const inPanel = (window.height - panelHeight.value) / 2 + slotTop.value - scrolled.value;
    return { top: interpolate(expansion.value, [0, 1], [inPanel, formCardBoxTop], Extrapolation.CLAMP) };
  }, [window.height, formCardBoxTop]);

  const retreat = useKeyboardRetreat(layout.contentTopOffset);
  const isCardHidden = stage === 'form' && !layout.hasFormCard;

  const [hasPanel, setPanel] = useState(false);
  const handleHeight = (height: number): void => {
    panelHeight.value = Math.min(height, window.height);
    if (!hasPanel) motion.enter();
    setPanel(true);
  };
  return (
    <View style={FIXED_POSITION}>
      {hasBackdrop ? (
        <Animated.View style={[FIXED_POSITION, { backgroundColor: MODAL_BACKDROP_COLOR }, backdrop]} />
      ) : null}
      <Animated.View style={[FIXED_POSITION, styles.centre, place]}>
        <Animated.View style={[styles.surface, { backgroundColor: formBackground }, surface]}>
          {invitation ? (
            <InvitationGround motion={motion} masterId={invitation.masterId} brandStyle={invitation.brandStyle} />
          ) : null}
          {invitation ? (
            <InvitationLayer motion={motion} isOver={stage === 'form'} width={modalWidth}>
              <ScrollView
                alwaysBounceVertical={false}
                scrollEventThrottle={1}
                onScroll={({ nativeEvent }) => {
                  scrolled.value = nativeEvent.contentOffset.y;
                }}
                style={{ maxHeight: window.height }}
              >
                <ZarboStage
                  {...invitation}
                  cardSlotWidth={layout.card.width}
                  onCardSlotLayout={(top) => {
                    slotTop.value = top;
                  }}
                  onContentLayout={handleHeight}
                  onPressIn={motion.sinkDown}
                  onPressOut={stage === 'zarbo' ? motion.sinkUp : undefined}
                />
              </ScrollView>
            </InvitationLayer>
          ) : null}
          {form ? (
            <FormLayer window={window} isAtOnce={!invitation}>
              {form}
            </FormLayer>
          ) : null}
        </Animated.View>
        <Animated.View pointerEvents="box-none" style={[styles.card, cardPlace]}>
          <Animated.View pointerEvents="box-none" style={[styles.cardBox, isCardHidden ? styles.hidden : retreat]}>
            {card}
          </Animated.View>
        </Animated.View>
      </Animated.View>
    </View>
  );
}

interface GroundProps {
  readonly motion: ExpansionAnimation;
  readonly masterId?: string;
  readonly brandStyle?: BrandStyle;
}

/** The brand's own colour, which gives way to that of the form. */
function InvitationGround({ motion, masterId, brandStyle }: GroundProps) {
  const { backgroundFade, modalBackgroundOpacity } = motion;
  const fading = useAnimatedStyle(() => ({ opacity: (1 - backgroundFade.value) * modalBackgroundOpacity.value }));
  return (
    <BrandTheme masterId={masterId} brand={brandStyle}>
      <Animated.View pointerEvents="none" style={[FIXED_POSITION, fading]}>
        <Ground />
      </Animated.View>
    </BrandTheme>
  );
}

function Ground() {
  const { colors } = useTheme();
  return <View style={[FIXED_POSITION, { backgroundColor: colors.background.elevated }]} />;
}

interface InvitationLayerProps {
  readonly motion: ExpansionAnimation;
  readonly isOver: boolean;
  readonly width: number;
  readonly children: ReactNode;
}

function InvitationLayer({ motion, isOver, width, children }: InvitationLayerProps) {
  const { contentOpacity, contentFade, expansion } = motion;
  const fading = useAnimatedStyle(() => ({
    opacity: contentOpacity.value * contentFade.value,
    // It gives way a little where the spring swings past its end.
    transform: [{ scale: 1 - Math.max(0, expansion.value - 1) / 5 }],
  }));
  return (
    <Animated.View
      {...unreachable(isOver)}
      style={[styles.panel, { width, marginLeft: -width / 2, pointerEvents: isOver ? 'none' : 'auto' }, fading]}
    >
      {children}
    </Animated.View>
  );
}

interface FormLayerProps {
  readonly window: JoinLayout['window'];
  readonly isAtOnce: boolean;
  readonly children: ReactNode;
}

/** As big as the screen from the start: a form is laid out once, not in every frame of the growing. */
function FormLayer({ window: { width, height }, isAtOnce, children }: FormLayerProps) {
  const presence = useSharedValue(isAtOnce ? 1 : 0);
  useEffect(() => {
    presence.value = withTiming(1, { duration: DURATION_STANDARD });
  }, [presence]);
  const rising = useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [{ translateY: (1 - presence.value) * FORM_RISE }],
  }));
  return (
    <Animated.View style={[styles.panel, { width, height, marginLeft: -width / 2 }, rising]}>{children}</Animated.View>
  );
}

const styles = StyleSheet.create({
  centre: { alignItems: 'center', justifyContent: 'center' },
  surface: { overflow: 'hidden' },
  panel: { position: 'absolute', top: 0, left: '50%' },
  card: { position: 'absolute', left: 0, right: 0 },
  cardBox: { alignItems: 'center' },
  hidden: { opacity: 0 },
});
