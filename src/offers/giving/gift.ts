/** An offer or a ticket that the person gives to somebody else. */
import { useState } from 'react';
import { toAppError } from '@/core/errors/appError';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { cleanseMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { getPartyServices } from '@/core/services';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { EntityType } from '@/data/records/person/sharing';
import { links } from '@/platform/links';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { findTransfer, remindOfGift } from '@/sharing/gifts';

const log = logger('offers.giving');

type Feeling = 'impactLight' | 'impactMedium' | 'notificationSuccess' | 'notificationError';
const feel = (type: Feeling): void => emitSystemEvent(Events.UI_HAPTIC_FEEDBACK, { type });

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

export function useGiving(offer: Offer, name: string) {
  const { t } = useTranslation();
  const recipient = useRecipient(offer);
  const [isRecalling, setRecalling] = useState(false);
  const { id: entityId, cardId, kind } = offer;

  const share = (): void => {
    feel('impactLight');
    const entityType = kind === OfferKind.TICKET ? EntityType.TICKET : EntityType.OFFER;
    const onResult = ({ dismissed, data }: { dismissed: boolean; data?: { error?: string } }) => {
      if (dismissed || !data?.error) return;
      log.warn('Sharing failed', { entityId, error: data.error });
      void showErrorToast(t('offer.error.shareFailed'));
    };
    globalEventEmitter.emit(Events.UI_MODAL_SHOW, { modalType: 'share', entityType, entityId, onResult }, 'offers');
  };

  const recall = async (): Promise<void> => {
    const { sharingId } = recipient;
    if (!sharingId || isRecalling) return;
    feel('impactMedium');
    const buttons = [
      { title: t('buttons.cancel'), style: 'cancel' as const },
      { title: t('offer.transfer.recall'), style: 'destructive' as const },
    ];
    const message = t('offer.transfer.recallMessage', { name: recipient.name });
    if ((await showSystemDialog({ title: t('offer.transfer.recallTitle'), message, buttons })) !== 1) return;
    setRecalling(true);
    const { success } = await getPartyServices()
      .cardSharing.cancelSharing(sharingId)
      .catch((cause: unknown) => {
        log.warn('Recall failed', { entityId }, toAppError(cause));
        return { success: false };
      });
    setRecalling(false);
    feel(success ? 'notificationSuccess' : 'notificationError');
    if (!success) await showErrorToast(t('offer.transfer.recallFailed'));
  };

  const remind = async (): Promise<void> => {
    const card = cardId ? await getPartyServices().cardRepository.findById(cardId) : null;
    await remindOfGift(recipient.name, name, card?.masterId ?? offer.masterId);
  };

  const { mobile } = recipient;
  const call = mobile ? () => links.open(`tel:+${cleanseMobileNumber(mobile)}`).catch(() => undefined) : undefined;
  return { recipient, isRecalling, share, recall, remind, call };
}
