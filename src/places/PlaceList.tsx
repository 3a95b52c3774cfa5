/** Places in their sections, in a bottom sheet that is dragged by them. */
import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { memo, type ReactElement, useCallback, useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Place } from '@/data/records/places/place';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PlaceWithDistance } from './placeFacts';
import type { PlaceSection } from './placeSections';
import { PlaceListItem, PlaceSeparator } from './selector/PlaceListItem';

type Row =
  | { readonly key: string; readonly section: PlaceSection }
  | (PlaceWithDistance & { readonly key: string; readonly isLast: boolean });

/** A screen of rows at once: what is below comes while people look. */
const FIRST_ROWS = 12;

const toRows = (sections: readonly PlaceSection[]): Row[] =>
  sections.flatMap((section): Row[] => [
    ...(section.title || section.titleKey ? [{ key: `header-${section.key}`, section }] : []),
    ...section.data.map(({ place, distance }, index) => ({
      key: `place-${place.id}`,
      place,
      distance,
      isLast: index === section.data.length - 1,
    })),
  ]);

interface PlaceListProps {
  readonly sections: readonly PlaceSection[];
  readonly onPlacePress: (place: Place) => void;
  readonly fallbackLogoUrl?: string;
  /** For whoever has to choose one: with its address, and how far it is. */
  readonly showWhereabouts?: boolean;
  /** Of the place that people come back from. */
  readonly openedId?: string;
  /** Stands above the list and does not scroll. */
  readonly ListHeaderComponent?: ReactElement;
  readonly ListEmptyComponent?: ReactElement;
  readonly ListFooterComponent?: ReactElement;
  readonly contentContainerStyle?: StyleProp<ViewStyle>;
}

export const PlaceList = memo(function PlaceList({
  sections,
  onPlacePress,
  fallbackLogoUrl,
  showWhereabouts = false,
  openedId,
  ListHeaderComponent,
  ListEmptyComponent,
  ListFooterComponent,
  contentContainerStyle,
}: PlaceListProps) {
  const rows = useMemo(() => toRows(sections), [sections]);
  const renderRow = useCallback(
    ({ item }: { item: Row }) => {
      if ('section' in item) return <SectionTitle section={item.section} />;
      const { place, distance, isLast } = item;
      return (
        <>
          <PlaceListItem
            {...{ place, fallbackLogoUrl, showWhereabouts }}
            distance={showWhereabouts ? distance : undefined}
            wasOpened={place.id === openedId}
            onPress={onPlacePress}
          />
          {isLast ? null : <PlaceSeparator />}
        </>
      );
    },
    [onPlacePress, fallbackLogoUrl, showWhereabouts, openedId],
  );
  return (
    <>
      {ListHeaderComponent}
      <BottomSheetFlatList
        {...SCROLLVIEW_PROPS}
        data={rows}
        keyExtractor={({ key }: Row) => key}
        renderItem={renderRow}
        initialNumToRender={FIRST_ROWS}
        showsVerticalScrollIndicator={false}
        ListEmptyComponent={ListEmptyComponent}
        ListFooterComponent={ListFooterComponent ?? <KeyboardSpace />}
        contentContainerStyle={contentContainerStyle}
      />
    </>
  );
});

function SectionTitle({ section: { title, titleKey, titleParams } }: { readonly section: PlaceSection }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <OrvikText
      accessibilityRole="header"
      size="caption1"
      weight="bold"
      color="secondary"
      style={{ paddingHorizontal: spacing.xl, paddingTop: spacing.lg, paddingBottom: spacing.xs }}
    >
      {titleKey ? t(titleKey, { ...titleParams }) : title}
    </OrvikText>
  );
}

/** Lets the last rows be scrolled above the keyboard. */
function KeyboardSpace() {
  const { bottom } = useSafeAreaInsets();
  const { spacing } = useTheme();
  const { heightStyle } = useKeyboard({ minHeight: bottom || spacing[BOTTOM_INSET_FALLBACK] });
  return <Animated.View style={heightStyle} />;
}
