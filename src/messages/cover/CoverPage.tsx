/** A message's own cover, laid over its picture as soon as it is there. It can be looked at, and no more. */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { WebView } from '@/platform/webView';
import type { WebViewHandle } from '@/platform/webView/types';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { DURATION_QUICK, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { wholeScreen } from '../pages/constants';
import { readableFrom } from '../pages/paths';
import { useMessagePage } from '../pages/useMessagePage';

interface CoverPageProps {
  readonly message: Stored<Message>;
  readonly width: number;
  readonly isDebuggable?: boolean;
  /** It has come, or gone again. */
  readonly onLive: (isLive: boolean) => void;
}

/** Pages may have a way of their own to begin anew; for others every animation runs once more. */
const REPLAY = `(() => {
  if (typeof window.replayAnimation === 'function') return window.replayAnimation();
  const moving = [...document.querySelectorAll('*')].filter((element) => getComputedStyle(element).animationName !== 'none');
  for (const element of moving) element.style.animation = 'none';
  void document.body.offsetHeight;
  for (const element of moving) element.style.animation = '';
})(); true;`;

const staysHere = (url: string): boolean => /^(?:file:|data:|about:blank$)/.test(url);

export function CoverPage({ message, width, isDebuggable, onLive }: CoverPageProps) {
  const { page } = useMessagePage(message, 'cover', { ...wholeScreen(), width });
  const [losses, setLosses] = useState(0);
  if (!page) return null;
  // A new page, or one whose process was lost, gets a fresh view.
  const key = `${page.version} ${losses}`;
  return (
    <LoadedCover
      key={key}
      address={page.address}
      messageId={message.id}
      isDebuggable={isDebuggable}
      onLive={onLive}
      onLost={() => setLosses((count) => count + 1)}
    />
  );
}

interface LoadedCoverProps extends Pick<CoverPageProps, 'isDebuggable' | 'onLive'> {
  readonly address: string;
  readonly messageId: string;
  readonly onLost: () => void;
}

function LoadedCover({ address, messageId, isDebuggable, onLive, onLost }: LoadedCoverProps) {
  const view = useRef<WebViewHandle>(null);
  const presence = useSharedValue(0);
  const isLive = useRef(false);
  const [hasFailed, setFailed] = useState(false);
  const latest = useRef(onLive);
  latest.current = onLive;

  useEffect(() => () => latest.current(false), []);
  useEventSubscription(
    Events.MESSAGE_COVER_VISIBLE,
    (news) => {
      if (news.messageId === messageId && isLive.current) view.current?.runScript(REPLAY);
    },
    [messageId],
  );

  const settle = () => {
    isLive.current = true;
    latest.current(true);
  };
  const appear = () => {
    presence.value = withTiming(1, { duration: DURATION_QUICK, easing: EASING_SYMMETRIC }, (finished) => {
      if (finished) scheduleOnRN(settle);
    });
  };
  const fade = useAnimatedStyle(() => ({ opacity: presence.value }));
  // The picture below says enough.
  if (hasFailed) return null;
  return (
    <Animated.View style={[StyleSheet.absoluteFill, fade]}>
      <View {...unreachable(true)} pointerEvents="none" style={styles.page}>
        <WebView
          ref={view}
          uri={address}
          readsFilesIn={readableFrom(address)}
          isDebuggable={isDebuggable}
          playsByItself
          shouldLoad={staysHere}
          onLoad={appear}
          onError={() => setFailed(true)}
          onProcessGone={onLost}
          style={styles.page}
        />
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: 'transparent' } });

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Almost all of the cover can be seen from now on. */
    [Events.MESSAGE_COVER_VISIBLE]: { messageId: string };
  }
}
