/**
 * What a card shows above its tear line: a picture, and words on paper that is drawn up over it. The words come
 * first. The picture gives them of its room, and what finds none all the same scrolls under a fog, so that no line
 * is cut through.
 */
import { type ReactNode, type Ref, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PosterFaceProps {
  readonly ref?: Ref<Animated.ScrollView>;
  /** Follows the scrolling, for what moves with it. */
  readonly offset: SharedValue<number>;
  /** Of the picture: what it has at most, unless its heading needs more, and what the words leave it at least. */
  readonly heights: { readonly most: number; readonly least: number };
  /** The colour of what the words stand on. */
  readonly paper: string;
  /** Fills its box and stays where it is. */
  readonly picture: ReactNode;
  /** Lies over the picture and goes up with the words. */
  readonly heading?: ReactNode;
  /** Absent on a card that has no back. */
  readonly onTurn?: (touch?: FlipTouch) => void;
  readonly children: ReactNode;
}

export function PosterFace({ ref, offset, heights, paper, picture, heading, onTurn, children }: PosterFaceProps) {
  const { spacing } = useTheme();
  const { most, least } = heights;
  const room = useSharedValue(most);
  const [headingHeight, setHeadingHeight] = useState(0);
  const onScroll = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      'worklet';
      offset.value = contentOffset.y;
    },
  });
  // Pulled down it grows, in place of leaving a gap.
  const stretch = useAnimatedStyle(() => ({ height: room.value + Math.max(0, -offset.value) }));
  return (
    <View style={styles.face}>
      <Animated.View style={[styles.picture, stretch]}>{picture}</Animated.View>
      <Animated.ScrollView
        ref={ref}
        style={styles.face}
        contentContainerStyle={styles.content}
        onScroll={onScroll}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
      >
        <Pressable accessible={false} tabIndex={-1} onPress={onTurn} style={styles.content}>
          <View
            onLayout={({ nativeEvent }) => {
              room.value = nativeEvent.layout.height;
            }}
            style={[styles.window, { minHeight: least, maxHeight: Math.max(most, headingHeight) }]}
          >
            {heading && (
              <View onLayout={({ nativeEvent }) => setHeadingHeight(nativeEvent.layout.height)}>{heading}</View>
            )}
          </View>
          <View style={[styles.content, { backgroundColor: paper, paddingBottom: spacing.lg }]}>{children}</View>
        </Pressable>
      </Animated.ScrollView>
      <View pointerEvents="none" style={styles.fog}>
        <Fog isUpward color={paper} height={spacing.xxl} denseHeight={spacing.xs} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  face: { flex: 1 },
  content: { flexGrow: 1 },
  picture: { position: 'absolute', top: 0, left: 0, right: 0, overflow: 'hidden' },
  // Takes all that the words leave, long before the paper below them grows.
  window: { flexGrow: 1000, justifyContent: 'flex-end' },
  fog: { position: 'absolute', left: 0, right: 0, bottom: 0 },
});
