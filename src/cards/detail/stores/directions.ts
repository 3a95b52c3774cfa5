/** The way to a store: how long it is, in words, and in a map app. */
import { type Translate, translate } from '@/core/i18n/translate';
import { mapAppStorage } from '@/location/mapApps';
import { getNavigationService } from '@/location/navigation';
import { NativeProvider } from '@/location/providers/vocabulary';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import type { NearestStore } from './findNearestStore';

const MINUTE = 60;
const HOUR = 60;
const KILOMETRE = 1000;

/** Rounded up, since nobody minds being early: by the minute within an hour, then by half hours. */
export function formatDuration(seconds: number, t: Translate): string {
  const minutes = Math.max(1, Math.ceil(seconds / MINUTE));
  if (minutes <= HOUR) return t('places.eta.duration', { count: minutes + 1 });
  const past = (minutes % HOUR) + 1;
  const halves = past <= 15 ? 0 : past <= 45 ? 0.5 : 1;
  return t('duration.hour', { count: Math.floor(minutes / HOUR) + halves });
}

export function formatDistance(metres: number, t: Translate): string {
  return metres < KILOMETRE
    ? t('places.eta.meters', { value: Math.round(metres) })
    : t('places.eta.kilometers', { value: (metres / KILOMETRE).toFixed(1) });
}

type Destination = Pick<NearestStore, 'point' | 'mode'>;

export async function openDirections({ point, mode }: Destination): Promise<void> {
  if (point) await (await getNavigationService()).openInMaps(point, { mode });
}

const NAMES: Readonly<Record<string, string>> = {
  [NativeProvider.APPLE_MAPS]: 'Apple Maps',
  [NativeProvider.GOOGLE_MAPS]: 'Google Maps',
  [NativeProvider.GAODE_MAPS]: 'Gaode Maps',
};

/** The app that is chosen opens directions from then on. */
export async function chooseAndOpen(destination: Destination): Promise<void> {
  const apps = await (await getNavigationService()).getInstalledProviders();
  const options = apps.map((app) => ({ label: NAMES[app] ?? app }));
  const chosen = apps[await showActionSheet({ title: translate('places.eta.chooseApp'), options })];
  if (!chosen) return;
  mapAppStorage.setPreferred(chosen);
  await openDirections(destination);
}
