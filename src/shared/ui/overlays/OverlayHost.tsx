/** Draws the overlay store's items above everything else; each mode mounts one, after its screens. */

import { type ReactNode, useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { spokenBy } from '@/core/util/text';
import { backButton } from '@/platform/backButton';
import { useFocusTrap } from '@/platform/focusTrap';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { FIXED_BOTTOM_POSITION, FIXED_POSITION, FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { SPRING_PILL } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import {
  type LoadingItem,
  OverlayManager,
  type OverlayPlacement,
  type QuantityItem,
  type ToastItem,
  ToastPosition,
} from './overlayManager';
import { QuantityToast } from './QuantityToast';
import { Toast } from './Toast';

const Z_INDEX = 9999;
/** Further out than any toast is high. */
const HIDDEN_DISTANCE = 80;
const EXIT = { duration: 220, easing: Easing.bezier(0.42, 0, 1, 1) };
const DIMMING = { duration: 180, easing: Easing.bezier(0, 0, 0.58, 1) };

const STACKS = {
  top: FIXED_TOP_POSITION,
  center: { ...FIXED_POSITION, justifyContent: 'center' },
  bottom: FIXED_BOTTOM_POSITION,
} as const satisfies Record<OverlayPlacement, object>;

export function OverlayHost() {
  const items = useSyncExternalStore(OverlayManager.subscribe, OverlayManager.getItems, OverlayManager.getItems);
  const { spacing } = useTheme();
  const passing = items.filter((item) => item.kind !== 'loading');
  const loading = items.find((item) => item.kind === 'loading');

  return (
    <View pointerEvents="box-none" style={[FIXED_POSITION, styles.host]}>
      {(['top', 'center', 'bottom'] as const).map((placement) => (
        <View key={placement} pointerEvents="box-none" style={[STACKS[placement], styles.stack]}>
          {passing
            .filter((item) => item.placement === placement)
            .map((item, index) => (
              <PassingItem key={item.id} item={item} marginTop={index > 0 ? spacing.sm : 0} />
            ))}
        </View>
      ))}
      {loading ? <LoadingOverlay {...loading.props} /> : null}
    </View>
  );
}
OverlayHost.displayName = 'OverlayHost';

interface PassingItemProps {
  readonly item: ToastItem | QuantityItem;
  readonly marginTop: number;
}

function PassingItem({ item, marginTop }: PassingItemProps) {
  const { id, placement } = item;
  const hide = useCallback(() => OverlayManager.hide(id), [id]);
  const isBanner =
    item.kind === 'toast' && (item.props.position ?? ToastPosition.TOP_FULL_WIDTH) === ToastPosition.TOP_FULL_WIDTH;
  return (
    <AnimatedToastItem placement={placement} isBanner={isBanner} marginTop={marginTop} onHide={hide}>
      {(close) =>
        item.kind === 'quantity' ? (
          <QuantityToast {...item.props} onClose={close} />
        ) : (
          <Pressable onPress={close}>
            <Toast {...item.props} onClose={close} />
          </Pressable>
        )
      }
    </AnimatedToastItem>
  );
}

interface AnimatedToastItemProps {
  readonly placement: OverlayPlacement;
  /** Unrolls from the top edge; everything else flies in. */
  readonly isBanner?: boolean;
  readonly marginTop: number;
  readonly onHide: () => void;
  readonly children: (close: () => void) => ReactNode;
}

function AnimatedToastItem({ placement, isBanner = false, marginTop, onHide, children }: AnimatedToastItemProps) {
  const insets = useSafeAreaInsets();
  const hiddenShift = placement === 'bottom' ? insets.bottom + HIDDEN_DISTANCE : -insets.top - HIDDEN_DISTANCE;
  /** From 0, away, to 1, in its place. */
  const presence = useSharedValue(0);
  const height = useSharedValue(0);
  const [isLeaving, setLeaving] = useState(false);

  useEffect(() => {
    presence.value = withSpring(1, SPRING_PILL);
  }, [presence]);

  const close = useCallback(() => {
    setLeaving(true);
    presence.value = withTiming(0, EXIT, (finished) => {
      if (finished) scheduleOnRN(onHide);
    });
  }, [presence, onHide]);

  const movement = useAnimatedStyle(() => {
    const { value } = presence;
    return {
      opacity: Math.min(1, value),
      transform: isBanner
        ? [{ translateY: (-height.value / 2) * (1 - value) }, { scaleY: value }]
        : [{ translateY: hiddenShift * (1 - value) }, { scaleY: 1 }],
    };
  });
  return (
    <Animated.View
      pointerEvents={isLeaving ? 'none' : 'box-none'}
      onLayout={({ nativeEvent }) => {
        height.value = nativeEvent.layout.height;
      }}
      style={[{ marginTop }, isBanner && styles.banner, movement]}
    >
      {children(close)}
    </Animated.View>
  );
}

function LoadingOverlay({ message, speaker }: LoadingItem['props']) {
  const { spacing, borderRadius } = useTheme();
  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.value = withTiming(1, DIMMING);
  }, [opacity]);
  // It covers the screen: nobody walks away below it, and is met elsewhere by what they waited for.
  useEffect(() => backButton.watch(() => true), []);
  const dimming = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return (
    <Animated.View style={[FIXED_POSITION, dimming]}>
      <View ref={useFocusTrap(true)} style={[FIXED_POSITION, styles.loading]}>
        <View style={{ padding: spacing.xl, marginHorizontal: spacing.xl }}>
          <GlassSurface borderRadius={borderRadius.xl} />
          <Announced role="alert" words={spokenBy(speaker, message)}>
            <Speaker name={speaker} style={{ paddingTop: 0, marginBottom: spacing.xl }} />
            <OrvikLoading size="lg" text={message} />
          </Announced>
        </View>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  host: { zIndex: Z_INDEX },
  stack: { alignItems: 'center' },
  banner: { alignSelf: 'stretch' },
  loading: { alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.18)' },
});
