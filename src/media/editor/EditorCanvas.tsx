/** The picture under its frame. Outside it is dim and, as long as nobody touches it, out of focus. */
import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { files } from '@/platform/files';
import { DURATION_FAST, DURATION_LONG } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Handle, Point, Scene, Size } from '../geometry/scene';
import type { LoadedPicture } from './loadPicture';
import type { HeldByFingers } from './useEditorTouch';

const CALM_AFTER_MS = 800;
const DIM_AT_REST = 0.7;
const DIM_TOUCHED = 0.8;
const BORDER_TOUCHED = 0.8;
const ARM_OF_CORNER = 28;
const ARM_OF_SIDE = 44;
const STROKE = 6;

interface PlacedPictureProps {
  readonly uri: string;
  readonly scene: SharedValue<Scene>;
  readonly picture: Size;
  /** At which it is laid out: drawing then only moves, turns and scales it. */
  readonly baseScale: number;
  readonly isInFrame?: boolean;
  readonly onShown?: () => void;
}

function PlacedPicture({ uri, scene, picture, baseScale, isInFrame = false, onShown }: PlacedPictureProps) {
  const width = picture.width * baseScale;
  const height = picture.height * baseScale;
  const place = useAnimatedStyle(() => {
    const { x, y, scale, rotation, left, top } = scene.value;
    return {
      transform: [
        { translateX: isInFrame ? x - left : x },
        { translateY: isInFrame ? y - top : y },
        { rotate: `${rotation}rad` },
        { scale: scale / baseScale },
      ],
    };
  });
  return (
    <Animated.View style={[styles.placed, { width, height, left: -width / 2, top: -height / 2 }, place]}>
      <Image
        source={{ uri: files.toUri(uri) }}
        allowDownscaling={false}
        contentFit="fill"
        onLoadEnd={onShown}
        style={styles.filling}
      />
    </Animated.View>
  );
}

function HandleMark({ handle, hold }: { readonly handle: Handle; readonly hold: HeldByFingers }) {
  const { colors } = useTheme();
  const { across, down } = handle;
  const held = colors.semantic.info.main;
  const color = useAnimatedStyle(() => {
    const isHeld = hold.value?.fingers.some(
      (finger) => finger.handle?.across === across && finger.handle.down === down,
    );
    return { borderColor: hold.value?.isPulling && isHeld ? held : '#FFFFFF' };
  });
  const isCorner = across !== 0 && down !== 0;
  const arm = isCorner ? ARM_OF_CORNER : ARM_OF_SIDE;
  const place: ViewStyle = {
    ...(across < 0
      ? { left: -STROKE / 2 }
      : across > 0
        ? { right: -STROKE / 2 }
        : ({ left: '50%', marginLeft: -arm / 2 } as const)),
    ...(down < 0
      ? { top: -STROKE / 2 }
      : down > 0
        ? { bottom: -STROKE / 2 }
        : ({ top: '50%', marginTop: -arm / 2 } as const)),
    width: across === 0 || isCorner ? arm : STROKE,
    height: down === 0 || isCorner ? arm : STROKE,
    borderLeftWidth: across < 0 ? STROKE : 0,
    borderRightWidth: across > 0 ? STROKE : 0,
    borderTopWidth: down < 0 ? STROKE : 0,
    borderBottomWidth: down > 0 ? STROKE : 0,
  };
  return <Animated.View style={[styles.handle, place, color]} />;
}

interface EditorCanvasProps {
  readonly scene: SharedValue<Scene>;
  readonly picture: LoadedPicture;
  readonly baseScale: number;
  /** Of the editor, in its room. */
  readonly middle: Point;
  readonly isRound: boolean;
  readonly handles: readonly Handle[];
  readonly hold: HeldByFingers;
  readonly isTouched: SharedValue<boolean>;
  /** The picture has come into the frame. */
  readonly onShown: () => void;
}

export function EditorCanvas(props: EditorCanvasProps) {
  const { scene, picture, baseScale, middle, isRound, handles, hold, isTouched, onShown } = props;
  const unrest = useDerivedValue(() =>
    isTouched.value
      ? withTiming(1, { duration: DURATION_FAST })
      : withDelay(CALM_AFTER_MS, withTiming(0, { duration: DURATION_LONG })),
  );
  const soft = useAnimatedStyle(() => ({ opacity: 1 - unrest.value }));
  const dim = useAnimatedStyle(() => ({ opacity: DIM_AT_REST + (DIM_TOUCHED - DIM_AT_REST) * unrest.value }));
  const grid = useAnimatedStyle(() => ({ opacity: unrest.value / 2 }));
  const border = useAnimatedStyle(() => ({ opacity: 1 - (1 - BORDER_TOUCHED) * unrest.value }));
  const frame = useAnimatedStyle(() => {
    const { left, top, right, bottom } = scene.value;
    return { left, top, width: right - left, height: bottom - top };
  });
  const shape = isRound ? styles.round : undefined;
  const placed = { scene, picture, baseScale };
  const stage = (children: ReactNode) => (
    <View style={[styles.stage, { left: middle.x, top: middle.y }]}>{children}</View>
  );
  return (
    <View style={styles.canvas} aria-hidden>
      {stage(
        <>
          <PlacedPicture {...placed} uri={picture.shownUri} />
          <Animated.View style={soft}>
            <PlacedPicture {...placed} uri={picture.softUri} />
          </Animated.View>
        </>,
      )}
      <Animated.View style={[StyleSheet.absoluteFill, styles.dim, dim]} />
      {stage(
        <>
          <Animated.View style={[styles.frame, styles.cut, shape, frame]}>
            <PlacedPicture {...placed} uri={picture.shownUri} isInFrame onShown={onShown} />
          </Animated.View>
          <Animated.View testID="crop-frame" style={[styles.frame, frame]}>
            <Animated.View style={[StyleSheet.absoluteFill, grid]}>
              <View style={[styles.line, styles.upright, { left: '33.33%' }]} />
              <View style={[styles.line, styles.upright, { left: '66.67%' }]} />
              <View style={[styles.line, styles.level, { top: '33.33%' }]} />
              <View style={[styles.line, styles.level, { top: '66.67%' }]} />
            </Animated.View>
            <Animated.View style={[StyleSheet.absoluteFill, styles.border, shape, border]} />
            {handles.map((handle) => (
              <HandleMark key={`${handle.across} ${handle.down}`} handle={handle} hold={hold} />
            ))}
          </Animated.View>
        </>,
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  canvas: { ...StyleSheet.absoluteFill, backgroundColor: '#000000', overflow: 'hidden' },
  stage: { position: 'absolute', width: 0, height: 0 },
  placed: { position: 'absolute' },
  filling: { width: '100%', height: '100%' },
  dim: { backgroundColor: '#000000' },
  frame: { position: 'absolute' },
  cut: { overflow: 'hidden' },
  round: { borderRadius: 9999 },
  border: { borderWidth: 1, borderColor: '#FFFFFF' },
  line: { position: 'absolute', backgroundColor: '#FFFFFF', boxShadow: '1px 1px 1px rgba(0, 0, 0, 0.2)' },
  upright: { top: 0, bottom: 0, width: 1 },
  level: { left: 0, right: 0, height: 1 },
  handle: { position: 'absolute', borderRadius: 2 },
});
