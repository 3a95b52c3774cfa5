/** The way to a place, in a map app. */
import { translate } from '@/core/i18n/translate';
import { NativeProvider } from '@/core/providers/vocabulary';
import { mapAppStorage } from '@/location/mapApps';
import { getNavigationService } from '@/location/navigation';
import type { Coordinates, TransportMode } from '@/location/types';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { showErrorToast } from '@/shared/ui/overlays/toasts';

interface Destination {
  readonly point?: Coordinates;
  readonly mode?: TransportMode;
}

/** Says so when no app opens. */
export async function openDirections({ point, mode }: Destination): Promise<void> {
  if (!point) return;
  try {
    await (await getNavigationService()).openInMaps(point, { mode });
  } catch {
    await showErrorToast(translate('places.failed.noMapApp'));
  }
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
