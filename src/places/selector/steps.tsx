/** The sheets in which a store is chosen: "at this one?", the nearest one, all of them. */
import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useMemo, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { resolveAddress } from '@/core/addresses/addresses';
import { useTranslation } from '@/core/i18n/useTranslation';
import { capitalized } from '@/core/util/text';
import type { Place } from '@/data/records/places/place';
import type { Position } from '@/location/types';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { EmptySelection, SelectionDataList } from '@/shared/ui/lists/SelectionDataList';
import { buildSectionedListData } from '@/shared/ui/lists/selectionRows';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PlaceListHeader } from '../PlaceListHeader';
import { getCategoryLabel } from '../placeFacts';
import { formatDuration } from '../travelTexts';
import { usePlaceETA } from '../usePlaceETA';
import { PlaceListItem, PlaceSeparator } from './PlaceListItem';

/** More than these are found quicker by their names. */
const MOST_WITHOUT_SEARCH = 15;

export interface StepProps extends Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'> {
  /** For screen readers. */
  readonly title?: string;
  readonly placeCategory?: string;
  readonly placePlural?: string;
  /** Notes the answer, which counts once the sheet has closed. */
  readonly onSubmit: (place: Place) => void;
  readonly onSeeAll: () => void;
}

const shortAddress = ({ addressList: [address] }: Place): string =>
  address?.short || address?.formatted || resolveAddress(address).short || '';

function useAnswers({ onSubmit, onSeeAll, onClose }: StepProps) {
  return {
    submit: (place: Place) => {
      onSubmit(place);
      onClose();
    },
    seeAll: () => {
      onSeeAll();
      onClose();
    },
  };
}

interface AnswersProps {
  readonly take: string;
  readonly onTake: () => void;
  readonly others: string;
  readonly onOthers: () => void;
}

function Answers({ take, onTake, others, onOthers }: AnswersProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikButton size="lg" title={take} onPress={onTake} />
      <OrvikButton size="lg" color="tertiary" title={others} onPress={onOthers} />
    </View>
  );
}

export function AtPlaceStep({ place, ...step }: StepProps & { readonly place: Place }) {
  const { t } = useTranslation();
  const { submit, seeAll } = useAnswers(step);
  return (
    <SheetContent
      onClose={step.onClose}
      safeAreaBottomInset={step.safeAreaBottomInset}
      title={t('places.isAt', { name: place.name ?? '' })}
    >
      <Answers
        take={t('buttons.yes')}
        onTake={() => submit(place)}
        others={t('places.chooseAnother', { category: getCategoryLabel(1, step.placeCategory) })}
        onOthers={seeAll}
      />
    </SheetContent>
  );
}

interface NearestStepProps extends StepProps {
  readonly place: Place;
  readonly position: Position | null;
  readonly country?: string;
}

export function NearestStep({ place, position, country, ...step }: NearestStepProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { submit, seeAll } = useAnswers(step);
  const { eta } = usePlaceETA({ selectedPlace: place, currentPosition: position, currentCountry: country });
  const choose = useGuardedCallback(() => submit(place));
  const address = shortAddress(place);
  return (
    <SheetContent
      onClose={step.onClose}
      safeAreaBottomInset={step.safeAreaBottomInset}
      title={capitalized(t('places.nearest', { name: getCategoryLabel(1, step.placeCategory) }))}
    >
      <Pressable accessibilityRole="button" onPress={choose} style={{ minHeight: size.minHeight, gap: spacing.xxs }}>
        <View style={[styles.row, { gap: spacing.md }]}>
          <OrvikText size="title1" style={styles.fill}>
            {place.name}
          </OrvikText>
          {eta && !eta.atPlace ? <OrvikText weight="bold">{formatDuration(eta.duration, t)}</OrvikText> : null}
        </View>
        {address ? <OrvikText color="secondary">{address}</OrvikText> : null}
      </Pressable>
      <Answers
        take={t('places.select')}
        onTake={choose}
        others={t('places.seeAll', { plural: getCategoryLabel(2, step.placeCategory, step.placePlural) })}
        onOthers={seeAll}
      />
    </SheetContent>
  );
}

export function StoreListStep({ places, ...step }: StepProps & { readonly places: readonly Place[] }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { submit } = useAnswers(step);
  const [query, setQuery] = useState('');
  const shown = useMemo(() => {
    const wanted = query.trim().toLowerCase();
    const texts = (place: Place) => `${place.name ?? ''}\n${shortAddress(place)}`.toLowerCase();
    return wanted ? places.filter((place) => texts(place).includes(wanted)) : places;
  }, [places, query]);
  const paddingBottom = getBottomInsetPadding(step.safeAreaBottomInset, spacing[BOTTOM_INSET_FALLBACK]) + spacing.md;
  return (
    <>
      <PlaceListHeader
        title={t('places.selectPlural', { plural: getCategoryLabel(2, step.placeCategory, step.placePlural) })}
        onPressClose={step.onClose}
        showSearch={places.length > MOST_WITHOUT_SEARCH}
        searchValue={query}
        onSearchChange={setQuery}
      />
      <SelectionDataList
        list={BottomSheetFlatList}
        data={buildSectionedListData([{ key: 'stores', data: shown }])}
        renderItem={(place) => (
          <PlaceListItem place={place} onPress={submit} showOpeningStatus={false} showPhone={false} />
        )}
        itemSeparator={<PlaceSeparator />}
        emptyComponent={
          <EmptySelection icon={{ name: 'location-2' }} text={t(query ? 'common.noMatch' : 'places.noStores')} />
        }
        listProps={{ contentContainerStyle: { paddingBottom } }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
