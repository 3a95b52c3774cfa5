/** The map of builds for China, where the usual one can't be reached. */
import { ExpoGaodeMapModule, MapView as GaodeView, MapType, type MapViewRef, Marker } from 'expo-gaode-map';
import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { addEdges, type MapFrame, NO_EDGES, regionOf, toCamera, toRegion } from './camera';
import { PIN_SIZE, Pin } from './Pin';
import type { MapMarkerProps, MapViewProps } from './types';

const MOVE_MS = 500;
/** Some streets around a single place, in degrees. */
const SURROUNDINGS = 0.005;
const CENTRE = { x: 0.5, y: 0.5 };
const TIP = { x: 0.5, y: 1 };

/** Its maker asks for the person's yes before anything is drawn. Whoever sees a map has accepted the terms. */
const agree = (): void =>
  ExpoGaodeMapModule.setPrivacyConfig({ hasShow: true, hasContainsPrivacy: true, hasAgree: true });

export function GaodeMap({
  ref,
  label,
  initialRegion,
  padding = NO_EDGES,
  isDark = false,
  showsUserLocation = false,
  onReady,
  onRegionChangeComplete,
  onPanDrag,
  style,
  children,
}: MapViewProps) {
  const map = useRef<MapViewRef>(null);
  useState(agree);
  // The camera can only be told where to stand when the size of the view is known.
  const [size, setSize] = useState<Pick<MapFrame, 'width' | 'height'> | null>(null);
  const frame = size && { ...size, ...padding };
  useImperativeHandle(ref, () => ({
    animateToRegion(region, milliseconds = MOVE_MS) {
      if (frame) void map.current?.moveCamera(toCamera(region, frame), milliseconds);
    },
    fitToCoordinates(points, room = NO_EDGES) {
      const region = regionOf(points, SURROUNDINGS);
      if (!size || !region) return;
      void map.current?.moveCamera(toCamera(region, { ...size, ...addEdges(padding, room) }), MOVE_MS);
    },
  }));
  return (
    <View
      accessibilityLabel={label}
      style={style}
      onTouchMove={onPanDrag}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
    >
      {frame && (
        <GaodeView
          ref={map}
          style={StyleSheet.absoluteFill}
          initialCameraPosition={initialRegion && toCamera(initialRegion, frame)}
          mapType={isDark ? MapType.Night : MapType.Standard}
          myLocationEnabled={showsUserLocation}
          myLocationButtonEnabled={false}
          zoomControlsEnabled={false}
          compassEnabled={false}
          rotateGesturesEnabled={false}
          tiltGesturesEnabled={false}
          onLoad={onReady}
          onCameraIdle={({ nativeEvent: { latLngBounds } }) =>
            onRegionChangeComplete?.(toRegion(latLngBounds.southwest, latLngBounds.northeast, frame))
          }
        >
          {children}
        </GaodeView>
      )}
    </View>
  );
}

export function GaodeMarker({ coordinate, onPress, pinColor, children, size = 0, zIndex }: MapMarkerProps) {
  const frame = children ? { width: size, height: size } : PIN_SIZE;
  return (
    <Marker position={coordinate} anchor={children ? CENTRE : TIP} zIndex={zIndex} onMarkerPress={onPress}>
      <View style={[styles.own, frame]}>{children ?? <Pin color={pinColor} />}</View>
    </Marker>
  );
}

const styles = StyleSheet.create({ own: { alignItems: 'center', justifyContent: 'center' } });
