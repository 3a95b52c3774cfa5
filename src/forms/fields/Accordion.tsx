/** A header, and a body that unfolds below it. */
import { type ReactNode, useEffect, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { DURATION_STANDARD, EASING_ACCORDION, SPRING_EXPAND } from '@/shared/ui/theme/motion';

interface AccordionProps {
  readonly header: ReactNode;
  readonly isExpanded: boolean;
  /** Opens with a little swing. */
  readonly bounce?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly children: ReactNode;
}

const MOVEMENT = { duration: DURATION_STANDARD, easing: EASING_ACCORDION };

export function Accordion({ header, isExpanded, bounce = false, style, children }: AccordionProps) {
  const [isThere, setIsThere] = useState(isExpanded);
  if (isExpanded && !isThere) setIsThere(true);
  const share = useSharedValue(isExpanded ? 1 : 0);
  const height = useSharedValue(0);

  useEffect(() => {
    const settle = (finished?: boolean) => {
      'worklet';
      if (finished && !isExpanded) scheduleOnRN(setIsThere, false);
    };
    share.value =
      isExpanded && bounce ? withSpring(1, SPRING_EXPAND, settle) : withTiming(isExpanded ? 1 : 0, MOVEMENT, settle);
  }, [isExpanded, bounce, share]);

  const unfolding = useAnimatedStyle(() =>
    // Fully open it is as high as its content, which may still grow.
    share.value === 1 ? { height: 'auto' } : { height: height.value * share.value },
  );
  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    height.value = nativeEvent.layout.height;
  };
  return (
    <View style={style}>
      {header}
      {isThere ? (
        <Animated.View style={[styles.body, unfolding]}>
          <View onLayout={measure}>{children}</View>
        </Animated.View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ body: { overflow: 'hidden' } });
