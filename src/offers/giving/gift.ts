/** An offer or a ticket that the person gives to somebody else. */

import { useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { getPartyServices } from '@/core/services';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { findTransfer, useSharings } from '@/sharing/gifts';
import { remindOfGift } from '@/sharing/invitation';
import type { ShareAnswer } from '@/sharing/showShare';

const EMITTER = 'offers';
const IDLE = { loading: false, error: null };

export function useRecipient(offer: Offer) {
  const { t } = useTranslation();
  const isGiven = offer.state === OfferState.TRANSFERRING || offer.state === OfferState.TRANSFERRED;
  const sharings = useSharings(isGiven ? offer.id : undefined);
  const gift = findTransfer([...sharings]) ?? sharings[0];
  const { recipient } = gift ?? {};
  const mobile = recipient?.mobile || undefined;
  const displayMobile = mobile && formatMobileNumberAdvanced(mobile);
  const name = recipient?.name || displayMobile || t('sharing.fallbackRecipient');
  const takenAt = offer.state === OfferState.TRANSFERRED ? gift?.when?.accepted : null;
  const givenAt = takenAt ?? offer.when?.transferred ?? gift?.createdAt;
  return { sharingId: gift?.id, givenAt, name, imageUrl: recipient?.imageUrl ?? undefined, mobile };
}

/** Opens the share sheet. Whoever closes it without sending has not shared either. */
export function useOfferShare() {
  const { t } = useTranslation();
  const [{ loading, error }, setState] = useState<{ loading: boolean; error: string | null }>(IDLE);
  const shareOffer = (entityId: string, entityType: EntityType = EntityType.OFFER) =>
    new Promise<boolean>((resolve) => {
      setState({ loading: true, error: null });
      const onResult = ({ dismissed, data }: ShareAnswer): void => {
        const isShared = !dismissed && data?.success === true;
        setState({ loading: false, error: isShared ? null : t('offer.error.shareFailed') });
        resolve(isShared);
      };
      globalEventEmitter.emit(Events.UI_MODAL_SHOW, { modalType: 'share', entityType, entityId, onResult }, EMITTER);
    });
  return { shareOffer, loading, error };
}

export function useGiving(offer: Offer) {
  const { t } = useTranslation();
  const recipient = useRecipient(offer);
  const { shareOffer } = useOfferShare();
  const [isRecalling, setRecalling] = useState(false);
  const { id: entityId, kind } = offer;
  const entityType = kind === OfferKind.TICKET ? EntityType.TICKET : EntityType.OFFER;

  const share = async (): Promise<void> => {
    feel('impactLight');
    // Some uses may be with friends already.
    if (await getPartyServices().sharingService.isShared(entityId)) {
      globalEventEmitter.emit(Events.UI_MODAL_SHOW, { modalType: 'sharingHistory', entityType, entityId }, EMITTER);
      return;
    }
    const { cardId } = offer;
    if (!(await shareOffer(entityId, entityType)) || !cardId) return;
    // Its place has been taken by the next one like it, as if nothing had been given.
    if (kind === OfferKind.TICKET) {
      globalEventEmitter.emit(Events.TICKET_NAVIGATE, { cardId, ticketId: entityId }, EMITTER);
    } else globalEventEmitter.emit(Events.OFFER_NAVIGATE, { cardId, offerId: entityId }, EMITTER);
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
    const { sharingService } = getPartyServices();
    const { success: isBack } = await sharingService.cancelSharing(sharingId);
    if (sharingService.isOver) return;
    setRecalling(false);
    feel(isBack ? 'notificationSuccess' : 'notificationError');
    if (!isBack) await showErrorToast(t('sharing.recallFailed'));
  };

  const remind = () => remindOfGift({ type: entityType, id: entityId }, ShareMode.TRANSFER, recipient.mobile);

  const { mobile } = recipient;
  const call = mobile
    ? () => links.open(addressOf(`tel:${formatMobileNumber(mobile)}`)).catch(() => undefined)
    : undefined;
  return { recipient, isRecalling, share, recall, remind, call };
}
