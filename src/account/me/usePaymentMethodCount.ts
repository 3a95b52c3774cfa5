import { useEffect, useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { isObject } from '@/core/util/objects';
import { REGIONAL_APP_METHODS } from '@/payments/paymentIcons';
import { checkAppInstalled } from '@/settings/capabilities/appDetection';
import { getPaymentAppsByCapability } from '@/settings/capabilities/paymentMethods';

const CHANGES = [Events.PAYMENT_METHOD_ADDED, Events.PAYMENT_METHOD_REMOVED, Events.PAYMENT_METHOD_UPDATED];
const log = logger('usePaymentMethodCount');

async function hasApp(method: string): Promise<boolean> {
  const [app] = getPaymentAppsByCapability(method);
  return app !== undefined && checkAppInstalled(app.uriScheme, app.packageName);
}

async function count(personId: string): Promise<number> {
  const { paymentService, settingsService } = getPartyServices();
  const { config }: { readonly config?: unknown } = settingsService.getPayments();
  const configured = Object.keys(isObject(config) ? config : {});
  const [usable, cards] = await Promise.all([
    paymentService.getSupportedMethods(configured),
    paymentService.getSavedMethods(personId, 'card'),
  ]);
  const apps = await Promise.all(REGIONAL_APP_METHODS.filter((method) => usable.includes(method)).map(hasApp));
  const wallets = usable.filter((method) => method === 'applepay' || method === 'googlepay');
  return wallets.length + apps.filter(Boolean).length + cards.length;
}

/** What somebody can pay with on this phone: wallets, other companies' apps, and the cards that they keep. */
export function usePaymentMethodCount(personId: string): { readonly count: number; readonly isLoading: boolean } {
  const [found, setFound] = useState({ count: 0, isLoading: true });
  useEffect(() => {
    let isOver = false;
    const load = () => {
      setFound((known) => ({ ...known, isLoading: true }));
      return count(personId)
        .catch((cause: unknown) => {
          log.error('Failed to load count:', cause);
          return 0;
        })
        .then((next) => {
          if (!isOver) setFound({ count: next, isLoading: false });
        });
    };
    void load();
    const releases = CHANGES.map((event) => globalEventEmitter.on<string>(event, load));
    return () => {
      isOver = true;
      for (const release of releases) release();
    };
  }, [personId]);
  return found;
}
