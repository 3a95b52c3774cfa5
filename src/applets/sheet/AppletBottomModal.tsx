/** A brand's page in a sheet: it says how much room it needs, and closes itself with an answer. */
import { useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { getValue } from '@/core/util/objects';
import { useWindowSize } from '@/platform/windowSize';
import type { PageSettings } from '@/shared/ui/browser/pageSettings';
import { useSpeakerHeight } from '@/shared/ui/primitives/Speaker';
import { type AppletSource, AppletWebView } from '../page/AppletWebView';
import { APPLET_BOTTOM_MODAL_INITIAL_HEIGHT, fitPage, marginOf } from './sheetSizes';

interface AppletBottomModalProps {
  readonly widgetId: string;
  readonly source: AppletSource;
  readonly title?: string;
  readonly settings?: PageSettings;
  readonly edgeToEdgeTop: boolean;
  readonly edgeToEdgeBottom: boolean;
  readonly hideHandle: boolean;
  /** The brand's own. */
  readonly containerStyle?: ViewStyle;
  /** Answers what to show then. */
  readonly onRetry?: () => Promise<AppletSource>;
  /** Takes what the page closes with. */
  readonly onAnswer: (result: unknown) => void;
  /** Only for a sheet that follows the height of its page. */
  readonly onResize?: (sheetHeight: number) => void;
  /** Closes the sheet. */
  readonly onClose: () => void;
}

export function AppletBottomModal(props: AppletBottomModalProps) {
  const { widgetId, title, settings, edgeToEdgeTop, edgeToEdgeBottom, hideHandle, onRetry, onResize } = props;
  const [shown, setShown] = useState({ source: props.source, run: 0 });
  const renew = async () => {
    const source = await onRetry?.();
    if (source) setShown(({ run }) => ({ source, run: run + 1 }));
  };
  const latest = useRef(props);
  latest.current = props;
  const insets = useSafeAreaInsets();
  const { height: windowHeight } = useWindowSize();
  const speakerHeight = useSpeakerHeight();
  const margin = speakerHeight ? 0 : marginOf(hideHandle);
  const above = speakerHeight + margin;
  const [height, setHeight] = useState(APPLET_BOTTOM_MODAL_INITIAL_HEIGHT);

  useEventSubscription(
    Events.WIDGET_RESIZE,
    ({ sourceWidgetId, height: wanted }) => {
      if (sourceWidgetId !== widgetId || !latest.current.onResize) return;
      const room = { windowHeight, insets, edgeToEdgeTop, edgeToEdgeBottom, above };
      const { page, sheet } = fitPage(wanted, room);
      setHeight(page);
      latest.current.onResize(sheet);
    },
    [widgetId, windowHeight, insets, above],
  );

  useEventSubscription(
    Events.WIDGET_CLOSED,
    (news) => {
      if (getValue(news, 'sourceWidgetId') !== widgetId || getValue(news, 'source') !== EventSource.BRIDGE) return;
      latest.current.onAnswer(getValue(news, 'result'));
      latest.current.onClose();
    },
    [widgetId],
  );

  return (
    <View style={[styles.page, { marginTop: margin }, onResize ? { height } : styles.whole, props.containerStyle]}>
      <AppletWebView
        key={shown.run}
        source={shown.source}
        widgetId={widgetId}
        title={title}
        settings={settings}
        layout={{ edgeToEdgeTop, edgeToEdgeBottom, insets }}
        onRetry={renew}
        onLoad={() => {
          const target = { targetType: 'overlay' };
          globalEventEmitter.emit(Events.NAVIGATION_TARGET_READY, target, 'AppletBottomModal');
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { overflow: 'hidden', flexShrink: 1 },
  whole: { flex: 1 },
});
