/** The sheet over the lower part of the map: the card's places, those of a number that was tapped, or one of them. */
import { BottomSheetScrollView } from '@gorhom/bottom-sheet';
import { useNavigation } from '@react-navigation/native';
import { type ReactElement, type ReactNode, useCallback, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeOut, SlideInDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { capitalized } from '@/core/util/text';
import type { Place } from '@/data/records/places/place';
import { useScreenFocus } from '@/platform/focusTrap';
import { Header } from '@/shared/ui/headers/Header';
import { BOTTOM_SHEET, getBottomInsetPadding, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { DURATION_LONG, DURATION_QUICK, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PlaceList } from '../PlaceList';
import { getCategoryLabel } from '../placeFacts';
import type { PlaceSection } from '../placeSections';
import { AT_ONCE, PinnedSheet, type PinnedSheetHandle } from './PinnedSheet';

const SNAP_POINTS = ['20%', '40%', '100%'];
const HALF_OPEN = 1;
/** The share of the screen that the half-open sheet covers. */
export const SHEET_SHARE = 0.4;

const COMING = SlideInDown.duration(DURATION_LONG).easing(EASING_ENTRANCE);
const GOING = FadeOut.duration(DURATION_QUICK);

interface PlaceMapSheetProps {
  readonly sections: readonly PlaceSection[];
  readonly header: ReactElement;
  readonly empty: ReactElement;
  /** Places of the number that was tapped. */
  readonly cluster: readonly PlaceSection[] | null;
  readonly detail: ReactElement | null;
  /** Of the place that is open, or else was the last one. */
  readonly openedId?: string;
  readonly placeCategory?: string;
  readonly placePlural?: string;
  readonly fallbackLogoUrl?: string;
  readonly onPlacePress: (place: Place) => void;
  readonly onGoBack: () => void;
  /** Whether the sheet hides the whole map. */
  readonly onCover: (isCovered: boolean) => void;
}

export function PlaceMapSheet({
  sections,
  header,
  empty,
  cluster,
  detail,
  openedId,
  placeCategory,
  placePlural,
  fallbackLogoUrl,
  onPlacePress,
  onGoBack,
  onCover,
}: PlaceMapSheetProps) {
  const { spacing, size } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const sheet = useRef<PinnedSheetHandle>(null);
  const resting = useRef(HALF_OPEN);
  const isDetail = detail !== null;

  /** A place makes the sheet as high as it needs; the list comes back where it was. */
  const detailHeight = useRef(0);
  const settle = useCallback(
    (movement?: typeof AT_ONCE) => {
      if (!isDetail) sheet.current?.snapToIndex(resting.current, movement);
      else if (detailHeight.current > 0) {
        sheet.current?.snapToPosition(size[BOTTOM_SHEET.handleSpace] + detailHeight.current, movement);
      }
    },
    [isDetail, size],
  );
  useEffect(() => {
    const frame = requestAnimationFrame(() => settle());
    return () => cancelAnimationFrame(frame);
  }, [settle]);

  const hasChanged = useRef(false);
  if (isDetail || cluster) hasChanged.current = true;
  const lists = { onPlacePress, fallbackLogoUrl, openedId };
  const count = cluster?.reduce((sum, { data }) => sum + data.length, 0) ?? 0;
  return (
    <PinnedSheet
      ref={sheet}
      snapPoints={SNAP_POINTS}
      index={HALF_OPEN}
      onPlaced={(wasHidden) => {
        // A list keeps its share of the screen by itself.
        if (wasHidden) settle(AT_ONCE);
        else if (isDetail) settle();
      }}
      onChange={(index, isCovering) => {
        onCover(isCovering);
        if (!isDetail && index >= 0 && navigation.isFocused()) resting.current = index;
      }}
    >
      <Content key={detail ? 'detail' : cluster ? 'cluster' : 'list'} isNext={hasChanged.current}>
        {detail ? (
          <BottomSheetScrollView {...SCROLLVIEW_PROPS}>
            <Animated.View
              entering={COMING}
              exiting={GOING}
              onLayout={({ nativeEvent: { layout } }) => {
                detailHeight.current = layout.height;
                settle();
              }}
              style={{ paddingBottom: getBottomInsetPadding(bottom, spacing.xl) }}
            >
              {detail}
            </Animated.View>
          </BottomSheetScrollView>
        ) : cluster ? (
          <PlaceList
            {...lists}
            sections={cluster}
            ListHeaderComponent={
              <Header
                kind="sheet"
                title={capitalized(getCategoryLabel(2, placeCategory, placePlural))}
                badge={count}
                onLeave={onGoBack}
              />
            }
          />
        ) : (
          <PlaceList {...lists} sections={sections} ListHeaderComponent={header} ListEmptyComponent={empty} />
        )}
      </Content>
    </PinnedSheet>
  );
}

/** What takes the place of something else takes the keyboard's focus, too. */
function Content({ isNext, children }: { readonly isNext: boolean; readonly children: ReactNode }) {
  return (
    <View ref={useScreenFocus(isNext)} style={styles.content}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
