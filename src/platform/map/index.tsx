import { requireOptionalNativeModule } from 'expo';
import { type ComponentType, useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import NativeMap, { Marker } from 'react-native-maps';
import { GaodeMap, GaodeMarker } from './GaodeMap';
import type { MapMarkerProps, MapViewProps } from './types';

const MOVE_MS = 500;

function SystemMap({
  ref,
  label,
  initialRegion,
  padding,
  isDark = false,
  showsUserLocation = false,
  tiles: _tiles,
  onReady,
  onRegionChangeComplete,
  onPanDrag,
  style,
  children,
}: MapViewProps) {
  const map = useRef<NativeMap>(null);
  useImperativeHandle(ref, () => ({
    animateToRegion: (region, milliseconds = MOVE_MS) => map.current?.animateToRegion(region, milliseconds),
    fitToCoordinates(points, edgePadding) {
      // The system's map fails without a point.
      if (points.length > 0) map.current?.fitToCoordinates([...points], { edgePadding, animated: true });
    },
  }));
  return (
    <NativeMap
      ref={map}
      accessibilityLabel={label}
      style={style}
      initialRegion={initialRegion}
      mapPadding={padding}
      userInterfaceStyle={isDark ? 'dark' : 'light'}
      showsUserLocation={showsUserLocation}
      showsMyLocationButton={false}
      showsCompass={false}
      toolbarEnabled={false}
      rotateEnabled={false}
      pitchEnabled={false}
      moveOnMarkerPress={false}
      onMapReady={onReady}
      onRegionChangeComplete={(region) => onRegionChangeComplete?.(region)}
      onPanDrag={() => onPanDrag?.()}
    >
      {children}
    </NativeMap>
  );
}

function SystemMarker({ coordinate, label, onPress, pinColor, children, size = 0, zIndex }: MapMarkerProps) {
  return (
    <Marker
      coordinate={coordinate}
      pinColor={pinColor}
      onPress={() => onPress?.()}
      anchor={children ? CENTRE : undefined}
      zIndex={zIndex}
      accessibilityLabel={label}
    >
      {children ? <View style={[styles.own, { width: size, height: size }]}>{children}</View> : null}
    </Marker>
  );
}

const CENTRE = { x: 0.5, y: 0.5 };
const styles = StyleSheet.create({ own: { alignItems: 'center', justifyContent: 'center' } });

/** Only builds for China have the other map. */
const isGaodeLinked = requireOptionalNativeModule('ExpoGaodeMap') !== null;

export const MapView: ComponentType<MapViewProps> = isGaodeLinked ? GaodeMap : SystemMap;
export const MapMarker: ComponentType<MapMarkerProps> = isGaodeLinked ? GaodeMarker : SystemMarker;
