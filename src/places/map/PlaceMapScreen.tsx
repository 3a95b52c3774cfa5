/** A card's places on a map and in a list: which is near, which is open, and the way there. */

import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useRealmObject } from '@/data/hooks/live';
import { usePermission } from '@/data/hooks/permissions';
import type { Place } from '@/data/records/places/place';
import { regionOf } from '@/platform/map/camera';
import type { MapPoint, MapRegion } from '@/platform/map/types';
import { useWindowSize } from '@/platform/windowSize';
import { useCountry } from '@/settings/installation/hooks/useCountry';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { placeWordsOf } from '@/widgets/placeWords';
import { addPlace } from '../addPlace';
import { PlaceDetail } from '../detail/PlaceDetail';
import { chooseAndOpen, openDirections } from '../directions';
import { PlaceListHeader } from '../PlaceListHeader';
import {
  DEFAULT_MAP_ZOOM_DELTA,
  getCategoryLabel,
  getPlaceCoords,
  getPlaceCountry,
  isAbroad,
  regionCodeFromPlace,
  regionFromPlace,
  regionFromPosition,
} from '../placeFacts';
import { usePlaceFilter, usePlaceSections } from '../placeSections';
import { usePlaceETA } from '../usePlaceETA';
import { useCurrentPosition, usePlaces, useSteps } from '../usePlaces';
import { type ClusterMapHandle, ClusterMapView } from './ClusterMapView';
import { useGaodeCoverage } from './gaodeCoverage';
import { PlaceMapSheet, SHEET_SHARE } from './PlaceMapSheet';
import { useContentStack } from './useContentStack';

/** So many places are found quicker by their names. */
const SEARCH_THRESHOLD = 5;
/** Metres that change an order by distance. */
const STEP = 50;
const NONE: readonly Place[] = [];

interface PlaceMapParams {
  readonly cardId?: string;
  /** Opens this place. */
  readonly placeId?: string;
  readonly initialRegion?: MapRegion;
  readonly placeCategory?: string;
  readonly placePlural?: string;
}

const pointOf = (place: Place): MapPoint | undefined => {
  const point = getPlaceCoords(place);
  return point && { latitude: point.lat, longitude: point.lng };
};

const regionAround = (places: readonly Place[]): MapRegion | undefined =>
  regionOf(
    places.flatMap((place) => pointOf(place) ?? []),
    DEFAULT_MAP_ZOOM_DELTA,
  );

export function PlaceMapScreen() {
  const params = (useRoute().params ?? {}) as PlaceMapParams;
  const asked = useRealmObject<Place>('Place', params.placeId);
  const cardId = params.cardId ?? asked?.cardId ?? undefined;
  const master = useCardMaster(useCard(cardId)?.masterId);
  const words = master ? placeWordsOf(master) : undefined;
  const { visiblePlaces: ofCard, refresh, error } = usePlaces(cardId);
  // A place may be asked for that is on none of the card's lists here.
  const places = useMemo(() => {
    const isMissing = asked && !asked.deletedAt && !ofCard?.some(({ id }) => id === asked.id);
    return ofCard && (isMissing ? [...ofCard, asked] : ofCard);
  }, [ofCard, asked]);
  if (!places) return null;
  return (
    <PlaceMap
      placeCategory={params.placeCategory || words?.category}
      placePlural={params.placePlural || words?.plural}
      cardId={cardId}
      places={places}
      failed={error !== null}
      onRetry={refresh}
      initialPlace={asked ?? undefined}
      initialRegion={params.initialRegion}
      fallbackLogoUrl={master?.brand?.logos[0]?.thumbnail || undefined}
      mayAdd={cardId !== undefined && master?.options?.noCustomPlace !== true}
    />
  );
}

interface PlaceMapProps extends Pick<PlaceMapParams, 'cardId' | 'initialRegion' | 'placeCategory' | 'placePlural'> {
  readonly places: readonly Place[];
  readonly failed: boolean;
  readonly onRetry: () => Promise<void>;
  readonly initialPlace?: Place;
  readonly fallbackLogoUrl?: string;
  readonly mayAdd: boolean;
}

