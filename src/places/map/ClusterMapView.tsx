/** A map with a pin for each place, and a number where pins would cover each other. A tap on one comes closer. */
import { type Ref, startTransition, useCallback, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { buildSettings } from '@/core/settings/buildSettings';
import type { Place } from '@/data/records/places/place';
import { MapView } from '@/platform/map';
import type { MapEdges, MapHandle, MapPoint, MapRegion } from '@/platform/map/types';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getCategoryLabel, getPlaceCoords } from '../placeFacts';
import { type PlaceCluster, PlaceClusters } from './clusters';
import { ClusterMarker, PlaceMarker } from './markers';

/** Degrees. Places nearer to each other than this stand at one spot. */
const SAME_SPOT = 0.0001;
const CLOSE_UP = 0.01;
const closeTo = (point: MapPoint): MapRegion => ({ ...point, latitudeDelta: CLOSE_UP, longitudeDelta: CLOSE_UP });
const AROUND_CLUSTER: MapEdges = { top: 90, right: 50, bottom: 50, left: 50 };

/** Where browsers get the map's pictures from: the development backend draws them. */
export const getMapTiles = (mode: 'light' | 'dark'): string => `${buildSettings.apiHost}/tiles/${mode}/{z}/{x}/{y}.svg`;

export interface ClusterMapHandle extends MapHandle {
  /** Comes close to it. */
  animateToCoordinate(point: MapPoint, milliseconds?: number): void;
}

interface ClusterMapViewProps {
  readonly ref?: Ref<ClusterMapHandle>;
  readonly places: readonly Place[];
  /** Drawn by itself and in front, also where others stand. */
  readonly selectedPlace?: Place | null;
  readonly placeCategory?: string;
  readonly placePlural?: string;
  readonly initialRegion?: MapRegion;
  readonly padding?: MapEdges;
  readonly showsUserLocation?: boolean;
  /** False draws each place by itself, however many there are. */
  readonly clusteringEnabled?: boolean;
  readonly onPlacePress: (place: Place) => void;
  readonly onClusterPress?: (places: readonly Place[]) => void;
  readonly onRegionChangeComplete?: (region: MapRegion) => void;
  readonly style?: StyleProp<ViewStyle>;
}

export function ClusterMapView({
  ref,
  places,
  selectedPlace = null,
  placeCategory,
  placePlural,
  initialRegion,
  padding,
  showsUserLocation,
  clusteringEnabled = true,
  onPlacePress,
  onClusterPress,
  onRegionChangeComplete,
  style,
}: ClusterMapViewProps) {
  const { t } = useTranslation();
  const { mode } = useTheme();
  const map = useRef<MapHandle>(null);
  /** Asked for before the map could move. */
  const held = useRef<MapRegion | null>(null);
  const isReady = useRef(false);
  const [region, setRegion] = useState(initialRegion);

  const selectedPoint = selectedPlace && getPlaceCoords(selectedPlace);
  const selectedId = selectedPlace?.id;
  const index = useMemo(
    () => new PlaceClusters(selectedId ? places.filter(({ id }) => id !== selectedId) : places),
    [places, selectedId],
  );
  const { pins, clusters } = useMemo(() => {
    if (!clusteringEnabled) return { pins: index.pins, clusters: [] };
    return region ? index.read(region) : { pins: [], clusters: [] };
  }, [index, region, clusteringEnabled]);

  const goTo = (next: MapRegion, milliseconds?: number) => {
    if (isReady.current) map.current?.animateToRegion(next, milliseconds);
    else held.current = next;
  };
  useImperativeHandle(ref, () => ({
    animateToRegion: goTo,
    animateToCoordinate: (point, milliseconds) => goTo(closeTo(point), milliseconds),
    fitToCoordinates: (points, room) => map.current?.fitToCoordinates(points, room),
  }));

  const begin = () => {
    isReady.current = true;
    if (held.current) map.current?.animateToRegion(held.current);
    held.current = null;
  };
  const handleRegion = useCallback(
    (next: MapRegion) => {
      // Markers come in their own time: the map goes on under the finger.
      startTransition(() => setRegion(next));
      onRegionChangeComplete?.(next);
    },
    [onRegionChangeComplete],
  );
  const openCluster = (cluster: PlaceCluster) => {
    const inside = cluster.places();
    const points = inside.map(({ point }) => point);
    const [first] = points;
    if (!first) return;
    const isOneSpot = points.every(
      ({ latitude, longitude }) =>
        Math.abs(latitude - first.latitude) < SAME_SPOT && Math.abs(longitude - first.longitude) < SAME_SPOT,
    );
    if (isOneSpot) map.current?.animateToRegion(closeTo(first));
    else map.current?.fitToCoordinates(points, AROUND_CLUSTER);
    onClusterPress?.(inside.map(({ place }) => place));
  };

  return (
    <MapView
      ref={map}
      label={t('places.map.title')}
      style={style ?? styles.fill}
      tiles={getMapTiles(mode)}
      isDark={mode === 'dark'}
      initialRegion={initialRegion}
      padding={padding}
      showsUserLocation={showsUserLocation}
      onReady={begin}
      onRegionChangeComplete={handleRegion}
    >
      {clusters.map((cluster) => (
        <ClusterMarker
          key={`cluster-${cluster.id}`}
          count={cluster.count}
          point={cluster.point}
          label={`${cluster.count} ${getCategoryLabel(cluster.count, placeCategory, placePlural)}`}
          onPress={() => openCluster(cluster)}
        />
      ))}
      {pins.map(({ place, point }) => (
        <PlaceMarker key={place.id} place={place} point={point} onPress={onPlacePress} />
      ))}
      {selectedPlace && selectedPoint ? (
        <PlaceMarker
          key={`${selectedId}-selected`}
          place={selectedPlace}
          point={{ latitude: selectedPoint.lat, longitude: selectedPoint.lng }}
          isSelected
          onPress={onPlacePress}
        />
      ) : null}
    </MapView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
