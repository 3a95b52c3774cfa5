/** The gallery's page of cards that fly: from a row to the opened card, and back into the row. */
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import {
  createNativeStackNavigator,
  type NativeStackNavigationProp,
  type NativeStackScreenProps,
} from '@react-navigation/native-stack';
import { createRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { hiddenScreens } from '@/platform/stackTransitions';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { activateBackwardMorph, activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { useSharedElementTarget } from '@/shared/ui/morph/useSharedElementTarget';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { returnByNavigate } from '@/shared/ui/navigation/returnByNavigate';
import { keepScreensInPlace } from '@/shared/ui/navigation/ScreenInPlace';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type CardFaceData, CardFront } from '../CardFront';
import { CARD_ASPECT_RATIO, getCardBorderRadius } from '../cardGeometry';

type Screens = { List: undefined; Card: { cardId: string } };
type Navigation = NativeStackNavigationProp<Screens>;
const Stack = createNativeStackNavigator<Screens>();

const MARGIN = 24;
/** The navigator's frame; what flies asks for places in the window. */
const stage = createRef<View>();
/** On the opened screen, below its top. */
const CARD_TOP = 60;
const sized = (width: number) => ({ width, height: width / CARD_ASPECT_RATIO });

const CARDS: readonly CardFaceData[] = ['Harbour Roastery', 'Tin & Thread', 'Corner Books'].map((fullCardName) => ({
  id: fullCardName,
  image: { irregularShape: false, transparency: false, fitMode: 'cover' },
  front: { fullCardName, showCardName: true },
}));

export default function Flights() {
  const { colors } = useTheme();
  const contentStyle = { backgroundColor: colors.background.primary };
  return (
    <View ref={stage} style={styles.stage}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator
          screenOptions={{ headerShown: false, animation: 'none', contentStyle }}
          screenLayout={keepScreensInPlace}
          UNSTABLE_router={returnByNavigate}
        >
          <Stack.Screen name="List" component={List} />
          <Stack.Screen name="Card" component={Opened} options={hiddenScreens.covering} />
        </Stack.Navigator>
      </NavigationContainer>
    </View>
  );
}

function List() {
  return (
    <ScrollView contentContainerStyle={styles.list}>
      {CARDS.map((card, index) => (
        <Row key={card.id} card={card} width={index === 0 ? 96 : 300} />
      ))}
    </ScrollView>
  );
}

function Row({ card, width }: { readonly card: CardFaceData; readonly width: number }) {
  const navigation = useNavigation<Navigation>();
  const ref = useSharedElementSource(card.id);
  const open = () =>
    stage.current?.measureInWindow((x, y, stageWidth) => {
      const target = sized(stageWidth - 2 * MARGIN);
      const borderRadius = getCardBorderRadius(target.width);
      activateForwardMorph({
        id: card.id,
        element: { elementType: 'card', payload: { data: card } },
        source: ref,
        borderRadius: getCardBorderRadius(width),
        targetRect: { x: x + MARGIN, y: y + CARD_TOP, ...target, borderRadius },
        navigate: () => navigation.navigate('Card', { cardId: card.id }),
      });
    });
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={card.id} onPress={open}>
      <View ref={ref} collapsable={false} style={sized(width)}>
        <GroundedView id={card.id}>
          <CardFront data={card} slotSize={sized(width)} />
        </GroundedView>
      </View>
    </Pressable>
  );
}

function Opened({ route, navigation }: NativeStackScreenProps<Screens, 'Card'>) {
  const { cardId } = route.params;
  const card = CARDS.find(({ id }) => id === cardId);
  // As wide as the gallery's page lets the frame be.
  const size = sized(useWindowSize().width - 4 * MARGIN);
  const { ref, targetAnimatedStyle } = useSharedElementTarget(cardId, useReattachOnFocusAndResume());
  if (!card) return null;
  const close = () =>
    activateBackwardMorph({
      id: cardId,
      element: { elementType: 'card', payload: { data: card } },
      target: ref,
      borderRadius: getCardBorderRadius(size.width),
      navigate: navigation.goBack,
      fallback: navigation.goBack,
    });
  return (
    <View style={styles.opened}>
      <View ref={ref} collapsable={false} style={size}>
        <Animated.View style={targetAnimatedStyle}>
          <CardFront data={card} slotSize={size} />
        </Animated.View>
      </View>
      <OrvikText>The opened card</OrvikText>
      <OrvikButton title="Back" onPress={close} />
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { height: 640 },
  list: { gap: MARGIN, alignItems: 'flex-start' },
  opened: { paddingTop: CARD_TOP, paddingHorizontal: MARGIN, gap: MARGIN },
});
