/** One card at its full size: a tap turns it over to its code. */
import { useIsFocused } from '@react-navigation/native';
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardBorderRadius, getCardContentSize, getCardDetailPosition } from '@/cards/face/geometry';
import type { WalletRoutes } from '@/cards/list/routes';
import { activateBackwardMorph } from '@/cards/morph/orchestrator';
import { useSharedElementTarget } from '@/cards/morph/useSharedElementTarget';
import { CardFull, type CardFullHandle } from '@/cards/presentation/CardFull';
import { useCardRenderData } from '@/cards/presentation/useCardRenderData';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { clock } from '@/platform/clock';
import { Header } from '@/shared/ui/headers/Header';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardWidgets } from './CardWidgets';

type Props = NativeStackScreenProps<WalletRoutes, 'CardDetail'>;

export function CardDetailScreen({ route, navigation }: Props) {
  const { cardId, morphOnBack = false } = route.params;
  const { renderData, card } = useCardRenderData(cardId);
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const slot = useCardSize();
  const position = getCardDetailPosition(top, theme);
  const tick = useReattachOnFocusAndResume();
  const { ref, targetAnimatedStyle } = useSharedElementTarget(cardId, tick);
  const face = useRef<CardFullHandle>(null);

  useMarkUsed(cardId);

  // Deleted or taken back elsewhere, while it was open.
  const isGone = card === null || card.deletedAt !== null;
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isGone && isFocused && navigation.canGoBack()) navigation.goBack();
  }, [isGone, isFocused, navigation]);

  const isLeaving = useRef(false);
  const goBack = () => {
    if (isLeaving.current || !navigation.canGoBack()) return;
    isLeaving.current = true;
    const leave = () => navigation.goBack();
    if (!morphOnBack || !renderData) return leave();
    const land = () =>
      globalEventEmitter.emit(
        Events.UI_CARD_LIST_PREPARE_FOR_LANDING,
        {
          cardId,
          callback: (destinationRect) => {
            if (!destinationRect) return leave();
            activateBackwardMorph({
              id: cardId,
              element: { elementType: 'card', payload: { data: renderData } },
              target: ref,
              borderRadius: getCardBorderRadius(size.width),
              destinationRect,
              navigate: leave,
              fallback: leave,
            });
          },
        },
        'CardDetailScreen',
      );
    // Only its front flies.
    if (face.current?.isFlipped()) face.current.flip(undefined, { onComplete: land });
    else land();
  };
  useScreenBackHandler({ onBack: goBack });

  const size = getCardContentSize(renderData?.image, slot);
  return (
    <View style={styles.screen}>
      <Header
        title={renderData?.brandName}
        leftButton={{ icon: { name: 'arrow_back_ios_new', type: 'material' }, onPress: goBack }}
      />
      {renderData && (
        <View style={[styles.slot, slot, { top: position.y, left: position.x }]}>
          <View ref={ref} collapsable={false}>
            <Animated.View style={targetAnimatedStyle}>
              <CardFull ref={face} data={renderData} containerSize={size} reattachTick={tick} showBadge={false} />
            </Animated.View>
          </View>
        </View>
      )}
      <View style={[styles.widgets, { top: position.y + slot.height, bottom }]}>
        <CardWidgets cardId={cardId} />
      </View>
    </View>
  );
}

/** What was used last stands first in the wallet. */
function useMarkUsed(cardId: string): void {
  // Not while the card still flies.
  useEffect(() => clock.whenIdle(() => getPartyServices().cardRepository.markUsed(cardId)), [cardId]);
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  slot: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  widgets: { position: 'absolute', left: 0, right: 0 },
});
