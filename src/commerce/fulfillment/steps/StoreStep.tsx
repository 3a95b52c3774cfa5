/** The card's own stores or machines that hand orders out, the nearest first; without an appointment, those that are open. */
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { PlaceList } from '@/places/PlaceList';
import { PlaceListHeader } from '@/places/PlaceListHeader';
import { measurePlaces, nearestFirst } from '@/places/placeFacts';
import { type PlaceSection, usePlaceFilter } from '@/places/placeSections';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FulfillmentMethod } from '../../bag/methods';
import { closedUntil } from '../../service/presence';
import { tellOfClosedPlace } from '../closedPlace';
import type { StepProps } from './StepFrame';

const log = logger('FulfillmentStoreList');
const MOST_WITHOUT_SEARCH = 5;

interface StoreStepProps extends StepProps<Place> {
  readonly cardId: string;
  readonly masterId?: string;
  readonly method: FulfillmentMethod;
  readonly selectedId?: string;
}

/** With a time of its own the order can wait until somebody is there. */
const closedFor = (place: Place, { type, prescheduled }: FulfillmentMethod) =>
  prescheduled ? undefined : closedUntil(place, type);

async function findPlaces({ cardId, masterId, method }: StoreStepProps): Promise<readonly Place[]> {
  const { placeListService, locationService } = getPartyServices();
  const all = await placeListService.getPlacesForCard(cardId);
  const { type, pickupType } = method;
  const able = masterId ? await placeListService.filterPlacesForFulfillment(all, masterId, type, pickupType) : all;
  const { position, country } = locationService.getLocationContext() ?? {};
  const places = nearestFirst(measurePlaces(able, position, country)).map(({ place }) => place);
  const isClosed = new Map(places.map((place) => [place, closedFor(place, method) !== undefined]));
  return [...places.filter((place) => !isClosed.get(place)), ...places.filter((place) => isClosed.get(place))];
}

function toSections(places: readonly Place[], selectedId: string | undefined): PlaceSection[] {
  const sectionOf = (key: string, list: readonly Place[], titleKey?: PlaceSection['titleKey']): PlaceSection[] =>
    list.length > 0 ? [{ key, titleKey, data: list.map((place) => ({ place })) }] : [];
  const chosen = places.filter(({ id }) => id === selectedId);
  if (chosen.length === 0) return sectionOf('all', places);
  const others = places.filter(({ id }) => id !== selectedId);
  return [
    ...sectionOf('chosen', chosen, 'bag.steps.currentSelection'),
    ...sectionOf('others', others, 'bag.steps.otherStores'),
  ];
}

export function StoreStep(props: StoreStepProps) {
  const { title, method, selectedId, onAnswer, onClose } = props;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [places, setPlaces] = useState<readonly Place[]>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a sheet asks once.
  useEffect(() => {
    let isGone = false;
    findPlaces(props).then(
      (found) => !isGone && setPlaces(found),
      (cause: unknown) => {
        log.warn('Failed to load places', {}, cause);
        if (!isGone) setPlaces([]);
      },
    );
    return () => {
      isGone = true;
    };
  }, []);
  const all = useMemo(() => places ?? [], [places]);
  const { filteredPlaces, filterOptions, setSearchQuery } = usePlaceFilter({ places: all });
  const sections = useMemo(() => toSections(filteredPlaces, selectedId), [filteredPlaces, selectedId]);
  const choose = (place: Place): void => {
    const closed = closedFor(place, method);
    if (closed) void tellOfClosedPlace(closed);
    else onAnswer(place);
  };
  return (
    <PlaceList
      sections={sections}
      onPlacePress={choose}
      ListHeaderComponent={
        <PlaceListHeader
          title={title}
          totalCount={all.length}
          openCount={0}
          openOnly={false}
          onToggleOpenOnly={() => undefined}
          onPressClose={onClose}
          showSearch={all.length > MOST_WITHOUT_SEARCH}
          searchValue={filterOptions.searchQuery}
          onSearchChange={setSearchQuery}
        />
      }
      ListEmptyComponent={
        places ? (
          <View style={{ padding: spacing.xl, alignItems: 'center' }}>
            <OrvikText color="secondary" aria-live="polite">
              {t('places.noStores')}
            </OrvikText>
          </View>
        ) : undefined
      }
    />
  );
}
