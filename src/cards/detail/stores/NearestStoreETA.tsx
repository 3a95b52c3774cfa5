/** Under a card's widgets: its nearest store and the way there, or an invitation to add a place, or to keep this one. */

import { Pressable, StyleSheet, View } from 'react-native';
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
import { regionFromPosition } from '@/places/placeFacts';
import { formatDistance, formatDuration } from '@/places/travelTexts';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { NearestStore } from './findNearestStore';
import { type NearestStoreOptions, useNearestStoreETA } from './useNearestStoreETA';
import { usePlaceOffer } from './usePlaceOffer';

const EMITTER = 'NearestStoreETA';
const FADE_MS = 250;

interface NearestStoreETAProps extends Omit<NearestStoreOptions, 'enabled'> {
  readonly cardMaster: Pick<CardMaster, 'features' | 'options' | 'widgets'>;
}

function openMap(params: object): void {
  feel('impactLight');
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'PlaceMap', params }, EMITTER);
}

export function NearestStoreETA({ cardId, cardMaster, ...callbacks }: NearestStoreETAProps) {
  const { search, isRefreshing, category } = useNearestStoreETA({ cardId, cardMaster, ...callbacks });
  const offer = usePlaceOffer(cardId, cardMaster, search);
  if (!search) return null;
  const { hasPlaces, nearest } = search;
  const mayAdd = !hasPlaces && !offer && cardMaster.options?.noCustomPlace !== true;
  if (!nearest && !offer && !mayAdd) return null;
  return (
    <Animated.View entering={FadeIn.duration(FADE_MS)} style={styles.lines}>
      {nearest && <StoreLine cardId={cardId} store={nearest} category={category} isRefreshing={isRefreshing} />}
      {offer && <KeepPlace onAccept={offer.accept} onRefuse={offer.refuse} />}
      {mayAdd && <AddPlace cardId={cardId} category={category} />}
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
  const { name, point, atPlace, mode, distance, duration } = store;
  const kind = translateFromData(`placeCategories.${category.toLowerCase()}.singular`, { defaultValue: category });
  const title = capitalized(
    atPlace ? t('places.at', { name: name || kind }) : t('places.nearest', { name: kind.toLocaleLowerCase() }),
  );
  const way = duration === undefined ? formatDistance(distance, t) : formatDuration(duration, t);
  const initialRegion = point && regionFromPosition(point);
  return (
    <View style={styles.row}>
      <OrvikButton
        variant="clear"
        size="xs"
        icon={{ name: 'sort-location', size: 'heading1' }}
        title={title}
        style={styles.name}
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

interface KeepPlaceProps {
  readonly onAccept: () => Promise<void>;
  readonly onRefuse: () => void;
}

function KeepPlace({ onAccept, onRefuse }: KeepPlaceProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <Animated.View
      entering={FadeIn.duration(FADE_MS)}
      style={[styles.row, { gap: spacing.sm, paddingHorizontal: spacing.xl }]}
    >
      <AnnouncedText size="body2" color="secondary" style={styles.question}>
        {t('places.keepHere')}
      </AnnouncedText>
      <OrvikButton variant="clear" size="xs" title={t('buttons.no')} onPress={onRefuse} />
      <OrvikButton variant="outline" size="xs" title={t('buttons.yes')} onPress={onAccept} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  lines: { gap: 8 },
  // The way there is short, and stays whole.
  name: { flexShrink: 1 },
  question: { flexShrink: 1 },
  row: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center' },
  invitation: { alignItems: 'center', minHeight: 44, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
