/**
 * The surface around a modal's content: its place on the screen, the backdrop behind it, and the
 * way in and out. The backdrop takes every tap beside the content, also where it closes nothing:
 * what lies in the dark below is not to be pressed.
 */
import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { KeyboardAvoidingView, Modal, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { BlurView } from '@/platform/blur';
import { HAS_OWN_WINDOWS } from '@/platform/ownWindows';
import { applyOpacity, colorToRgbo, rgbToHex } from '@/shared/ui/theme/colors';
import {
  DEFAULT_BLUR_AMOUNT,
  FIXED_POSITION,
  getBackdropBlurType,
  MODAL_BACKDROP_COLOR,
  MODAL_BACKDROP_OPACITY,
} from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE, EASING_EXIT } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CloseButtonScope, useBackdropRole } from './closeButton';
import type { ModalAnimation, ModalBackdrop, ModalPosition } from './types';

const SLIDE_DISTANCE = 1000;

interface OrvikModalProps {
  readonly visible: boolean;
  readonly onClose?: () => void;
  /** Takes the phone's way back in place of `onClose`, where the modal has the system's own window. */
  readonly onBack?: () => void;
  /** The surface has finished hiding. */
  readonly onModalHide?: () => void;
  readonly children?: ReactNode;
  readonly position?: ModalPosition;
  readonly animationType?: ModalAnimation;
  readonly animationInDuration?: number;
  readonly animationOutDuration?: number;
  readonly backdrop?: ModalBackdrop;
  readonly backdropDismiss?: boolean;
  readonly backdropColor?: string;
  readonly blurAmount?: number;
  readonly blurType?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly zIndex?: number;
  readonly coverScreen?: boolean;
  /** Screen readers call the system's own window by it. */
  readonly label?: string;
}

function splitBackdropColor(color: string): { readonly color: string; readonly opacity: number } {
  const { r, g, b, o } = colorToRgbo(color);
  return { color: rgbToHex(r, g, b), opacity: o === 1 ? MODAL_BACKDROP_OPACITY : o };
}

interface Appearance extends Pick<OrvikModalProps, 'onModalHide'> {
  readonly animationType: ModalAnimation;
  readonly animationInDuration: number;
  readonly animationOutDuration: number;
  /** The backdrop's, once it is there. */
  readonly opacity: number;
}

/** Brings the modal in and out as `visible` changes; it is drawn until it has left. */
function useAppearance(visible: boolean, appearance: Appearance) {
  const [isShown, setShown] = useState(visible);
  const progress = useSharedValue(0);
  const backdropLevel = useSharedValue(0);

  // Only a change of `visible` starts a movement; how it then moves is read at that moment.
  const motion = useRef(appearance);
  useEffect(() => {
    motion.current = appearance;
  });

  useEffect(() => {
    const { current } = motion;
    const isStill = current.animationType === 'none';
    if (visible) {
      setShown(true);
      backdropLevel.value = current.opacity;
      const entrance = { duration: current.animationInDuration, easing: EASING_ENTRANCE };
      progress.value = isStill ? 1 : withTiming(1, entrance);
      return;
    }
    if (isStill) {
      setShown(false);
      return;
    }
    const exit = { duration: current.animationOutDuration, easing: EASING_EXIT };
    progress.value = withTiming(0, exit);
    backdropLevel.value = withTiming(0, exit, (finished) => {
      if (finished) scheduleOnRN(setShown, false);
    });
  }, [visible, progress, backdropLevel]);

  // Also a surface that was hidden before it was ever drawn is done.
  useEffect(() => {
    if (!visible && !isShown) motion.current.onModalHide?.();
  }, [visible, isShown]);

  useEffect(
    () => () => {
      cancelAnimation(progress);
      cancelAnimation(backdropLevel);
    },
    [progress, backdropLevel],
  );
  return { isShown, progress, backdropLevel };
}

