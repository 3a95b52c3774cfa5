/** A card that sinks under the finger and turns over, and sections that arrive in order. */
import { useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { useFlip } from '@/shared/ui/motion/useFlip';
import { useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION, FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Row, Section } from './parts';

const CARD = { width: 240, height: 150 };

export function Turns() {
  return (
    <Section title="Motion">
      <Row>
        <Card />
        <Arrivals />
      </Row>
    </Section>
  );
}

function Card() {
  const { colors, borderRadius } = useTheme();
  const { flip, frontProps, backProps, frontAnimatedStyle, backAnimatedStyle, scaleAnimatedStyle } = useFlip();
  const { animatedStyle, handlePress, handlePressIn, handlePressOut, ref } = useTouchFeedback({
    onPress: () => flip(),
  });
  return (
    <Pressable
      ref={ref}
      accessibilityRole="button"
      accessibilityLabel="Turn the card"
      onPress={handlePress}
      onPressIn={handlePressIn}
      onPressOut={handlePressOut}
    >
      <Animated.View style={animatedStyle}>
        <Animated.View style={[CARD, scaleAnimatedStyle]}>
          <Animated.View {...frontProps} style={[FIXED_POSITION, frontAnimatedStyle]}>
            <CachedImage source={IMAGES.CARD_DEFAULT} style={[CARD, { borderRadius: borderRadius.lg }]} />
          </Animated.View>
          <Animated.View
            {...backProps}
            style={[
              FIXED_POSITION,
              FLEX_ROW_CENTER,
              { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg },
              backAnimatedStyle,
            ]}
          >
            <OrvikText weight="bold">4006 3813 3393 1</OrvikText>
          </Animated.View>
        </Animated.View>
      </Animated.View>
    </Pressable>
  );
}

function Arrivals() {
  const entrance = useStaggerEntrance({ sections: 3, hero: true });
  const { enter } = entrance;
  useEffect(enter, [enter]);
  const sections = {
    'Section 1': useSectionStyle(entrance, 0),
    'Section 2': useSectionStyle(entrance, 1),
    'Section 3': useSectionStyle(entrance, 2),
  };
  return (
    <View style={styles.column}>
      <Animated.View style={entrance.heroStyle}>
        <OrvikBadge color="brand" content="Hero" />
      </Animated.View>
      {Object.entries(sections).map(([name, style]) => (
        <Animated.View key={name} style={style}>
          <OrvikText>{name}</OrvikText>
        </Animated.View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ column: { alignItems: 'flex-start', gap: 6 } });