function PlaceMap({
  cardId,
  places,
  failed,
  onRetry,
  initialPlace,
  initialRegion,
  placeCategory,
  placePlural,
  fallbackLogoUrl,
  mayAdd,
}: PlaceMapProps) {
  const navigation = useNavigation();
  const { height } = useWindowSize();
  const { isGranted } = usePermission(PermissionFeature.LOCATION);
  const map = useRef<ClusterMapHandle>(null);
  const [isCovered, setCovered] = useState(false);
  const currentCountry = useCountry();
  const { position } = useCurrentPosition();
  const currentPosition = useSteps(position, STEP);
  const { currentView, actions } = useContentStack(initialPlace?.id);

  const filter = usePlaceFilter({ places });
  const { filteredPlaces, filterOptions, openCount } = filter;
  const { sections } = usePlaceSections({ places: filteredPlaces, currentPosition, currentCountry });
  const clusterIds = currentView.type === 'cluster' ? currentView.placeIds : null;
  const clusterPlaces = useMemo(
    () => (clusterIds ? places.filter(({ id }) => clusterIds.includes(id)) : NONE),
    [places, clusterIds],
  );
  const cluster = usePlaceSections({ places: clusterPlaces, currentPosition, currentCountry });

  // A place that was changed is shown as it is now; one that was deleted leaves the list.
  const selected = currentView.type === 'detail' ? places.find(({ id }) => id === currentView.placeId) : undefined;
  const isGone = currentView.type === 'detail' ? !selected : clusterIds !== null && clusterPlaces.length === 0;
  if (isGone) actions.reset();
  const { eta } = usePlaceETA({ selectedPlace: selected ?? null, currentPosition: position, currentCountry });

  // Stores in other countries would leave nothing of the city but a dot.
  const regionHere = useMemo(
    () => regionAround(places.filter((place) => getPlaceCountry(place) === currentCountry)),
    [places, currentCountry],
  );
  const startRegion = useMemo(
    () => initialRegion ?? (initialPlace && regionAround([initialPlace])) ?? regionHere ?? regionAround(places),
    [initialPlace, places, initialRegion, regionHere],
  );
  // Somebody who turns out to be in another country sees its stores, as soon as they are there and nothing is open.
  const shownCountry = useRef(currentCountry);
  const isList = currentView.type === 'list';
  useEffect(() => {
    if (shownCountry.current === currentCountry || !regionHere || !isList) return;
    shownCountry.current = currentCountry;
    map.current?.animateToRegion(regionHere);
  }, [currentCountry, regionHere, isList]);
  // So does a place that is open and was given another address.
  const seenId = useRef<string | null | undefined>(null);
  const selectedId = selected?.id;
  const openedId = useRef<string>(undefined);
  if (selectedId) openedId.current = selectedId;
  const { lat, lng } = (selected && getPlaceCoords(selected)) ?? {};
  useEffect(() => {
    const isMoved = seenId.current === selectedId && lat !== undefined && lng !== undefined;
    seenId.current = selectedId;
    if (isMoved) map.current?.animateToRegion(regionFromPosition({ lat, lng }));
  }, [selectedId, lat, lng]);
  // What a search finds comes into view.
  const { searchQuery } = filterOptions;
  useEffect(() => {
    const region = searchQuery ? regionAround(filteredPlaces) : undefined;
    if (region) map.current?.animateToRegion(region);
  }, [searchQuery, filteredPlaces]);
  const seen = selected ?? clusterPlaces[0] ?? initialPlace ?? places[0];
  useGaodeCoverage(seen && regionCodeFromPlace(seen));
  const padding = { top: 0, right: 0, bottom: Math.round(height * SHEET_SHARE), left: 0 };

  const close = () => navigation.goBack();
  const goBack = () => {
    if (currentView.type === 'list') close();
    else actions.goBack();
  };
  useScreenBackHandler({ onBack: goBack });

  const choose = (place: Place) => {
    const region = regionFromPlace(place);
    actions.pushDetail(place.id);
    if (region) map.current?.animateToRegion(region);
  };
  const add = cardId && mayAdd ? () => void addPlace({ cardId, placeCategory }) : undefined;
  const edit = (place: Place) => {
    const params = { cardId: place.cardId ?? cardId, placeId: place.id, placeCategory, canDelete: true };
    globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'PlaceEdit', params }, 'PlaceMapScreen');
  };

  const point = selected && !isAbroad(selected, currentCountry) ? getPlaceCoords(selected) : undefined;
  const way = { point, mode: eta?.mode };
  return (
    <View style={styles.screen}>
      <View style={styles.screen} {...unreachable(isCovered)}>
        <ClusterMapView
          ref={map}
          places={filteredPlaces}
          selectedPlace={selected}
          placeCategory={placeCategory}
          placePlural={placePlural}
          initialRegion={startRegion}
          padding={padding}
          showsUserLocation={isGranted}
          onPlacePress={({ id }) => actions.pushDetail(id)}
          onClusterPress={(inside) => actions.pushCluster(inside.map(({ id }) => id))}
        />
      </View>
      <PlaceMapSheet
        sections={sections}
        cluster={clusterPlaces.length > 0 ? cluster.sections : null}
        placeCategory={placeCategory}
        placePlural={placePlural}
        fallbackLogoUrl={fallbackLogoUrl}
        onPlacePress={choose}
        onGoBack={goBack}
        onCover={setCovered}
        openedId={openedId.current}
        header={
          <PlaceListHeader
            totalCount={places.length}
            openCount={openCount}
            placeCategory={placeCategory}
            placePlural={placePlural}
            openOnly={filterOptions.openOnly}
            onToggleOpenOnly={() => filter.setOpenOnly(!filterOptions.openOnly)}
            onPressAdd={add}
            onPressClose={close}
            showSearch={places.length >= SEARCH_THRESHOLD}
            searchValue={filterOptions.searchQuery}
            onSearchChange={filter.setSearchQuery}
          />
        }
        empty={
          <NoPlaces
            isFiltered={places.length > 0}
            placeCategory={placeCategory}
            onAdd={add}
            onRetry={failed ? onRetry : undefined}
          />
        }
        detail={
          selected ? (
            <PlaceDetail
              key={selected.id}
              place={selected}
              cardId={cardId}
              fallbackLogoUrl={fallbackLogoUrl}
              eta={eta}
              onClose={goBack}
              onEdit={() => edit(selected)}
              onNavigate={point ? () => void openDirections(way) : undefined}
              onLongPressNavigate={() => void chooseAndOpen(way).catch(() => undefined)}
            />
          ) : null
        }
      />
    </View>
  );
}

interface NoPlacesProps {
  readonly isFiltered: boolean;
  readonly placeCategory?: string;
  readonly onAdd?: () => void;
  readonly onRetry?: () => Promise<void>;
}

function NoPlaces({ isFiltered, placeCategory, onAdd, onRetry }: NoPlacesProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const message = onRetry ? t('places.failed.load') : t(isFiltered ? 'common.noMatch' : 'places.noStores');
  return (
    <View style={[styles.empty, { padding: spacing.xl, gap: spacing.md }]}>
      <OrvikIcon name="place" type="material" size={size.m40} color="tertiary" accessible={false} aria-hidden />
      <AnnouncedText color="secondary" style={styles.centred}>
        {message}
      </AnnouncedText>
      {onRetry ? <OrvikButton variant="outline" title={t('buttons.retry')} onPress={onRetry} /> : null}
      {!onRetry && !isFiltered && onAdd ? (
        <OrvikButton
          title={t('places.actions.add', { category: getCategoryLabel(1, placeCategory) })}
          onPress={onAdd}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  empty: { alignItems: 'center' },
  centred: { textAlign: 'center' },
});
