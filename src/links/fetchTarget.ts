/** Brings what a link names and the phone lacks, while the person reads that it is coming, or that it can't be found. */
import { NETWORK } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { whyMissing } from '@/remote/network/whyMissing';
import { fetchRecords, syncModels } from '@/remote/sync/awaitRecords';
import { showErrorToast, toastDuring } from '@/shared/ui/overlays/toasts';
import type { CardTarget } from './target/cardTarget';
import { type FoundTarget, findTarget, type Missing } from './target/findTarget';

/** What has not arrived by then is hardly coming. */
export const PATIENCE_MS = 8000;

/** Of a message of which only the template is known, nobody can say whether it is the person's own or everybody's. */
const LETTERS = ['Message', 'DiscoverMessage'];

/** Answers the code of what went wrong, if anything did. */
async function fetchMissing({ type, id }: Missing, signal: AbortSignal): Promise<string | undefined> {
  if (id) {
    const outcome = await fetchRecords(type, [id], signal);
    return outcome ? outcome.code : NETWORK.NETWORK_TIMEOUT;
  }
  const isComplete = await syncModels(type === 'Message' ? LETTERS : [type], signal);
  if (isComplete === null) return NETWORK.NETWORK_TIMEOUT;
  return isComplete ? undefined : NETWORK.REQUEST_SERVER_ERROR;
}

async function bring(target: CardTarget, signal: AbortSignal): Promise<[FoundTarget, code?: string]> {
  const asked = new Set<string>();
  let sought = target;
  let code: string | undefined;
  for (;;) {
    const found = findTarget(sought);
    const { missing } = found;
    if (!missing || signal.aborted || !NetworkMonitor.isNetworkAvailable()) return [found, code];
    const name = `${missing.type} ${missing.id}`;
    if (!asked.has(name)) {
      asked.add(name);
      code = await fetchMissing(missing, signal);
    } else if (sought.cardId && sought.masterId) {
      // A card that nobody knows may have been followed by another of its program.
      sought = { ...sought, cardId: '' };
    } else {
      return [found, code];
    }
  }
}

/** Null for somebody who has turned to something else, which `signal` tells. */
export async function fetchTarget(target: CardTarget, signal: AbortSignal): Promise<FoundTarget | null> {
  const wait = new AbortController();
  const end = (): void => wait.abort();
  const timer = setTimeout(end, PATIENCE_MS);
  signal.addEventListener('abort', end);
  const [found, code] = await toastDuring(translate('common.opening'), bring(target, wait.signal));
  clearTimeout(timer);
  signal.removeEventListener('abort', end);
  if (signal.aborted) return null;
  if (found.isThere) return found;
  await tellMissing(code);
  return { ...found, entityId: undefined };
}

export const tellMissing = (code: string = whyMissing()): Promise<unknown> => showErrorToast(errMessage(code));
