/** An open message, over whatever was there before. */

import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { openPageBag } from '@/applets/bag/pageBag';
import { useBagQuantity } from '@/applets/screen/useBagQuantity';
import { NETWORK } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { translateEntity } from '@/core/i18n/translateEntity';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { useMessage } from '@/data/hooks/messages';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { useFocusTrap } from '@/platform/focusTrap';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { usePresence } from '@/shared/ui/primitives/usePresence';
import { FloatingToolbar } from '@/shared/ui/scrolling/FloatingToolbar';
import { useScrollBehavior } from '@/shared/ui/scrolling/useScrollBehavior';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_FAST, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { groundOf, readPageSource } from './pages/pageSource';
import { CoverAlone } from './screen/CoverAlone';
import { MessageBody } from './screen/MessageBody';
import { MessageToolbar } from './screen/MessageToolbar';
import { type MessageBag, useMessageBag } from './screen/messageBag';
import { readMessageParams } from './screen/screenParams';
import { useAdditions } from './screen/useAdditions';
import { useGrowth } from './screen/useGrowth';

const EMITTER = 'MessageScreen';
const log = logger(EMITTER);

export function MessageScreen() {
  const { params } = useRoute();
  const { messageId } = readMessageParams(params);
  const message = useMessage(messageId);
  // One that is deleted while somebody reads it can be read to its end.
  const wasThere = useRef(false);
  wasThere.current ||= message !== null && !message.deletedAt;
  if (message && wasThere.current) return <OpenMessage key={messageId} message={message} />;
  return <Absence />;
}

/** Deleted meanwhile: what a link names and the phone lacks is fetched before this screen opens. */
function Absence() {
  const navigation = useNavigation();
  const { colors } = useTheme();
  useEffect(() => {
    if (navigation.canGoBack()) navigation.goBack();
    void showErrorToast(errMessage(NETWORK.REQUEST_NOT_FOUND));
  }, [navigation]);
  return <View style={[styles.screen, { backgroundColor: colors.background.primary }]} />;
}

function OpenMessage({ message }: { readonly message: Stored<Message> }) {
  const { params } = useRoute();
  const navigation = useNavigation();
  const { sourceFrame, widgetKey, ground, testMode } = readMessageParams(params);
  const { colors, mode } = useTheme();
  const { id } = message;
  const backgroundColor = groundOf(message) ?? ground(mode) ?? colors.background.primary;
  const growth = useGrowth(id, sourceFrame);
  // The page keeps its height while more and more of it is seen.
  const [height, setHeight] = useState<number | '100%'>('100%');
  const bag = useMessageBag(message);
  const { handleScroll } = useScrollBehavior({ bottomBarType: 'toolbar', headerMode: 'auto-hide', minScrollY: 50 });
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();

  useTargetReady(widgetKey);
  useEffect(() => {
    getPartyServices()
      .messageRepository.markAsViewed(id)
      .catch((cause: unknown) => log.warn('A message stays unread', { messageId: id }, cause));
  }, [id]);

  const leave = useCallback(() => {
    if (navigation.canGoBack()) navigation.goBack();
  }, [navigation]);
  return (
    <View
      ref={useFocusTrap(useIsFocused())}
      role="dialog"
      aria-modal
      aria-label={translateEntity(message, 'subject')}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={styles.screen}
    >
      <Animated.View style={[styles.page, { backgroundColor }, growth]}>
        <View style={[styles.content, { height }]}>
          {readPageSource(message, 'body') ? (
            <MessageBody
              message={message}
              bag={bag}
              isDebuggable={testMode}
              onScroll={({ offset, contentHeight, viewHeight }) => handleScroll(offset, contentHeight, viewHeight)}
            />
          ) : (
            <CoverAlone message={message} isDebuggable={testMode} />
          )}
          <BackButton onPress={leave} />
          {bag ? <BagBar bag={bag} messageId={id} /> : null}
        </View>
      </Animated.View>
    </View>
  );
}

/** Goes and comes with the scrolling of the page. */
function BackButton({ onPress }: { readonly onPress: () => void }) {
  const [isShown, setShown] = useState(true);
  useEventSubscription(Events.UI_HEADER_SHOW, () => setShown(true));
  useEventSubscription(Events.UI_HEADER_HIDE, () => setShown(false));
  const { presence, isGone } = usePresence(isShown, { duration: DURATION_FAST, easing: EASING_SYMMETRIC });
  const fade = useAnimatedStyle(() => ({ opacity: presence.value }));
  return (
    <Animated.View pointerEvents="box-none" style={[FIXED_TOP_POSITION, { display: isGone ? 'none' : 'flex' }, fade]}>
      <Header kind="deeper" onLeave={onPress} containerStyle={styles.clear} />
    </Animated.View>
  );
}

/** Only there while something is in the bag. */
function BagBar({ bag, messageId }: { readonly bag: MessageBag; readonly messageId: string }) {
  const quantity = useBagQuantity(bag, bag.bags, useAdditions());
  const open = async () => {
    try {
      await openPageBag(bag, { bags: bag.bags, bus: globalEventEmitter, sourceId: `message-${messageId}` });
    } catch (cause) {
      log.warn('The bag did not open', {}, cause);
    }
  };
  return (
    <FloatingToolbar hidden={quantity === 0}>
      <MessageToolbar bagQuantity={quantity} onBagPress={open} />
    </FloatingToolbar>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { width: '100%', overflow: 'hidden', transformOrigin: 'top left' },
  content: { width: '100%' },
  clear: { backgroundColor: 'transparent' },
});
