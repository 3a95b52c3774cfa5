/**
 * Fills in what lower floors ask of higher ones. The process does this at its start, and what
 * is large is loaded when it is first asked.
 */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { setLocationSource } from '@/core/locale/locale';
import { getText } from '@/core/util/objects';
import { setSignOutSteps } from '@/data/auth/authState';
import { decodeJWT } from '@/data/auth/jwt';
import { getLocationMonitoringStatus } from '@/location/countryMonitor';
import { explainSettingsBy } from '@/platform/links';
import { disableAutoLogin } from '@/reception/state/autoLogin';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { setSignInStep } from '@/remote/service';
import { setDeferredOperations } from '@/settings/deferredOperations';
import { setPositionReader } from '@/settings/positions';

export function connectFloors(): void {
  setLocationSource({
    getLocationInfo: async () => (await import('./later')).getLocationInfo(),
    getLocationMonitoringStatus,
  });
  setPositionReader(async (request) => {
    const { createLocationService } = await import('./later');
    return createLocationService().getCurrentPosition(request);
  });
  explainSettingsBy(() => {
    emitSystemEvent(Events.UI_DIALOG_SHOW, {
      title: translate('permissions.inBrowser.title'),
      message: translate('permissions.inBrowser.message'),
    });
  });
  setDeferredOperations({ add: (...operation) => DeferredOperationsService.add(...operation) });
  setSignOutSteps({
    disableAutoLogin,
    sendUnsent: async () => (await import('./later')).LogoutService.sendUnsent(),
    flushLocalChanges: async (options) => (await import('./later')).LogoutService.flush(options),
    endSession: async () => (await import('./later')).LogoutService.endSession(),
  });
  setSignInStep(async (token) => {
    const personId = getText(decodeJWT(token), 'user.personId');
    if (personId) await (await import('./later')).claimPhone(personId);
  });
}
