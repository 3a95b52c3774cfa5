import { Accuracy, getForegroundPermissionsAsync, type LocationSubscription, watchPositionAsync } from 'expo-location';
import type { Geolocation } from './types';

export const geolocation: Geolocation = {
  watch: ({ enableHighAccuracy, distanceFilter }, onReading, onError) => {
    let isOver = false;
    let subscription: LocationSubscription | undefined;

    const fail = async (message: string) => {
      const { granted } = await getForegroundPermissionsAsync();
      if (!isOver) onError({ code: granted ? 2 : 1, message });
    };

    watchPositionAsync(
      {
        accuracy: enableHighAccuracy ? Accuracy.High : Accuracy.Balanced,
        distanceInterval: distanceFilter,
        mayShowUserSettingsDialog: false,
      },
      ({ coords, timestamp }) => {
        if (isOver) return;
        const { latitude, longitude, altitude, speed, heading, accuracy } = coords;
        onReading({ latitude, longitude, altitude, speed, heading, accuracy: accuracy ?? 0, timestamp });
      },
      (reason) => void fail(reason),
    ).then(
      (begun) => {
        subscription = begun;
        if (isOver) begun.remove();
      },
      (cause) => fail(cause instanceof Error ? cause.message : String(cause)),
    );

    return () => {
      isOver = true;
      subscription?.remove();
    };
  },
  // Android's own geocoder knows no suggestions and no directions.
  places: null,
};