export const OrvikModal = memo(function OrvikModal({
  visible,
  onClose,
  onBack,
  onModalHide,
  children,
  position = 'center',
  animationType = 'fade',
  animationInDuration = DURATION_STANDARD,
  animationOutDuration = DURATION_STANDARD,
  backdrop = 'solid',
  backdropDismiss = true,
  backdropColor = MODAL_BACKDROP_COLOR,
  blurAmount,
  blurType,
  style,
  zIndex,
  coverScreen = false,
  label,
}: OrvikModalProps) {
  const { color, opacity } = splitBackdropColor(backdropColor);
  const appearance = { animationType, animationInDuration, animationOutDuration, opacity, onModalHide };
  const { isShown, progress, backdropLevel } = useAppearance(visible, appearance);

  const slides = animationType === 'slide' && position !== 'center';
  const movement = useAnimatedStyle(() => {
    const { value } = progress;
    return slides
      ? { opacity: 1, transform: [{ translateY: (1 - value) * SLIDE_DISTANCE }] }
      : { opacity: value, transform: [{ translateY: 0 }] };
  });

  if (!isShown) return null;
  const layers = (
    <CloseButtonScope>
      {backdrop ? (
        <Backdrop
          level={backdropLevel}
          isBlurred={backdrop === 'blur'}
          color={color}
          opacity={opacity}
          blurAmount={blurAmount}
          blurType={blurType}
          onPress={backdropDismiss ? onClose : undefined}
        />
      ) : null}
      <Animated.View pointerEvents="box-none" style={[FIXED_POSITION, movement]}>
        <KeyboardAvoidingView
          behavior="padding"
          enabled={position !== 'full'}
          pointerEvents="box-none"
          style={[styles.fill, PLACES[position]]}
        >
          <View testID="modal-content-container" style={[position === 'full' && styles.fill, style]}>
            {children}
          </View>
        </KeyboardAvoidingView>
      </Animated.View>
    </CloseButtonScope>
  );
  if (!coverScreen || !HAS_OWN_WINDOWS) {
    return (
      <View pointerEvents="box-none" style={[FIXED_POSITION, { zIndex }]}>
        {layers}
      </View>
    );
  }
  return (
    <Modal
      visible
      transparent
      statusBarTranslucent
      hardwareAccelerated
      animationType="none"
      presentationStyle="overFullScreen"
      aria-label={label}
      supportedOrientations={['portrait', 'landscape']}
      onRequestClose={onBack ?? onClose}
    >
      <GestureHandlerRootView style={styles.fill}>{layers}</GestureHandlerRootView>
    </Modal>
  );
});
OrvikModal.displayName = 'OrvikModal';

interface BackdropProps {
  readonly level: SharedValue<number>;
  readonly isBlurred: boolean;
  readonly color: string;
  readonly opacity: number;
  readonly blurAmount?: number;
  readonly blurType?: string;
  readonly onPress?: () => void;
}

function Backdrop({ level, isBlurred, color, opacity, blurAmount, blurType, onPress }: BackdropProps) {
  const role = useBackdropRole();
  const { mode } = useTheme();
  // A layer that is itself translucent cannot blur what lies behind it.
  const full = isBlurred ? opacity : 1;
  const dimming = useAnimatedStyle(() => ({ opacity: level.value / full }));
  const surface = isBlurred ? (
    <BlurView
      blurType={blurType ?? getBackdropBlurType(mode)}
      blurAmount={blurAmount ?? DEFAULT_BLUR_AMOUNT}
      overlayColor={applyOpacity(color, opacity)}
      solidColor={color}
      style={FIXED_POSITION}
    />
  ) : null;

  return (
    <Animated.View style={[FIXED_POSITION, { backgroundColor: isBlurred ? undefined : color }, dimming]}>
      {onPress ? (
        <Pressable {...role} onPress={onPress} style={FIXED_POSITION}>
          {surface}
        </Pressable>
      ) : (
        surface
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});

const CENTER: ViewStyle = { alignItems: 'center', justifyContent: 'center' };
const PLACES: Readonly<Record<ModalPosition, ViewStyle>> = {
  center: CENTER,
  top: CENTER,
  bottom: { justifyContent: 'flex-end' },
  full: {},
};
