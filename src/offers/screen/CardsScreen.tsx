/** A brand's offers or tickets: side by side as cards, or below each other as a list. */

import { type ReactElement, type ReactNode, startTransition, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Offer } from '@/data/records/offers/offer';
import type { Stored } from '@/platform/database/types';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { onKeys } from '@/shared/ui/controls/keys';
import { Header } from '@/shared/ui/headers/Header';
import { useCarouselLayout } from '@/shared/ui/motion/useCarouselLayout';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { Pager, type PagerHandle } from '@/shared/ui/pager/Pager';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { OVER_CONTENT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Page } from '../lists/pages';
import { useView } from '../useView';
import type { RowListHandle, RowListProps } from './RowList';
import { useViewMode } from './useViewMode';

interface Size {
  readonly width: number;
  readonly height: number;
}

/** What a list of the same things has from the screen. */
export interface ListProps extends Pick<RowListProps, 'ref' | 'initialId' | 'paddingTop'> {
  /** Stays the same. */
  readonly onPress: (id: string) => void;
}

interface CardsScreenProps<Item extends Page> {
  readonly title: string;
  /** Told to whoever has led the person here. */
  readonly widgetKey: string;
  readonly pages: readonly Item[];
  readonly index: number;
  /** What the page in front shows. */
  readonly current?: Stored<Offer>;
  /** A card is being used: nothing may move. */
  readonly isBusy: boolean;
  /** The person has gone on to another one. */
  readonly onIndex: (index: number) => void;
  /** Chosen in the list. */
  readonly onSelect: (id: string) => void;
  readonly renderCard: (page: Item, index: number, size: Size) => ReactNode;
  readonly renderList: (list: ListProps) => ReactElement;
  readonly startsAsList?: boolean;
  /** In place of cards, where there are none. */
  readonly empty: ReactNode;
}

/** On narrower phones the title needs the words' room. */
const ROOMY = 360;

/** The carousel has to know its new pages before it can go to one. */
const NEW_PAGES_MS = 50;

const countOf = (pages: readonly Page[]): number => pages.reduce((sum, { ids }) => sum + ids.length, 0);

/** The same function all the time, which does what the latest one does. */
function useSteady<Value>(work: (value: Value) => void): (value: Value) => void {
  const latest = useRef(work);
  useEffect(() => {
    latest.current = work;
  });
  return useCallback((value: Value) => latest.current(value), []);
}

export function CardsScreen<Item extends Page>(props: CardsScreenProps<Item>) {
  const { title, widgetKey, pages, index, isBusy, onSelect, startsAsList = false, empty } = props;
  const { t } = useTranslation();
  const { colors, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const { isList, setMode, toggleMode } = useViewMode(startsAsList ? 'list' : 'carousel');
  const list = useRef<RowListHandle>(null);
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();
  useTargetReady(widgetKey);
  useView(isList ? undefined : props.current);

  const total = countOf(pages);
  const { width } = useWindowSize();
  const current = 1 + countOf(pages.slice(0, index));
  const position = width < ROOMY ? `${current} / ${total}` : t('offer.screen.position', { current, total });
  const turn = () => {
    const first = isList ? list.current?.firstVisible() : undefined;
    if (first) onSelect(first);
    toggleMode();
  };
  const goTo = (place: number) => {
    if (pages[place]) props.onIndex(place);
  };
  const choose = useSteady((id: string) => {
    onSelect(id);
    setMode('carousel');
  });
  const other = isList
    ? { icon: 'view_carousel', label: t('offer.a11y.switchToCarousel') }
    : { icon: 'view_list', label: t('offer.a11y.switchToList') };
  return (
    <View
      {...(!isList && !isBusy && onKeys({ ArrowRight: () => goTo(index + 1), ArrowLeft: () => goTo(index - 1) }))}
      style={[styles.screen, { backgroundColor: isList ? colors.background.primary : colors.background.tertiary }]}
    >
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header
          kind="over"
          fogGradient={isList}
          containerStyle={isList ? undefined : styles.clear}
          title={title}
          badge={total > 0 ? (isList ? total : position) : undefined}
          action={
            pages.length > 1 && !isBusy
              ? { icon: { name: other.icon, type: 'material' }, accessibilityLabel: other.label, onPress: turn }
              : undefined
          }
        />
      </View>
      {pages.length === 0 ? (
        empty
      ) : isList ? (
        props.renderList({ ref: list, initialId: props.current?.id, paddingTop: top + size.headerBar, onPress: choose })
      ) : (
        <Cards {...props} />
      )}
    </View>
  );
}

function Cards<Item extends Page>({ pages, index, isBusy, onIndex, renderCard }: CardsScreenProps<Item>) {
  const { width } = useWindowSize();
  const { cardWidth, cardHeight, parallaxOffset } = useCarouselLayout();
  const { top } = useSafeAreaInsets();
  const { size, spacing } = useTheme();
  const pager = useRef<PagerHandle>(null);
  const count = pages.length;
  /** Where the person has turned to. The rest of the screen follows when there is time. */
  const settled = useRef(index);
  const follow = (place: number) => {
    settled.current = place;
    startTransition(() => onIndex(place));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: other pages may have another one at the same place
  useEffect(() => {
    const timer = setTimeout(() => {
      if (settled.current !== index) pager.current?.scrollTo(index);
    }, NEW_PAGES_MS);
    return () => clearTimeout(timer);
  }, [index, count]);
  const card = { width: cardWidth, height: cardHeight };
  return (
    <Pager
      ref={pager}
      items={pages}
      keyOf={({ key }) => key}
      renderItem={(page, place) => (
        <View {...unreachable(place !== index)} style={styles.page}>
          <Unhurried isInFront={place === index}>{renderCard(page, place, card)}</Unhurried>
        </View>
      )}
      firstIndex={index}
      onSettle={follow}
      scrollEnabled={!isBusy}
      width={width}
      height={cardHeight}
      parallaxOffset={parallaxOffset}
      style={{ marginTop: (top || spacing.md) + size.headerBar + spacing.lg }}
    />
  );
}

/** Draws a neighbour between the frames: a whole card takes longer than one, and the person turns pages just then. */
function Unhurried({ isInFront, children }: { readonly isInFront: boolean; readonly children: ReactNode }) {
  const [isDrawn, setDrawn] = useState(isInFront);
  useEffect(() => startTransition(() => setDrawn(true)), []);
  return isDrawn || isInFront ? children : null;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  clear: { backgroundColor: 'transparent' },
  page: { alignItems: 'center' },
});
