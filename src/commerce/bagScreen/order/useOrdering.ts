/** Orders the bag on screen, one order at a time, and knows what has been ordered when the bag is empty then. */
import { useRef, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import type { Bag } from '../../bag';
import type { BagOnScreen, useBag } from '../data/useBag';
import { checkOut, type Origin, tellOfFailure } from './checkout';
import { useReceipt } from './useReceipt';

interface Order {
  readonly bag: Bag;
  /** When the shop got it. */
  readonly at: Date;
  /** The newest of the card before it. */
  readonly earlierReceiptId?: string;
}

export function useOrdering(origin: BagOnScreen & Origin, state: ReturnType<typeof useBag>, closeBag: () => void) {
  const { bags, cardId } = origin;
  const { bag, items, editor, refresh } = state;
  const master = useCardMaster(bag?.masterId);
  const receiptId = useReceipt(cardId);
  const [isBusy, setBusy] = useState(false);
  const [order, setOrder] = useState<Order>();
  const current = useRef<object>(null);

  const run = async () => {
    if (current.current || !bag) return;
    // From now on only this order can empty the bag, perhaps while its sheet still lies over it.
    const own: Order = { bag, at: new Date(), earlierReceiptId: receiptId };
    current.current = own;
    setOrder(own);
    setBusy(true);
    const onLeft = () => {
      // A payment may end long after the person has ordered anew.
      if (current.current !== own) return;
      current.current = null;
      setBusy(false);
    };
    const forget = () => setOrder((known) => (known === own ? undefined : known));
    const { brand, name, merchantId } = master ?? {};
    const shop = { brandName: brand?.short || brand?.long || name || '', merchantId: merchantId ?? undefined };
    const reread = async () => {
      await editor.settled();
      return state.reread();
    };
    const leave = () => {
      forget();
      onLeft();
    };
    const shown = { cardId, items, fulfillment: bag.fulfillment };
    try {
      const services = getPartyServices();
      const ordered = await checkOut({ bags, services, shop, origin, shown, reread, onLeft: leave });
      if (ordered) setOrder({ ...own, bag: ordered });
      else forget();
    } catch (cause) {
      forget();
      await tellOfFailure(cause, { bags, shown }, closeBag);
    } finally {
      onLeft();
      void refresh();
    }
  };
  const isReceiptNew = receiptId !== order?.earlierReceiptId;
  return { master, isBusy, run, order, receiptId: isReceiptNew ? receiptId : undefined };
}
