import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Place } from '@/data/records/places/place';
import { MapMarker } from '@/platform/map';
import type { MapPoint } from '@/platform/map/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity, toReadablePair } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getClusterMarkerStyle } from './clusters';

const PIN_COLOR = { SELECTED: '#FF1B00', UNSELECTED: '#FFB300' } as const;
/** Over every bubble. */
const ON_TOP = 10_000;

interface PlaceMarkerProps {
  readonly place: Place;
  readonly point: MapPoint;
  readonly isSelected?: boolean;
  readonly onPress: (place: Place) => void;
}

export const PlaceMarker = memo(function PlaceMarker({ place, point, isSelected = false, onPress }: PlaceMarkerProps) {
  return (
    <MapMarker
      coordinate={point}
      label={place.name ?? ''}
      pinColor={isSelected ? PIN_COLOR.SELECTED : PIN_COLOR.UNSELECTED}
      zIndex={isSelected ? ON_TOP : 0}
      onPress={() => onPress(place)}
    />
  );
});

interface ClusterMarkerProps {
  readonly count: number;
  readonly point: MapPoint;
  readonly label: string;
  readonly onPress: () => void;
}

export const ClusterMarker = memo(
  function ClusterMarker({ count, point, label, onPress }: ClusterMarkerProps) {
    const { main, contrastText } = useTheme().colors.semantic.info;
    const { fill, onFill } = toReadablePair(main, contrastText);
    const { fontSize, size, width } = getClusterMarkerStyle(count);
    const ring = { width, height: width, borderRadius: width / 2, backgroundColor: applyOpacity(fill, 0.5) };
    return (
      <MapMarker coordinate={point} label={label} size={width} zIndex={count + 1} onPress={onPress}>
        <View style={[styles.centred, ring]}>
          <View style={[styles.centred, { width: size, height: size, borderRadius: size / 2, backgroundColor: fill }]}>
            <OrvikText size={fontSize} weight="bold" color={onFill} allowFontScaling={false} selectable={false}>
              {count}
            </OrvikText>
          </View>
        </View>
      </MapMarker>
    );
  },
  // What a press does follows from the place and the number.
  (one, next) =>
    one.count === next.count &&
    one.label === next.label &&
    one.point.latitude === next.point.latitude &&
    one.point.longitude === next.point.longitude,
);

const styles = StyleSheet.create({ centred: { alignItems: 'center', justifyContent: 'center' } });
