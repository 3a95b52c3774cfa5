/** What a brand has written to the holder of its card, newest first. */

import { useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, View, type ViewToken } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useMessage } from '@/data/hooks/messages';
import { MessageKind } from '@/data/records/message';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { SwipeableListProvider } from '@/shared/ui/lists/SwipeableList';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { coverWidthIn } from './coverWidth';
import { Entrance } from './list/Entrance';
import { prepareMessage, preparePictures, readCover } from './list/reading';
import { useListedMessages } from './list/useListedMessages';
import { MessageCoverCard } from './MessageCoverCard';
import { readListParams } from './screen/screenParams';

const EMITTER = 'MessageListScreen';
const AHEAD = 3;
const STEP_MS = 100;

/** Half of what is seen, or all of the message: long enough to have read its cover. */
const READ = { viewAreaCoveragePercentThreshold: 50, minimumViewTime: 500 };
const IN_SIGHT = { itemVisiblePercentThreshold: 88, minimumViewTime: 120 };

interface Report {
  readonly viewableItems: readonly ViewToken<string>[];
  readonly changed: readonly ViewToken<string>[];
}

/** Of a list, the one that was not there before. The first ones count as known. */
function useArrival(ids: readonly string[]): string | undefined {
  const known = useRef<ReadonlySet<string>>(new Set());
  const arrived = known.current.size > 0 ? ids.find((id) => !known.current.has(id)) : undefined;
  useEffect(() => {
    known.current = new Set(ids);
  }, [ids]);
  return arrived;
}

export function MessageListScreen() {
  const { params } = useRoute();
  const { cardId, kinds, title, widgetKey, testMode } = readListParams(params);
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const width = coverWidthIn(useWindowSize().width);
  const ids = useListedMessages(cardId, kinds);
  const arrived = useArrival(ids);
  const [isEntering, setEntering] = useState(true);
  const [canDeleteAll, setDeleteAll] = useState(false);
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();

  useTargetReady(widgetKey);

  const hadSome = useRef(false);
  useEffect(() => {
    if (ids.length > 0) hadSome.current = true;
    else if (hadSome.current && navigation.canGoBack()) navigation.goBack();
  }, [ids, navigation]);

  useEffect(() => {
    const timers = ids.slice(0, AHEAD).map((id, turn) => setTimeout(() => prepareMessage(id, width), turn * STEP_MS));
    return () => {
      for (const timer of timers) clearTimeout(timer);
    };
  }, [ids, width]);

  useEffect(() => preparePictures(ids.slice(0, 2 * AHEAD), AHEAD), [ids]);

  // The list takes its rules once and for all.
  const latest = useRef({ ids, width });
  latest.current = { ids, width };
  const [rules] = useState(() => {
    const handled = new Set<string>();
    const look = ({ viewableItems }: Report) => {
      if (viewableItems.length === 0) return;
      setEntering(false);
      const { ids: listed, width: shownWidth } = latest.current;
      for (const { item } of viewableItems) {
        if (handled.has(item)) continue;
        handled.add(item);
        void readCover(item);
        prepareMessage(item, shownWidth);
      }
      const next = 1 + Math.max(...viewableItems.map(({ index }) => index ?? 0));
      for (const id of listed.slice(next, next + AHEAD)) prepareMessage(id, shownWidth);
    };
    const greet = ({ changed }: Report) => {
      for (const { item: messageId, isViewable } of changed) {
        if (isViewable) globalEventEmitter.emit(Events.MESSAGE_COVER_VISIBLE, { messageId }, EMITTER);
      }
    };
    return [
      { viewabilityConfig: READ, onViewableItemsChanged: look },
      { viewabilityConfig: IN_SIGHT, onViewableItemsChanged: greet },
    ];
  });

  const allowDeletion = useCallback(() => {
    feel('notificationSuccess');
    setDeleteAll(true);
  }, []);

  const isReceipts = kinds.length === 1 && kinds[0] === MessageKind.RECEIPT;
  const text = title ?? t(isReceipts ? 'widgets.receipt_other' : 'widgets.message_other');
  const master = useCardMaster(useCard(cardId, ['masterId'])?.masterId, ['brand']);
  const logo = master?.brand?.logos[0];
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header
          kind="deeper"
          fogGradient
          title={text}
          logoUrl={logo?.thumbnail || logo?.front}
          badge={ids.length}
          onTitleLongPress={allowDeletion}
        />
      </View>
      <SwipeableListProvider>
        <FlatList
          data={ids}
          keyExtractor={(id) => id}
          renderItem={({ item: id, index }) => (
            <Entrance turn={isEntering ? index : null} hasArrived={id === arrived}>
              <Row id={id} width={width} canDelete={canDeleteAll} isDebuggable={testMode} />
            </Entrance>
          )}
          ItemSeparatorComponent={() => <View style={{ height: spacing.xl }} />}
          viewabilityConfigCallbackPairs={rules}
          // Each cover in the window is a page of its own.
          windowSize={3}
          initialNumToRender={3}
          maxToRenderPerBatch={2}
          {...(ids.length > 0 && { accessibilityRole: 'list', accessibilityLabel: t('message.feed') })}
          contentContainerStyle={{
            alignItems: 'center',
            paddingTop: (top || spacing.md) + size.headerBar + spacing.lg,
            paddingBottom: bottom + spacing.xxl,
          }}
          ListEmptyComponent={<Empty text={t(isReceipts ? 'message.emptyReceipts' : 'message.empty')} />}
        />
      </SwipeableListProvider>
    </View>
  );
}

interface RowProps {
  readonly id: string;
  readonly width: number;
  readonly canDelete: boolean;
  readonly isDebuggable: boolean;
}

function Row({ id, width, canDelete, isDebuggable }: RowProps) {
  const message = useMessage(id, ['kind', 'subject']);
  const { t } = useTranslation();
  const [isLeaving, setLeaving] = useState(false);
  const kind = message?.kind;
  const subject = message ? translateEntity(message, 'subject')?.trim() : undefined;
  const ask = async () => {
    const buttons = [{ title: t('buttons.cancel'), style: 'cancel' as const }, { title: t('buttons.delete') }];
    const question = { title: t('message.askDelete'), message: subject, buttons, cancelable: true };
    if ((await showSystemDialog(question)) === 1) setLeaving(true);
  };
  const remove = async () => {
    try {
      await getPartyServices().messageRepository.delete(id);
    } catch (cause) {
      setLeaving(false);
      throw cause;
    }
  };
  return (
    <SwipeableRow
      enabled={canDelete || kind === MessageKind.RECEIPT}
      name={subject}
      rowWidth={width}
      collapseOnDelete={false}
      enableFullSwipeDelete={false}
      onDelete={ask}
      collapsing={isLeaving}
      onCollapseComplete={remove}
    >
      <MessageCoverCard
        messageId={id}
        renderMode="webview"
        effectiveWidth={width}
        webviewDebuggingEnabled={isDebuggable}
      />
    </SwipeableRow>
  );
}

function Empty({ text }: { readonly text: string }) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.empty, { gap: spacing.md, padding: spacing.xxl }]}>
      <OrvikIcon name="mail_outline" type="material" size="display1" color="tertiary" />
      <OrvikText color="secondary" style={styles.centred}>
        {text}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  empty: { alignItems: 'center', paddingTop: 120 },
  centred: { textAlign: 'center' },
});
