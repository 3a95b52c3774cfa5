/** An offer or a ticket that the person gives to somebody else. */
import { useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { cleanseMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { getPartyServices } from '@/core/services';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { links } from '@/platform/links';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { findTransfer } from '@/sharing/gifts';
import { remindOfGift } from '@/sharing/invitation';

export function useRecipient(offer: Offer) {
  const { t } = useTranslation();
  const gift = findTransfer(offer) ?? offer.sharings[0];
  const { recipient } = gift ?? {};
  const mobile = recipient?.mobile || undefined;
  const displayMobile = mobile && formatMobileNumberAdvanced(mobile);
  const name = recipient?.name || displayMobile || t('sharing.fallbackRecipient');
  const givenAt = offer.when?.transferred ?? gift?.createdAt;
  return { sharingId: gift?.id, givenAt, name, imageUrl: recipient?.imageUrl ?? undefined, mobile };
}

export function useGiving(offer: Offer) {
  const { t } = useTranslation();
  const recipient = useRecipient(offer);
  const [isRecalling, setRecalling] = useState(false);
  const { id: entityId, kind } = offer;
  const entityType = kind === OfferKind.TICKET ? EntityType.TICKET : EntityType.OFFER;

  const share = (): void => {
    feel('impactLight');
    // Some uses may be with friends already.
    const isShared = offer.sharings.some(({ when }) => !when?.cancelled);
    const modalType = isShared ? 'sharingHistory' : 'share';
    globalEventEmitter.emit(Events.UI_MODAL_SHOW, { modalType, entityType, entityId }, 'offers');
  };

  const recall = async (): Promise<void> => {
    const { sharingId } = recipient;
    if (!sharingId || isRecalling || !requireNetwork()) return;
    feel('impactMedium');
    const buttons = [
      { title: t('buttons.cancel'), style: 'cancel' as const },
      { title: t('offer.transfer.recall'), style: 'destructive' as const },
    ];
    const message = t('offer.transfer.recallMessage', { name: recipient.name });
    if ((await showSystemDialog({ title: t('offer.transfer.recallTitle'), message, buttons })) !== 1) return;
    setRecalling(true);
    const isBack = await getPartyServices().sharingService.takeBack({ type: entityType, id: entityId }, sharingId);
    setRecalling(false);
    feel(isBack ? 'notificationSuccess' : 'notificationError');
    if (!isBack) await showErrorToast(t('sharing.recallFailed'));
  };

  const remind = () => remindOfGift({ type: entityType, id: entityId }, ShareMode.TRANSFER, recipient.name);

  const { mobile } = recipient;
  const call = mobile ? () => links.open(`tel:+${cleanseMobileNumber(mobile)}`).catch(() => undefined) : undefined;
  return { recipient, isRecalling, share, recall, remind, call };
}
