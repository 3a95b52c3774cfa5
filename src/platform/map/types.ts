import type { ReactNode, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** Degrees. */
export interface MapPoint {
  readonly latitude: number;
  readonly longitude: number;
}

/** What is seen of the map: its middle, and how far it reaches. */
export interface MapRegion extends MapPoint {
  readonly latitudeDelta: number;
  readonly longitudeDelta: number;
}

export interface MapEdges {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

export interface MapHandle {
  animateToRegion(region: MapRegion, milliseconds?: number): void;
  /** Moves and zooms until all points are seen, with so much room around them. */
  fitToCoordinates(points: readonly MapPoint[], room?: MapEdges): void;
}

export interface MapViewProps {
  readonly ref?: Ref<MapHandle>;
  /** What it is called by screen readers. */
  readonly label: string;
  readonly initialRegion?: MapRegion;
  /** What lies over the map at its edges; regions are about the rest. */
  readonly padding?: MapEdges;
  readonly isDark?: boolean;
  /** Draws a dot where the person is; the permission must have been given. */
  readonly showsUserLocation?: boolean;
  /** Where a browser gets its pictures of the map from, with {z}, {x} and {y}; phones have a map of their own. */
  readonly tiles: string;
  readonly onReady?: () => void;
  /** The map rests, whoever has moved it. */
  readonly onRegionChangeComplete?: (region: MapRegion) => void;
  /** A finger moves the map; told at least once for each drag. */
  readonly onPanDrag?: () => void;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

export interface MapMarkerProps {
  readonly coordinate: MapPoint;
  /** What it stands for, to screen readers. */
  readonly label: string;
  readonly onPress?: () => void;
  /** Of the usual pin. */
  readonly pinColor?: string;
  /** Drawn in place of a pin, centred on the place; of one size, and drawn once. */
  readonly children?: ReactNode;
  readonly size?: number;
  readonly zIndex?: number;
}
