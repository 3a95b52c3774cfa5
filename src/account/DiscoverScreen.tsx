/** What brands have to tell, by topic: worth a look also when there is nothing to pay for. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, type FlatList, RefreshControl, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Message } from '@/data/records/message';
import { coverWidthIn } from '@/messages/coverWidth';
import { MessageCoverCard } from '@/messages/MessageCoverCard';
import type { Stored } from '@/platform/database/types';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { type ChipListHandle, OrvikChipList } from '@/shared/ui/controls/OrvikChipList';
import { FloatingHeader } from '@/shared/ui/headers/FloatingHeader';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyFeed } from './discover/EmptyFeed';
import { useDiscoverChrome } from './discover/useDiscoverChrome';
import { topicKey, useFeed } from './discover/useFeed';
import { useFeedSight } from './discover/useFeedSight';

const EMITTER = 'DiscoverScreen';
const log = logger(EMITTER);
/**
 * The longest that the list stays blank before the empty state may show, counted from mounting.
 */
const FIRST_CONTENT_MS = 2000;
const BELOW_HEADER = 20;

/**
 * `useFeed` supplies the messages of one topic, `useFeedSight` tells which of them are in view,
 * and the list draws them under two floating layers, header and chips. Those layers take no room
 * in the layout, so their heights are added up here and given to the list as top padding.
 */
export function DiscoverScreen() {
  const { t } = useTranslation();
  const { colors, spacing, size, fontSize } = useTheme();
  const { top } = useSafeAreaInsets();
  const window = useWindowSize();
  const { scrollHandler, scrollY, isUserGesture, bottomPadding } = useTabBar();
  const chrome = useDiscoverChrome({ scrollY, isUserGesture });
  const { messages, topics, topic, choose, hasMessages } = useFeed();
  // `visible` decides which covers are paused. It is also passed as `extraData`, because the list
  // would otherwise not redraw its rows when only visibility changes and the messages stay the
  // same.
  const { visible, rules } = useFeedSight(messages);
  const isReady = useFirstContent(hasMessages);
  const { isRefreshing, refresh } = useRefresh();
  const list = useRef<FlatList<Stored<Message>>>(null);
  const chips = useRef<ChipListHandle>(null);
  // The key of the topic last tapped, or undefined when none was tapped or the tapped one has
  // gone. It is a ref because only the effect below reads it, and nothing on screen depends on it.
  const chosen = useRef<string>(undefined);
  const shown = topic ? topicKey(topic) : undefined;
  useEffect(() => {
    // After a tap on "walks" both keys are "walks" and nothing happens. If its last message goes
    // and `shown` turns to "books", the keys differ and both lists go back to the start. Without a
    // tap there is nothing to compare, so a first topic that changes by itself leaves the scroll
    // position alone.
    if (!shown || !chosen.current || chosen.current === shown) return;
    // The chosen topic has gone with its last message, and the first one has taken its place.
    chosen.current = undefined;
    chips.current?.scrollToIndex(0);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [shown]);
  useEffect(() => {
    globalEventEmitter.emit(Events.DISCOVER_VIEW, { at: new Date() }, EMITTER);
  }, []);

  const hasAnnounced = useRef(false);
  useEffect(() => {
    // Topics may arrive after the first render and change again later. The ref lets the first
    // non-empty list be announced and keeps later ones from interrupting the screen reader.
    if (topics.length === 0 || hasAnnounced.current) return;
    hasAnnounced.current = true;
    AccessibilityInfo.announceForAccessibility(t('discover.topics', { count: topics.length }));
  }, [topics, t]);

  // An inset of 0, as on a screen without a notch or status bar, is falsy and gives way to
  // `spacing.md`, so the title doesn't stick to the edge.
  const headerHeight = (top || spacing.md) + size.headerBar;
  // Is 0 without topics, and then the chips are not drawn either. The same value sets the strip's
  // minimum height, the reach of the backdrop and the list's padding; if they drifted apart, the
  // first card would slip under the chips or leave a gap.
  const chipsHeight = topics.length > 0 ? fontSize.body1 + spacing.xxl : 0;
  const width = coverWidthIn(window.width);
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Animated.View pointerEvents="box-none" style={[FIXED_TOP_POSITION, styles.header, chrome.header]}>
        <FloatingHeader
          kind="tab"
          title={t('discover.title')}
          backdropAnimatedStyleOverride={chrome.backdrop}
          backdropExtendBy={chipsHeight > 0 ? chipsHeight + spacing.xs : BELOW_HEADER}
        />
      </Animated.View>
      {topics.length > 0 ? (
        <Animated.View
          pointerEvents="box-none"
          style={[FIXED_TOP_POSITION, styles.chips, { top: headerHeight }, chrome.chips]}
        >
          <OrvikChipList
            ref={chips}
            data={topics}
            selectedItems={topic ? [topic] : []}
            keyExtractor={topicKey}
            onSelectionChange={([next]) => {
              // Selecting nothing gives an empty array, so `next` is undefined. Ignoring it keeps
              // the present topic.
              if (typeof next !== 'object') return;
              // Has to be set before `choose`: the effect on `shown` compares with it, and an old
              // key would make this tap look like a topic that has vanished, sending the chips
              // back to the start.
              chosen.current = topicKey(next);
              choose(next);
              list.current?.scrollToOffset({ offset: 0, animated: false });
            }}
            renderChip={(item, isSelected, onPress) => (
              <OrvikChip
                accessibilityRole="radio"
                variant="text"
                label={item.displayName}
                textSize="body1"
                selected={isSelected}
                selectedStyle={styles.chosen}
                onPress={onPress}
              />
            )}
            nestedScrollEnabled
            contentContainerStyle={{ minHeight: chipsHeight }}
          />
        </Animated.View>
      ) : null}
      <Animated.FlatList
        ref={list}
        data={messages}
        keyExtractor={({ id }) => id}
        extraData={visible}
        renderItem={({ item: { id } }) => (
          <MessageCoverCard messageId={id} effectiveWidth={width} paused={!visible.has(id)} onTap={reportTap} />
        )}
        viewabilityConfigCallbackPairs={rules}
        initialNumToRender={3}
        windowSize={5}
        onScroll={scrollHandler}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        refreshControl={
          <RefreshControl refreshing={isRefreshing} onRefresh={refresh} progressViewOffset={headerHeight} />
        }
        ListEmptyComponent={isReady ? <EmptyFeed isRefreshing={isRefreshing} onRefresh={refresh} /> : null}
        contentContainerStyle={[
          styles.content,
          {
            gap: spacing.xl,
            paddingTop: headerHeight + chipsHeight + spacing.sm,
            paddingBottom: bottomPadding,
          },
        ]}
      />
    </View>
  );
}

