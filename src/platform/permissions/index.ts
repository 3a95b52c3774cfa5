import { getCalendarPermissions, requestCalendarPermissions } from 'expo-calendar';
import { getPermissionsAsync as checkContacts, requestPermissionsAsync as requestContacts } from 'expo-contacts';
import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import * as Location from 'expo-location';
import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import { bluetooth } from './bluetooth';
import { blockedByRequest, type Way } from './refusals';
import type { NotificationPermission, Permissions, SystemPermission, SystemPermissionStatus } from './types';

interface Answer {
  granted: boolean;
  canAskAgain: boolean;
}

function toStatus({ granted, canAskAgain }: Answer): SystemPermissionStatus {
  if (granted) return 'granted';
  return canAskAgain ? 'denied' : 'blocked';
}

const sure = (way: Way): Way => (Platform.OS === 'android' ? blockedByRequest(way) : way);

const way = (check: () => Promise<Answer>, request: () => Promise<Answer>): Way =>
  sure({ check: async () => toStatus(await check()), request: async () => toStatus(await request()) });

/** Exact position; an approximate one counts as granted in part. */
function toPreciseStatus(answer: Location.LocationPermissionResponse): SystemPermissionStatus {
  const isApproximate = answer.android?.accuracy === 'coarse' || answer.ios?.accuracy === 'reduced';
  return answer.granted && isApproximate ? 'limited' : toStatus(answer);
}

const WAYS: Record<SystemPermission, Way> = {
  camera: way(getCameraPermissionsAsync, requestCameraPermissionsAsync),
  contacts: way(checkContacts, requestContacts),
  calendar: way(getCalendarPermissions, requestCalendarPermissions),
  bluetooth,
  locationWhenInUse: sure({
    check: async () => toPreciseStatus(await Location.getForegroundPermissionsAsync()),
    request: async () => toPreciseStatus(await Location.requestForegroundPermissionsAsync()),
  }),
  locationCoarse: way(Location.getForegroundPermissionsAsync, Location.requestForegroundPermissionsAsync),
};

function toNotificationPermission(answer: Notifications.NotificationPermissionsStatus): NotificationPermission {
  const { ios, granted } = answer;
  return {
    status: toStatus(answer),
    settings: {
      alert: ios ? ios.allowsAlert === true : granted,
      badge: ios ? ios.allowsBadge === true : granted,
      sound: ios ? ios.allowsSound === true : granted,
    },
  };
}

export const permissions: Permissions = {
  check: (permission) => WAYS[permission].check(),
  request: (permission) => WAYS[permission].request(),
  checkNotifications: async () => toNotificationPermission(await Notifications.getPermissionsAsync()),
  requestNotifications: async (kinds) =>
    toNotificationPermission(
      await Notifications.requestPermissionsAsync({
        ios: {
          allowAlert: kinds.includes('alert'),
          allowBadge: kinds.includes('badge'),
          allowSound: kinds.includes('sound'),
        },
      }),
    ),
};
