/** The page of a message, connected with the app: it can keep answers, fill a bag and run actions of its card. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppletWebView } from '@/applets/page/AppletWebView';
import { ensurePageRuntime } from '@/applets/page/pageRuntime';
import { translateEntity } from '@/core/i18n/translateEntity';
import { logger } from '@/core/log/logger';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import type { PageScroll } from '@/platform/webView/types';
import { PageComing, PageFailed } from '@/shared/ui/browser/PageStates';
import { wholeScreen } from '../pages/constants';
import { readableFrom } from '../pages/paths';
import { useMessagePage } from '../pages/useMessagePage';
import type { MessageBag } from './messageBag';

const log = logger('MessageBodyViewer');

interface MessageBodyProps {
  readonly message: Stored<Message>;
  readonly bag: MessageBag | null;
  readonly isDebuggable: boolean;
  readonly onScroll: (scroll: PageScroll) => void;
}

/** The page waits for it: what it asks before would be lost. A page without a card is only looked at. */
function useRuntime({ id, cardId }: Message, bag: MessageBag | null): boolean {
  const [isReady, setReady] = useState(!cardId);
  useEffect(() => {
    if (!cardId) return;
    let isOpen = true;
    const { bags, bagName: name, policy } = bag ?? {};
    const key = `message-body-${id}`;
    const widgetParam = bag ? { bag: { name, policy } } : {};
    const runtime = ensurePageRuntime({ widgetId: key, cardId, widgetKey: key, widgetParam, bags }).catch((cause) => {
      log.warn('A message opens without its connection to the app', { messageId: id }, cause);
      return () => undefined;
    });
    void runtime.then(() => isOpen && setReady(true));
    return () => {
      isOpen = false;
      void runtime.then((end) => end());
    };
  }, [id, cardId, bag]);
  return isReady;
}

export function MessageBody({ message, bag, isDebuggable, onScroll }: MessageBodyProps) {
  const isReady = useRuntime(message, bag);
  const { page, hasFailed, retry } = useMessagePage(message, 'body', wholeScreen(useSafeAreaInsets()), true);
  if (hasFailed) return <PageFailed onRetry={retry} />;
  if (!page || !isReady) {
    return (
      <View style={styles.page}>
        <PageComing />
      </View>
    );
  }
  return (
    <AppletWebView
      key={page.version}
      source={{ uri: page.address, readsFilesIn: readableFrom(page.address) }}
      widgetId={`message-body-${message.id}`}
      title={translateEntity(message, 'subject')}
      layout={{ edgeToEdgeTop: true, edgeToEdgeBottom: true }}
      avoidsKeyboard
      isDebuggable={isDebuggable}
      onScroll={onScroll}
      onRetry={async () => retry()}
    />
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
