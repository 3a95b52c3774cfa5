import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { askInSheet } from '@/shared/ui/modals/askInSheet';
import { SharingHistory } from './history/SharingHistory';
import { type ShareRequest, showShare, thingOf } from './showShare';

/** Whoever shares with more people from there answers the request by that. */
export async function showHistory(request: ShareRequest): Promise<void> {
  const thing = thingOf(request);
  getPartyServices().sharingService.synchronise(thing);
  const options = { title: translate('sharing.history'), contentScroll: true, enableDynamicSizing: true };
  const answer = await askInSheet(SharingHistory, { thing }, options);
  if (answer === 'more') await showShare(request);
  else request.onResult?.({ dismissed: true });
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    sharingHistory: ShareRequest;
  }
}
