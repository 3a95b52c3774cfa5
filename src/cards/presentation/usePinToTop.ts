import { useCallback, useEffect, useRef } from 'react';
import { getBrandName, getCardDisplayName, getSpokenNames } from '@/cards/cardNames';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { useRealm } from '@/data/hooks/live';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { buildUpdatedTags, getPinTimestamp } from './pins';

/** Told once the change is stored. */
type PinChanged = (cardId: string, isPinned: boolean) => void;

/** The menu of a card in the wallet, by a long press: it offers to pin the card to the top, or to let it go. */
export function usePinToTop(onPinChanged?: PinChanged): (cardId: string) => Promise<void> {
  const database = useRealm();
  const tell = useRef(onPinChanged);
  useEffect(() => {
    tell.current = onPinChanged;
  });

  return useCallback(
    async (cardId) => {
      feel('impactHeavy');
      const find = () => database.objects<Card>('Card').filtered(CardQuery.effective).filtered('id == $0', cardId)[0];
      const card = find();
      if (!card) return;

      const write = async (pinnedAt?: number) => {
        const current = find();
        if (!current) return;
        await getPartyServices().cardRepository.update(cardId, { tags: buildUpdatedTags(current.tags, pinnedAt) });
        tell.current?.(cardId, pinnedAt !== undefined);
      };
      const pin = () => void write(Date.now());
      const options = getPinTimestamp(card.tags)
        ? [
            { label: translate('card.actions.repinToTop'), onPress: pin },
            { label: translate('card.actions.unpinFromTop'), onPress: () => void write() },
          ]
        : [{ label: translate('card.actions.pinToTop'), onPress: pin }];
      const master = database.objectForPrimaryKey<CardMaster>('CardMaster', card.masterId) ?? { id: card.masterId };
      const [brandName, cardName] = [getBrandName(master), getCardDisplayName(card, master)];
      await showActionSheet({ title: getSpokenNames({ brandName, cardName, userDisplayName: '' }), options });
    },
    [database],
  );
}
