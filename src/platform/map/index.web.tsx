import type { Map as LeafletMap, Marker } from 'leaflet';
import { createContext, useContext, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Pressable, View } from 'react-native';
import { geolocation } from '../geolocation/index.web';
import { inBrowser } from '../host';
import { addEdges, NO_EDGES } from './camera';
import { addMapStyles } from './mapStyles';
import { PIN_SIZE, Pin } from './Pin';
import type { MapEdges, MapMarkerProps, MapPoint, MapRegion, MapViewProps } from './types';

type Library = typeof import('leaflet');

interface Shown {
  readonly library: Library;
  readonly map: LeafletMap;
}
const MapContext = createContext<Shown | null>(null);

const MOVE_MS = 500;
const WHOLE_WORLD: MapRegion = { latitude: 0, longitude: 0, latitudeDelta: 90, longitudeDelta: 90 };
/** Markers step aside while the map zooms: afterwards others stand there, and a browser has fewer layers to move. */
const LOOK = { zoomControl: false, attributionControl: false, markerZoomAnimation: false } as const;
/** The dot where the person is. */
const OWN_PLACE = { radius: 7, color: '#ffffff', weight: 3, fillColor: '#1a73e8', fillOpacity: 1 };

const cornersOf = ({ latitude, longitude, latitudeDelta, longitudeDelta }: MapRegion): [number, number][] => [
  [latitude - latitudeDelta / 2, longitude - longitudeDelta / 2],
  [latitude + latitudeDelta / 2, longitude + longitudeDelta / 2],
];

function show(map: LeafletMap, corners: readonly [number, number][], edges: MapEdges, milliseconds: number): void {
  map.fitBounds([...corners], {
    paddingTopLeft: [edges.left, edges.top],
    paddingBottomRight: [edges.right, edges.bottom],
    animate: milliseconds > 1,
    duration: milliseconds / 1000,
  });
}

/** The part of the map that nothing lies over. */
function readRegion(map: LeafletMap, { top, right, bottom, left }: MapEdges): MapRegion {
  const { x, y } = map.getSize();
  const upper = map.containerPointToLatLng([left, top]);
  const lower = map.containerPointToLatLng([x - right, y - bottom]);
  return {
    latitude: (upper.lat + lower.lat) / 2,
    longitude: (upper.lng + lower.lng) / 2,
    latitudeDelta: upper.lat - lower.lat,
    longitudeDelta: lower.lng - upper.lng,
  };
}

export function MapView(props: MapViewProps) {
  const { ref, label, tiles, showsUserLocation = false, style, children } = props;
  const container = useRef<View>(null);
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });
  const [shown, setShown] = useState<Shown | null>(null);

  useEffect(() => {
    // Tests have markers to press, and move the map by its events.
    if (!inBrowser) {
      latest.current.onReady?.();
      return;
    }
    let map: LeafletMap | undefined;
    let isGone = false;
    void import('leaflet').then((library) => {
      const element: unknown = container.current;
      if (isGone || !(element instanceof HTMLElement)) return;
      addMapStyles();
      const edges = () => latest.current.padding ?? NO_EDGES;
      const made = library.map(element, { ...LOOK, maxZoom: 19 });
      map = made;
      show(made, cornersOf(latest.current.initialRegion ?? WHOLE_WORLD), edges(), 0);
      made.on('dragstart', () => latest.current.onPanDrag?.());
      made.on('moveend', () => {
        if (!isGone) latest.current.onRegionChangeComplete?.(readRegion(made, edges()));
      });
      setShown({ library, map: made });
      latest.current.onReady?.();
    });
    return () => {
      isGone = true;
      // The library ends a zoom by a timer, which fails on a map that was removed meanwhile.
      setTimeout(() => map?.remove(), MOVE_MS);
    };
  }, []);

  useEffect(() => {
    if (!shown) return;
    const layer = shown.library.tileLayer(tiles, { maxZoom: 20 }).addTo(shown.map);
    return () => void layer.remove();
  }, [shown, tiles]);

  useEffect(() => {
    if (!shown || !showsUserLocation) return;
    const dot = shown.library.circleMarker([0, 0], { ...OWN_PLACE, interactive: false });
    const end = geolocation.watch(
      { enableHighAccuracy: false, distanceFilter: 0 },
      ({ latitude, longitude }) => dot.setLatLng([latitude, longitude]).addTo(shown.map),
      () => undefined,
    );
    return () => {
      end();
      dot.remove();
    };
  }, [shown, showsUserLocation]);

  useImperativeHandle(ref, () => {
    const edges = () => latest.current.padding ?? NO_EDGES;
    return {
      animateToRegion(region, milliseconds = MOVE_MS) {
        if (shown) show(shown.map, cornersOf(region), edges(), milliseconds);
      },
      fitToCoordinates(points, room = NO_EDGES) {
        if (!shown || points.length === 0) return;
        const corners = points.map(({ latitude, longitude }): [number, number] => [latitude, longitude]);
        show(shown.map, corners, addEdges(edges(), room), MOVE_MS);
      },
    };
  }, [shown]);

  if (!inBrowser) {
    const { ref: _ref, ...told } = props;
    return <View testID="map" {...told} />;
  }
  return (
    <View style={style}>
      <View
        ref={container}
        role="group"
        aria-label={label}
        style={[FILL, { backgroundColor: props.isDark ? UNKNOWN.dark : UNKNOWN.light }]}
      />
      <MapContext value={shown}>{children}</MapContext>
    </View>
  );
}

const FILL = { flex: 1, zIndex: 0 } as const;
/** Where no picture of the map has come, what lies over it must still have an edge. */
const UNKNOWN = { light: '#f8f7f4', dark: '#131518' } as const;

export function MapMarker(props: MapMarkerProps) {
  const shown = useContext(MapContext);
  if (shown) return <ShownMarker {...props} shown={shown} />;
  if (inBrowser) return null;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={props.label} onPress={props.onPress}>
      {props.children}
    </Pressable>
  );
}

const toPlace = ({ latitude, longitude }: MapPoint): [number, number] => [latitude, longitude];

function ShownMarker({
  shown: { library, map },
  coordinate,
  label,
  onPress,
  pinColor,
  size = PIN_SIZE.width,
  zIndex = 0,
  children,
}: MapMarkerProps & { readonly shown: Shown }) {
  const [element] = useState(() => document.createElement('div'));
  const marker = useRef<Marker>(null);
  const press = useRef(onPress);
  useEffect(() => {
    press.current = onPress;
  });
  const isPin = !children;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the marker follows its place and name in effects of their own
  useEffect(() => {
    const height = isPin ? PIN_SIZE.height : size;
    const icon = library.divIcon({
      html: element,
      className: '',
      iconSize: [size, height],
      // A pin stands on its place, anything else lies over it.
      iconAnchor: [size / 2, isPin ? height : height / 2],
    });
    const made = library.marker(toPlace(coordinate), { icon, keyboard: true, zIndexOffset: zIndex * 1000 });
    made.on('click', () => press.current?.()).addTo(map);
    marker.current = made;
    return () => void made.remove();
  }, [library, map, element, isPin, size, zIndex]);

  useEffect(() => {
    marker.current?.setLatLng([coordinate.latitude, coordinate.longitude]);
  }, [coordinate.latitude, coordinate.longitude]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new marker is named again
  useEffect(() => {
    marker.current?.getElement()?.setAttribute('aria-label', label);
  }, [label, isPin, size, zIndex]);

  return createPortal(children ?? <Pin color={pinColor} />, element);
}
