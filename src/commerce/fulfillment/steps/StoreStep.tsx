/** The card's own stores or machines that hand orders out, the nearest first; without an appointment, those that are open. */

import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { PlaceList } from '@/places/PlaceList';
import { PlaceListHeader } from '@/places/PlaceListHeader';
import { measurePlaces, nearestFirst, type PlaceWithDistance } from '@/places/placeFacts';
import { type PlaceSection, usePlaceFilter } from '@/places/placeSections';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Bag } from '../../bag';
import type { FulfillmentMethod } from '../../bag/methods';
import { closedUntil } from '../../service/presence';
import { tellOfClosedPlace } from '../closedPlace';
import { findHandoverPlaces } from '../handover';
import type { StepProps } from './StepFrame';

const log = logger('FulfillmentStoreList');
const MOST_WITHOUT_SEARCH = 5;

interface StoreStepProps extends StepProps<Place> {
  readonly bag: Pick<Bag, 'cardId' | 'masterId' | 'currency'>;
  readonly method: FulfillmentMethod;
  readonly selectedId?: string;
}

/** With a time of its own the order can wait until somebody is there. */
const closedFor = (place: Place, { type, prescheduled }: FulfillmentMethod) =>
  prescheduled ? undefined : closedUntil(place, type);

async function findPlaces({ bag, method }: StoreStepProps): Promise<readonly PlaceWithDistance[]> {
  const able = await findHandoverPlaces(bag, method);
  const { position, country } = getPartyServices().locationService.getLocationContext() ?? {};
  const places = nearestFirst(measurePlaces(able, position, country));
  const isClosed = ({ place }: PlaceWithDistance) => closedFor(place, method) !== undefined;
  const closed = new Set(places.filter(isClosed));
  return [...places.filter((place) => !closed.has(place)), ...closed];
}

function toSections(places: readonly PlaceWithDistance[], selectedId: string | undefined): PlaceSection[] {
  const sectionOf = (
    key: string,
    data: readonly PlaceWithDistance[],
    titleKey?: PlaceSection['titleKey'],
  ): PlaceSection[] => (data.length > 0 ? [{ key, titleKey, data }] : []);
  const chosen = places.filter(({ place }) => place.id === selectedId);
  if (chosen.length === 0) return sectionOf('all', places);
  const others = places.filter((place) => !chosen.includes(place));
  return [
    ...sectionOf('chosen', chosen, 'bag.steps.currentSelection'),
    ...sectionOf('others', others, 'bag.steps.otherStores'),
  ];
}

export function StoreStep(props: StoreStepProps) {
  const { title, method, selectedId, onAnswer, onClose } = props;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [places, setPlaces] = useState<readonly PlaceWithDistance[]>();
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
  const all = useMemo(() => (places ?? []).map(({ place }) => place), [places]);
  const { filteredPlaces, filterOptions, setSearchQuery } = usePlaceFilter({ places: all });
  const sections = useMemo(() => {
    const found = new Set(filteredPlaces);
    return toSections(
      (places ?? []).filter(({ place }) => found.has(place)),
      selectedId,
    );
  }, [places, filteredPlaces, selectedId]);
  const choose = (place: Place): void => {
    const closed = closedFor(place, method);
    if (closed) void tellOfClosedPlace(closed);
    else onAnswer(place);
  };
  return (
    <PlaceList
      sections={sections}
      onPlacePress={choose}
      showWhereabouts
      ListHeaderComponent={
        <PlaceListHeader
          title={title}
          onPressClose={onClose}
          showSearch={all.length > MOST_WITHOUT_SEARCH}
          searchValue={filterOptions.searchQuery}
          onSearchChange={setSearchQuery}
        />
      }
      ListEmptyComponent={
        places ? (
          <View style={{ padding: spacing.xl, alignItems: 'center' }}>
            <AnnouncedText color="secondary">
              {t(filterOptions.searchQuery ? 'common.noMatch' : 'places.noStores')}
            </AnnouncedText>
          </View>
        ) : undefined
      }
    />
  );
}
