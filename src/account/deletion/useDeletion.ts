/** Deletes the account, or asks support to, and leaves nothing of it on the phone. */
import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { toAppError } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { performLogout } from '@/data/auth/authState';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { accountOperations } from '../operations';
import { writeToSupport } from '../page/support';
import { describeMembership } from './describeMembership';
import { type Memberships, readMemberships } from './memberships';

const EMITTER = 'DeleteAccountScreen';
const log = logger(EMITTER);
const CLOSING_MS = 300;
const SETTLING_MS = 10_000;

function read(): Memberships | null {
  try {
    return readMemberships();
  } catch (cause) {
    log.error('Memberships unreadable', cause);
    return null;
  }
}

/** Afterwards nobody could ask what became of a payment. */
async function hasSettled(): Promise<boolean> {
  const { openOrders } = getPartyServices();
  if (openOrders.count > 0) await openOrders.settleAll({ patienceMs: SETTLING_MS });
  return openOrders.count === 0;
}

async function confirm(): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('common.areYouSure'),
    message: translate('account.confirmDeleteMessage'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('account.delete'), style: 'destructive' },
    ],
  });
  return answer === 1;
}

/** The account is gone: whatever fails now, the phone must not stay signed in to it. */
async function leave(navigation: NavigationProp<ParamListBase>): Promise<void> {
  // Nothing may rise over what is left of the app.
  store.dispatch(lock(DND_ALL));
  globalEventEmitter.emit(Events.UI_LOGOUT_STARTED, {}, EMITTER);
  try {
    if (navigation.canGoBack()) navigation.goBack();
    await delay(CLOSING_MS);
  } catch (cause) {
    log.warn('The page stays open', {}, cause);
  }
  try {
    await store.dispatch(performLogout({ accountDeleted: true })).unwrap();
  } finally {
    store.dispatch(release(DND_ALL));
    globalEventEmitter.emit(Events.UI_LOGOUT_ENDED, {}, EMITTER);
  }
}

export function useDeletion(navigation: NavigationProp<ParamListBase>) {
  const [memberships, setMemberships] = useState(read);
  const [isBusy, setBusy] = useState(false);
  const isInFlight = useRef(false);

  const refresh = (): Memberships | null => {
    const found = read();
    setMemberships(found);
    return found;
  };

  const deleteAccount = async (): Promise<void> => {
    try {
      await accountOperations.deleteAccount();
    } catch (cause) {
      const failure = toAppError(cause);
      // They have closed the phone's question themselves, and can press again.
      if (failure.code === ACTION.ACTION_CANCELLED) return;
      log.warn('The account was not deleted', {}, failure);
      await showErrorDialog({ message: errMessage(failure), buttons: 'ok' });
      return;
    }
    await leave(navigation);
  };

  const press = async (): Promise<void> => {
    if (isInFlight.current || !requireNetwork()) return;
    isInFlight.current = true;
    try {
      // They can have changed while the page was open.
      const found = refresh();
      if (found?.active.length) {
        const list = found.active.map((card) => `• ${describeMembership(card)}`).join('\n');
        await writeToSupport({ reason: 'delete-account', data: { memberships: list } });
      } else if (found) {
        setBusy(true);
        if (!(await hasSettled())) await showErrorDialog({ message: translate('account.openPayment'), buttons: 'ok' });
        else if (await confirm()) await deleteAccount();
      }
    } finally {
      isInFlight.current = false;
      setBusy(false);
    }
  };
  return { memberships, isBusy, press, refresh };
}
