/** One offer, or a pile of like ones, as a card that can be used and turned over. */

import { memo, useCallback, useMemo, useRef, useState } from 'react';
import type { Offer } from '@/data/records/offers/offer';
import type { SlideButtonHandle } from '@/shared/ui/buttons/SlideToConfirm';
import { TurningCard, type TurningCardHandle } from '../cardBody/TurningCard';
import { useBusyReport } from '../cardBody/useBusyReport';
import { isJustUsed, useMoment } from '../hooks/useMoment';
import { offerName, termsOf } from '../offerNames';
import { SolidFace } from '../SolidFace';
import { useShop } from '../screen/useShop';
import { OfferFooter } from './OfferFooter';
import { OfferFront } from './OfferFront';
import { hasCodeForStaff, resolveRedemptionConfig } from './redemptionConfig';
import { type PendingRedemption, useRedemption } from './useRedemption';

interface OfferCardProps {
  readonly offer: Offer;
  /** "front" for a card that is only looked at: it neither turns nor shows a code. */
  readonly mode?: 'front' | 'full';
  readonly width: number;
  readonly height: number;
  readonly stackCount?: number;
  /** The card in front of the others. */
  readonly isActive?: boolean;
  readonly pending?: PendingRedemption;
  /** While a code shows, and from a use until the person has seen how it went: nothing may move. */
  readonly onBusy?: (isBusy: boolean) => void;
}

export const OfferCard = memo(function OfferCard({
  offer,
  mode = 'full',
  width,
  height,
  stackCount = 0,
  isActive = true,
  pending,
  onBusy,
}: OfferCardProps) {
  const now = useMoment(useMemo(() => [offer], [offer]));
  const isFrontOnly = mode === 'front';
  const card = useRef<TurningCardHandle>(null);
  const slide = useRef<SlideButtonHandle>(null);
  const fresh = useMemo(() => resolveRedemptionConfig(offer, now), [offer, now]);
  const use = useRedemption({ offer, config: fresh, pending, card, slide });
  // The button stays until it has said how the use went, though the offer may be used up by then.
  const isUnderWay = use.isBusy || use.result !== null;
  const [config, setConfig] = useState(fresh);
  if (!isUnderWay && config !== fresh) setConfig(fresh);
  const [isShowing, setShowing] = useState(false);
  useBusyReport(isShowing || isUnderWay, onBusy);
  const onShop = useShop(offer.cardId);
  const showAgain = useCallback(() => void card.current?.showCode().catch(() => undefined), []);
  return (
    <TurningCard
      ref={isFrontOnly ? undefined : card}
      isFrontOnly={isFrontOnly}
      offer={offer}
      title={offerName(offer)}
      terms={termsOf(offer)}
      width={width}
      height={height}
      stackCount={stackCount}
      isActive={isActive}
      onRedemptionActive={setShowing}
      renderFace={(content) => <SolidFace>{content}</SolidFace>}
      renderFront={(faceHeight, turn) => (
        <OfferFront
          offer={offer}
          config={config}
          now={now}
          width={width}
          height={faceHeight}
          stackCount={stackCount}
          onTurn={isFrontOnly ? undefined : turn}
          renderFooter={(scrollRef) => (
            <OfferFooter
              offer={offer}
              now={now}
              config={config}
              isBusy={use.isBusy}
              result={use.result}
              error={use.error}
              slideRef={slide}
              scrollRef={scrollRef}
              onSlide={use.onSlide}
              onRead={use.onRead}
              onActions={use.onActions}
              onShop={onShop}
              onShowAgain={!isFrontOnly && hasCodeForStaff(offer) && isJustUsed(offer, now) ? showAgain : undefined}
            />
          )}
        />
      )}
    />
  );
});
OfferCard.displayName = 'OfferCard';
