/** The panel for what a card asks of its holder now; nothing for a card that can simply be used. */
import { memo, type ReactNode, useEffect } from 'react';
import { getCardStepPrice } from '@/cards/purchase/cardStepPayment';
import { PaymentStep } from '@/cards/purchase/PaymentStep';
import { logger } from '@/core/log/logger';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { type Card, isCardExpired } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import { ShareOrUseStep } from './ShareOrUseStep';
import { ShareStep } from './ShareStep';
import { ApprovalStep, ExpiredStep, RegisterStep, UpdateStep } from './simpleSteps';
import { useStepActions } from './useStepActions';

const log = logger('CardStepRenderer');

interface CardStepRendererProps {
  readonly cardId: string;
  readonly step: StepType;
  /** The face that the person has chosen above. */
  readonly imageIndex?: number;
}

interface StepProps {
  readonly card: Card;
  readonly cardMaster: CardMaster;
  readonly actions: ReturnType<typeof useStepActions>;
}

function Payment({ card, cardMaster, actions: { onJoin, onPayment } }: StepProps) {
  const { totalPrice, currency } = getCardStepPrice(cardMaster);
  const isExpired = isCardExpired(card);
  const isUnclear = !isExpired && !currency;
  useEffect(() => {
    if (isUnclear) log.error(`Missing currency for payment step master=${cardMaster.id}`);
  }, [isUnclear, cardMaster.id]);
  if (isExpired && card.endTime) return <ExpiredStep expiredOn={card.endTime} onJoin={onJoin} />;
  return currency ? <PaymentStep totalPrice={totalPrice} currency={currency} onPayment={onPayment} /> : null;
}

const STEPS: Readonly<Partial<Record<StepType, (props: StepProps) => ReactNode>>> = {
  [StepType.REGISTER]: ({ card, actions }) => <RegisterStep accepted={Boolean(card.when?.accepted)} {...actions} />,
  [StepType.PAYMENT]: (props) => <Payment {...props} />,
  [StepType.SHARE]: ({ card, actions }) => <ShareStep card={card} onShare={actions.onShare} />,
  [StepType.SHAREORUSE]: ({ actions }) => <ShareOrUseStep onShare={actions.onShare} onUse={actions.onUse} />,
  [StepType.APPROVAL]: () => <ApprovalStep />,
  [StepType.UPDATE]: ({ card, cardMaster }) => (
    <UpdateStep minVersion={card.minAppVersion || cardMaster.minAppVersion || ''} />
  ),
};

export const CardStepRenderer = memo(function CardStepRenderer({ cardId, ...given }: CardStepRendererProps) {
  const card = useCard(cardId);
  const cardMaster = useCardMaster(card?.masterId);
  return card && cardMaster && <Step {...given} card={card} cardMaster={cardMaster} />;
});
CardStepRenderer.displayName = 'CardStepRenderer';

function Step({
  card,
  cardMaster,
  step,
  imageIndex,
}: Omit<StepProps, 'actions'> & Omit<CardStepRendererProps, 'cardId'>) {
  const actions = useStepActions(card, cardMaster, imageIndex);
  const offerPicture = card.welcomeOffer?.images?.[0]?.url;
  useEffect(() => {
    // The form that follows shows it at once.
    if (offerPicture) preloadImages([{ source: { uri: offerPicture }, cacheProfile: 'immutable', priority: 'high' }]);
  }, [offerPicture]);
  return STEPS[step]?.({ card, cardMaster, actions });
}