/**
 * Stands outside the component since it needs nothing from it, so each card gets the same function
 * on every render.
 */
function reportTap(messageId: string): void {
  const action = { messageId, actionType: 'tap', actionTarget: 'detail', at: new Date() };
  globalEventEmitter.emit(Events.DISCOVER_ACTION, action, EMITTER);
}

/** Nobody reads that there is nothing before somebody has asked. */
function useFirstContent(hasMessages: boolean): boolean {
  const [isReady, setReady] = useState(hasMessages);
  // Setting state during rendering is allowed here because the condition turns false at once. It
  // makes readiness a latch: once there were messages, a feed that empties later shows the empty
  // state without waiting again.
  if (hasMessages && !isReady) setReady(true);
  // A finished sync of this model ends the wait even if it brought nothing, since by then the feed
  // is known to be empty. Syncs of other models say nothing about it and are passed over.
  useEventSubscription(Events.SYNC_MODEL_COMPLETED, ({ models }) => {
    if (models.includes('DiscoverMessage')) setReady(true);
  });
  useEffect(() => {
    // The fallback for when no sync completes, for instance offline. It is cleared on unmounting,
    // and firing after readiness has no effect because the state is already true.
    const timer = setTimeout(() => setReady(true), FIRST_CONTENT_MS);
    return () => clearTimeout(timer);
  }, []);
  return isReady;
}

/**
 * A failure is logged and not passed on, so the last line runs either way and the spinner stops.
 * Fetching the services sits inside the `try` too, so an error there ends the same way. The empty
 * dependency list keeps `refresh` the same function between renders.
 */
function useRefresh() {
  const [isRefreshing, setRefreshing] = useState(false);
  const refresh = useCallback(async () => {
    setRefreshing(true);
    try {
      await getPartyServices().discoverService.refresh();
    } catch (cause) {
      log.warn('Nothing new could be asked for', {}, cause);
    }
    setRefreshing(false);
  }, []);
  return { isRefreshing, refresh };
}

/**
 * `flexGrow` lets the list's content fill the screen when it is short, which gives the empty state
 * the full height. The chips lie above the header, 12 over 10, so the header's extended backdrop
 * can't cover them.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center' },
  header: { zIndex: 10 },
  chips: { zIndex: 12 },
  chosen: { fontWeight: 'bold' },
});
