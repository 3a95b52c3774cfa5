/** The cards behind the one on top of a stack: their upper edges look out over it. */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EDGE_INSET, OFFER_BORDER_RADIUS_KEY } from '../cardMeasures';
import { EDGES } from './edges';

interface StackEdgesProps {
  /** How far the face lies below the top. */
  readonly offset: SharedValue<number>;
  readonly visibility: SharedValue<number>;
  /** Of the edges at rest without an offset. */
  readonly height: number;
}

const FADE = 4;

export const StackEdges = memo(function StackEdges(props: StackEdgesProps) {
  return EDGES.map((edge) => <Edge key={edge.depth} {...props} edge={edge} />);
});

function Edge({ offset, visibility, height, edge }: StackEdgesProps & { readonly edge: (typeof EDGES)[number] }) {
  const { colors, borderRadius, borderWidth } = useTheme();
  const { depth, opacity, borderOpacity, tops, from } = edge;
  const [offsets, places] = tops;
  const place = useAnimatedStyle(() => ({
    top: interpolate(offset.value, offsets, places, 'clamp'),
    height: height - offset.value,
    opacity: visibility.value * interpolate(offset.value, [from, from + FADE], [0, 1], 'clamp'),
  }));
  const look = {
    left: depth * EDGE_INSET,
    right: depth * EDGE_INSET,
    borderRadius: borderRadius[OFFER_BORDER_RADIUS_KEY],
    borderWidth: borderWidth.xxs,
    backgroundColor: applyOpacity(colors.background.elevated, opacity),
    borderColor: applyOpacity(colors.border.primary, borderOpacity * 0.25),
  };
  return <Animated.View pointerEvents="none" style={[styles.edge, look, place]} />;
}

const styles = StyleSheet.create({ edge: { position: 'absolute' } });
