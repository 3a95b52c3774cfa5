/**
 * Fills in what lower floors ask of higher ones. The process does this at its start, and each floor
 * is loaded when it is first asked.
 */
import { setLocationSource } from '@/core/locale/locale';
import { setSignOutSteps } from '@/data/auth/authState';
import { getLocationMonitoringStatus } from '@/location/countryMonitor';
import { call } from '@/remote/service';
import { setPositionReader } from '@/settings/positions';
import { disableAutoLogin } from './services/pending';

export function connectFloors(): void {
  setLocationSource({
    getLocationInfo: async () => (await import('@/location/locationInfo')).getLocationInfo(),
    getLocationMonitoringStatus,
  });
  setPositionReader(async (request) => {
    const { createLocationService } = await import('@/location/locationService');
    return createLocationService().getCurrentPosition(request);
  });
  setSignOutSteps({
    disableAutoLogin,
    flushLocalChanges: async (options) => (await import('./signOut')).LogoutService.flush(options),
    endSession: () => call('Accounts', 'logout'),
  });
}
