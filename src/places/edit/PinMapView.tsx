/** A map that is moved under a pin that stands still: what lies at its tip is the place. */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Circle, Path } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { usePermission } from '@/data/hooks/permissions';
import type { Coordinates } from '@/location/types';
import { MapView } from '@/platform/map';
import type { MapHandle, MapRegion } from '@/platform/map/types';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_QUICK } from '@/shared/ui/theme/motion';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getMapTiles } from '../map/ClusterMapView';
import { regionFromPosition } from '../placeFacts';

const PIN = { width: 40, height: 52 };
/** Degrees: the houses around. */
const CLOSE_UP = 0.003;
const MOVE_MS = 250;
/** A finger that lifts may go on at once. */
const SETTLE_MS = 300;

export interface PinMapHandle {
  moveTo(position: Coordinates): void;
}

interface PinMapViewProps {
  readonly ref?: Ref<PinMapHandle>;
  /** The whole world is shown until there is one. */
  readonly position: Coordinates | null;
  /** The middle of the map after a finger has moved it. */
  readonly onMove: (position: Coordinates) => void;
  /** An address that is offered over the pin. */
  readonly offer: string | null;
  readonly onTakeOffer: () => void;
}

/** The world has two poles and one way around. */
const bounded = (region: MapRegion): MapRegion => ({
  ...region,
  latitudeDelta: Math.min(90, region.latitudeDelta),
  longitudeDelta: Math.min(180, region.longitudeDelta),
});

export function PinMapView({ ref, position, onMove, offer, onTakeOffer }: PinMapViewProps) {
  const { t } = useTranslation();
  const { mode, colors, spacing, size, borderRadius, shadow } = useTheme();
  const { top } = useSafeAreaInsets();
  const { isGranted } = usePermission(PermissionFeature.LOCATION);
  const map = useRef<MapHandle>(null);
  const region = useRef<MapRegion | undefined>(position ? regionFromPosition(position, CLOSE_UP) : undefined);
  const hasPlace = useRef(position !== null);
  const [isReady, setReady] = useState(false);
  const [isDragged, setDragged] = useState(false);
  const drag = useRef<{ isOn: boolean; timer?: ReturnType<typeof setTimeout> }>({ isOn: false });
  useEffect(() => () => clearTimeout(drag.current.timer), []);

  const go = (next: MapRegion) => {
    region.current = next;
    map.current?.animateToRegion(next, MOVE_MS);
  };
  // Only the first position moves the map by itself; later ones come from the map.
  useEffect(() => {
    if (!isReady || !position || hasPlace.current) return;
    hasPlace.current = true;
    region.current = regionFromPosition(position, CLOSE_UP);
    map.current?.animateToRegion(region.current, MOVE_MS);
  }, [isReady, position]);

  useImperativeHandle(ref, () => ({
    moveTo(next) {
      hasPlace.current = true;
      const { latitudeDelta = CLOSE_UP } = region.current ?? {};
      go(regionFromPosition(next, Math.min(latitudeDelta, CLOSE_UP)));
    },
  }));

  const handleDrag = () => {
    clearTimeout(drag.current.timer);
    drag.current.isOn = true;
    setDragged(true);
  };
  const handleRegion = (next: MapRegion) => {
    region.current = next;
    if (!drag.current.isOn) return;
    drag.current.isOn = false;
    clearTimeout(drag.current.timer);
    drag.current.timer = setTimeout(() => {
      setDragged(false);
      onMove({ lat: next.latitude, lng: next.longitude });
    }, SETTLE_MS);
  };
  const zoom = (factor: number) => {
    if (!region.current) return;
    const { latitudeDelta, longitudeDelta } = region.current;
    go(
      bounded({
        ...region.current,
        latitudeDelta: latitudeDelta * factor,
        longitudeDelta: longitudeDelta * factor,
      }),
    );
  };
  return (
    <View style={styles.fill}>
      <MapView
        ref={map}
        label={t('places.map.title')}
        style={styles.fill}
        tiles={getMapTiles(mode)}
        isDark={mode === 'dark'}
        initialRegion={region.current}
        showsUserLocation={isGranted}
        onReady={() => setReady(true)}
        onPanDrag={handleDrag}
        onRegionChangeComplete={handleRegion}
      />
      {isReady ? (
        <View pointerEvents="box-none" style={[StyleSheet.absoluteFill, styles.middle]}>
          <View pointerEvents="none" style={styles.pin}>
            <Svg {...PIN} viewBox="0 0 40 52">
              <Path
                d="M20 1.5A18.5 18.5 0 0 0 1.5 20C1.5 33 15 38 20 51 25 38 38.5 33 38.5 20A18.5 18.5 0 0 0 20 1.5z"
                fill={colors.primary.main}
                stroke="#ffffff"
                strokeWidth={2.5}
              />
              <Circle cx={20} cy={20} r={6.5} fill="#ffffff" />
            </Svg>
          </View>
          {offer && !isDragged ? (
            <Animated.View
              entering={FadeIn.duration(DURATION_QUICK)}
              exiting={FadeOut.duration(DURATION_QUICK)}
              style={[styles.callout, shadowStyle(shadow.tertiary), { marginTop: spacing.sm }]}
            >
              <Pressable
                accessibilityRole="button"
                onPress={onTakeOffer}
                style={[
                  styles.offer,
                  {
                    backgroundColor: colors.background.elevated,
                    borderRadius: borderRadius.md,
                    paddingVertical: spacing.sm,
                    paddingHorizontal: spacing.md,
                    minHeight: size.minHeight,
                  },
                ]}
              >
                <OrvikText weight="bold" numberOfLines={1}>
                  {offer}
                </OrvikText>
                <OrvikText size="caption1" color="secondary" numberOfLines={1}>
                  {t('places.address.tapToUseAddress')}
                </OrvikText>
              </Pressable>
            </Animated.View>
          ) : null}
          <View style={[styles.zoom, { top: top + spacing.xl, right: spacing.lg, borderRadius: size.m44 / 2 }]}>
            <GlassSurface borderRadius={size.m44 / 2} />
            <IconButton
              icon={{ name: 'add', type: 'material' }}
              variant="clear"
              color="primary"
              size={size.m44}
              accessibilityLabel={t('places.map.zoomIn')}
              onPress={() => zoom(0.5)}
            />
            <IconButton
              icon={{ name: 'remove', type: 'material' }}
              variant="clear"
              color="primary"
              size={size.m44}
              accessibilityLabel={t('places.map.zoomOut')}
              onPress={() => zoom(2)}
            />
          </View>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  middle: { alignItems: 'center', justifyContent: 'center' },
  /** Its tip lies in the middle. */
  pin: { position: 'absolute', marginTop: -PIN.height, top: '50%' },
  callout: { position: 'absolute', top: '50%', maxWidth: '80%' },
  offer: { justifyContent: 'center', alignItems: 'center' },
  zoom: { position: 'absolute', overflow: 'hidden' },
});
