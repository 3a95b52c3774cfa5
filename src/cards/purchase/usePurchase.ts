import { useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { type Purchase, type PurchaseEnd, welcomeBoughtCards } from './boughtCards';
import { explainSaleFailure } from './refusals';
import { type Sale, sell } from './sell';

/**
 * Buys cards for a screen, one purchase at a time.
 */
export function usePurchase() {
  const navigation = useNavigation();
  const isBusy = useRef(false);
  const [isPaying, setPaying] = useState(false);
  const [failure, setFailure] = useState<string>();

  const buy = useCallback(
    async (prepare: () => Promise<Sale>, purchase: Purchase, onBought?: () => void): Promise<void> => {
      if (isBusy.current) return;
      isBusy.current = true;
      setPaying(true);
      setFailure(undefined);
      const finish = (end: PurchaseEnd) => {
        onBought?.();
        // The person may have left the screen during a payment at the bank.
        if (end === 'missing' && navigation.isFocused() && navigation.canGoBack()) navigation.goBack();
      };
      try {
        await sell(await prepare(), (result) => finish(welcomeBoughtCards(result, purchase)));
      } catch (cause) {
        setFailure(explainSaleFailure(cause, purchase.registration.masterId));
      } finally {
        isBusy.current = false;
        setPaying(false);
      }
    },
    [navigation],
  );
  return { buy, isPaying, failure };
}
