/** The box of an option's card: it makes room for its neighbours, and one alone takes the whole row. */
import { useEffect, useRef } from 'react';
import type { ViewProps } from 'react-native';
import Animated, { LinearTransition, ZoomIn } from 'react-native-reanimated';
import { isSameValue } from '@/core/util/sameValue';
import type { InputStyles, StyleParts } from '@/forms/inputs/kit/contract';
import type { Theme } from '@/shared/ui/theme/theme';
import type { Instance } from './instances';

const MOVE = LinearTransition.springify().damping(28).stiffness(200);
const ARRIVE = ZoomIn.springify().damping(35).stiffness(180);

export function MovingCard({ isArriving = false, ...box }: ViewProps & { readonly isArriving?: boolean }) {
  return <Animated.View layout={MOVE} entering={isArriving ? ARRIVE : undefined} {...box} />;
}

/** Ids of those that have just joined others of their option; the first one of all takes its option's own card. */
export function useArrivals(instances: readonly Instance[]): ReadonlySet<string> {
  const before = useRef(instances);
  useEffect(() => {
    before.current = instances;
  });
  const isNew = ({ id, option }: Instance) =>
    before.current.every((known) => known.id !== id) &&
    before.current.some((known) => isSameValue(known.option, option));
  return new Set(instances.filter(isNew).map(({ id }) => id));
}

/** The picture on the left, the texts beside it, and the tag at the end. */
export function fullWidthParts(
  { size, spacing, borderRadius, borderWidth }: Theme,
  parts: InputStyles = {},
): StyleParts {
  const picture = {
    width: size.m96,
    height: size.m96,
    borderTopRightRadius: 0,
    borderBottomLeftRadius: borderRadius.sm - borderWidth.xxs,
  };
  return {
    wrapper: [
      { width: '100%', minHeight: size.m96 + 2 * borderWidth.xxs },
      parts.optionWrapper,
      parts.fullWidthOptionWrapper,
    ],
    content: [{ flexDirection: 'row' }, parts.optionContent],
    image: [picture, parts.optionImage, parts.fullWidthOptionImage],
    textContainer: [
      { flex: 1, alignSelf: 'center', paddingBottom: spacing.md },
      parts.optionTextContainer,
      parts.fullWidthOptionTextContainer,
    ],
    tag: [{ left: 'auto', right: spacing.md }, parts.optionTag, parts.fullWidthOptionTag],
  };
}
