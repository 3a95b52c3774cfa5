import { translate } from '@/core/i18n/translate';
import { askInSheet } from '@/shared/ui/modals/askInSheet';
import { SharingHistory } from './history/SharingHistory';
import { type ShareRequest, showShare } from './showShare';

type HistoryRequest = ShareRequest & { readonly cardId: string };

/** Whoever shares with more people from there answers the request by that. */
export async function showHistory(request: HistoryRequest): Promise<void> {
  const options = { title: translate('sharing.history'), contentScroll: true, enableDynamicSizing: true };
  const answer = await askInSheet(SharingHistory, { cardId: request.cardId }, options);
  if (answer === 'more') await showShare(request);
  else request.onResult?.({ dismissed: true });
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    sharingHistory: HistoryRequest;
  }
}
