/** The screen that offers one card program: the brand, what it gives, what it costs, and the way to it. */

import { type NavigationProp, type ParamListBase, useFocusEffect, useNavigation } from '@react-navigation/native';
import { Children, type ReactNode, useCallback, useEffect, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, { useSharedValue } from 'react-native-reanimated';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useModal } from '@/shared/ui/modals/useModal';
import { EnteringSection } from '@/shared/ui/motion/EnteringSection';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';
import { SPRING_CONTENT } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ProgramFooter, type ProgramFooterProps } from './ProgramFooter';
import { ProgramHero, type ProgramHeroProps } from './ProgramHero';

interface ProgramScreenProps
  extends Pick<ProgramHeroProps, 'image' | 'logo' | 'title' | 'subtitle'>,
    Omit<ProgramFooterProps, 'onLayout' | 'isPinned'> {
  /** What the sections say is known. */
  readonly isReady: boolean;
  /** Each child is a section and arrives after the one above it. */
  readonly children?: ReactNode;
}

const ENTRANCE = { hero: true, heroDelay: 150, contentBaseDelay: 350, spring: SPRING_CONTENT } as const;
const MOST_SECTIONS = 4;
/** The picture's share of the window. */
const PICTURE = { ofWidth: 0.7, ofHeight: 0.28, ofLowHeight: 0.2 };
/** In a lower window, or with larger type, a footer over the content hides what there is to choose: there it follows it. */
const LOW = 600;

function useHeight(): [number, (event: LayoutChangeEvent) => void] {
  const [height, setHeight] = useState(0);
  const measure = useCallback(({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height), []);
  return [height, measure];
}

/** Under a form or a payment sheet, a swipe from the edge would take this screen away. */
function useGestureOnlyInFront(): void {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const isInFront = useModal().modalCount === 0;
  useEffect(() => navigation.setOptions({ gestureEnabled: isInFront }), [navigation, isInFront]);
}

export function ProgramScreen({ isReady, action, message, terms, children, ...brand }: ProgramScreenProps) {
  const { colors, spacing, size } = useTheme();
  const window = useWindowSize();
  const [captionHeight, measureCaption] = useHeight();
  const [footerHeight, measureFooter] = useHeight();
  const scrollY = useSharedValue(0);
  const scrollHandler = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      scrollY.value = contentOffset.y;
    },
  });
  const entrance = useStaggerEntrance({ ...ENTRANCE, sections: MOST_SECTIONS });
  const { enter } = entrance;
  useFocusEffect(
    useCallback(() => {
      if (isReady) enter();
    }, [isReady, enter]),
  );
  useScreenBackHandler();
  useDoNotDisturb();
  useGestureOnlyInFront();

  const isLow = window.height < LOW * getFontScale();
  const share = isLow ? PICTURE.ofLowHeight : PICTURE.ofHeight;
  const pictureHeight = Math.round(Math.min(window.width * PICTURE.ofWidth, window.height * share));
  // The logo stands on the picture's faded end, the words below it.
  const heroHeight = pictureHeight + captionHeight - (brand.logo ? size.m48 : 0);
  const surface = { backgroundColor: colors.background.primary };
  const content = { paddingHorizontal: spacing.xl, paddingVertical: spacing.xl, gap: spacing.xl };
  const footer = <ProgramFooter {...{ action, message, terms }} isPinned={!isLow} onLayout={measureFooter} />;
  return (
    <View style={[styles.screen, surface]}>
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header kind="over" containerStyle={styles.clear} />
      </View>
      <ProgramHero
        {...{ ...brand, pictureHeight, scrollY }}
        height={heroHeight}
        entrance={entrance.heroStyle}
        onCaptionLayout={measureCaption}
      />
      <Animated.ScrollView
        onScroll={scrollHandler}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingTop: heroHeight, paddingBottom: isLow ? 0 : footerHeight }}
      >
        <View style={[surface, content]}>
          {isReady
            ? Children.map(Children.toArray(children), (section, index) => (
                <EnteringSection {...{ entrance, index }}>{section}</EnteringSection>
              ))
            : null}
        </View>
        {isLow ? footer : null}
      </Animated.ScrollView>
      {isLow ? null : footer}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  clear: { backgroundColor: 'transparent' },
});
