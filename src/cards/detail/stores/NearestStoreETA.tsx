/** One line under a card's widgets: its nearest store and the way there, or an invitation to add a place. */
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { translateFromData } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { capitalized } from '@/core/util/text';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { TransportMode } from '@/location/types';
import { addPlace } from '@/places/addPlace';
import { chooseAndOpen, openDirections } from '@/places/directions';
import { formatDistance, formatDuration } from '@/places/travelTexts';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { NearestStore } from './findNearestStore';
import { type NearestStoreOptions, useNearestStoreETA } from './useNearestStoreETA';

const EMITTER = 'NearestStoreETA';
const FADE_MS = 250;
/** Degrees; a few streets around the store. */
const MAP_SPAN = 0.02;

interface NearestStoreETAProps extends Omit<NearestStoreOptions, 'enabled'> {
  readonly cardMaster: Pick<CardMaster, 'options' | 'widgets'>;
}

function openMap(params: object): void {
  feel('impactLight');
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'PlaceMap', params }, EMITTER);
}

export function NearestStoreETA({ cardId, cardMaster, ...callbacks }: NearestStoreETAProps) {
  const { search, isRefreshing, category } = useNearestStoreETA({ cardId, cardMaster, ...callbacks });
  if (!search) return null;
  const { hasPlaces, nearest } = search;
  if (hasPlaces ? !nearest : cardMaster.options?.noCustomPlace === true) return null;
  return (
    <Animated.View entering={FadeIn.duration(FADE_MS)}>
      {nearest ? (
        <StoreLine cardId={cardId} store={nearest} category={category} isRefreshing={isRefreshing} />
      ) : (
        <AddPlace cardId={cardId} category={category} />
      )}
    </Animated.View>
  );
}

interface StoreLineProps {
  readonly cardId: string;
  readonly store: NearestStore;
  readonly category: string;
  readonly isRefreshing: boolean;
}

function StoreLine({ cardId, store, category, isRefreshing }: StoreLineProps) {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const { name, point, atPlace, mode, distance, duration } = store;
  const kind = translateFromData(`placeCategories.${category.toLowerCase()}.singular`, { defaultValue: category });
  const title = capitalized(
    atPlace ? t('places.at', { name: name || kind }) : t('places.nearest', { name: kind.toLocaleLowerCase() }),
  );
  const way = duration === undefined ? formatDistance(distance, t) : formatDuration(duration, t);
  const initialRegion = point && {
    latitude: point.lat,
    longitude: point.lng,
    latitudeDelta: MAP_SPAN,
    longitudeDelta: MAP_SPAN,
  };
  return (
    <View style={styles.row}>
      <OrvikButton
        variant="clear"
        size="xs"
        icon={{ name: 'sort-location', size: 'heading1' }}
        title={title}
        textContainerStyle={{ maxWidth: width / 2 }}
        onPress={() => openMap({ cardId, initialRegion })}
      />
      {!atPlace && (
        <OrvikButton
          variant="clear"
          size="xs"
          color="primary"
          icon={{
            name: mode === TransportMode.WALKING ? 'directions_walk' : 'directions_car',
            type: 'material',
            size: 'body1',
          }}
          title={way}
          accessibilityLabel={t('places.eta.directions', { time: way })}
          style={{ opacity: isRefreshing ? 0.5 : 1 }}
          onPress={() => {
            feel('impactLight');
            return openDirections(store).catch(() => undefined);
          }}
          onLongPress={() => {
            feel('impactMedium');
            void chooseAndOpen(store).catch(() => undefined);
          }}
        />
      )}
    </View>
  );
}

function AddPlace({ cardId, category }: Omit<StoreLineProps, 'store' | 'isRefreshing'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const add = () => {
    feel('impactLight');
    return addPlace({ cardId, placeCategory: category });
  };
  return (
    <Pressable accessibilityRole="button" onPress={add} style={[styles.invitation, { gap: spacing.xxs }]}>
      <View style={[styles.row, { gap: spacing.xs }]}>
        <OrvikIcon name="add-location" color="brand" />
        <OrvikText size="body1" color="brand">
          {t('places.empty.title')}
        </OrvikText>
      </View>
      <OrvikText size="caption1" color="secondary" style={styles.centred}>
        {t('places.empty.description')}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center' },
  invitation: { alignItems: 'center', minHeight: 44, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
