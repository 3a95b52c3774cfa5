import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { EntityType } from '@/data/records/person/sharing';
import { askInSheet } from '@/shared/ui/modals/askInSheet';
import { SharingHistory } from './history/SharingHistory';
import { type ShareRequest, showShare, thingOf } from './showShare';

/** Whoever shares with more people from there answers the request by that. */
export async function showHistory(request: ShareRequest): Promise<void> {
  const thing = thingOf(request);
  // Friends answer without this phone.
  const models = thing.type === EntityType.CARD ? 'Card' : 'Offer';
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models }, 'showHistory');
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
