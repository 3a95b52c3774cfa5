/** The panel for what a card asks of its holder now; nothing for a card that can simply be used. */
import { memo, type ReactNode, useEffect } from 'react';
import { getBrandName } from '@/cards/cardNames';
import { getCardStepPrice } from '@/cards/purchase/cardStepPayment';
import { PaymentStep } from '@/cards/purchase/PaymentStep';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useIsPermissionGranted } from '@/data/hooks/persons';
import { type Card, isCardExpired, isCardTaken } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';
import { ShareOrUseStep } from './ShareOrUseStep';
import { ShareStep } from './ShareStep';
import { ApprovalStep, type CardSender, ExpiredStep, RegisterStep, UpdateStep } from './simpleSteps';
import { useStepActions } from './useStepActions';

const log = logger('CardStepRenderer');

interface CardStepRendererProps {
  readonly cardId: string;
  readonly step: StepType;
  /** The face that the person has chosen above. */
  readonly imageIndex?: number;
  /** After a payment, and after a card was kept for oneself. */
  readonly onStepComplete?: () => void;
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

function senderOf({ sharer }: Card, master: CardMaster): CardSender {
  if (sharer?.name) return { name: sharer.name, imageUrl: sharer.imageUrl };
  return { name: getBrandName(master), imageUrl: master.brand?.logos?.[0]?.standard };
}

function Approval({ actions }: StepProps) {
  const isTold = useIsPermissionGranted(PermissionFeature.NOTIFICATIONS);
  return <ApprovalStep onEnableNotifications={isTold ? undefined : actions.onEnableNotifications} />;
}

const STEPS: Readonly<Partial<Record<StepType, (props: StepProps) => ReactNode>>> = {
  [StepType.REGISTER]: ({ card, cardMaster, actions }) => (
    <RegisterStep sender={senderOf(card, cardMaster)} accepted={isCardTaken(card)} {...actions} />
  ),
  [StepType.PAYMENT]: (props) => <Payment {...props} />,
  [StepType.SHARE]: ({ card, cardMaster, actions }) => <ShareStep card={card} cardMaster={cardMaster} {...actions} />,
  [StepType.SHAREORUSE]: ({ actions }) => <ShareOrUseStep onShare={actions.onShare} onUse={actions.onUse} />,
  [StepType.APPROVAL]: Approval,
  [StepType.UPDATE]: ({ card, cardMaster }) => (
    <UpdateStep minVersion={card.minAppVersion || cardMaster.minAppVersion || ''} />
  ),
};

export const CardStepRenderer = memo(function CardStepRenderer({ cardId, ...given }: CardStepRendererProps) {
  const card = useCard(cardId);
  const cardMaster = useCardMaster(card?.masterId);
  return (
    card &&
    cardMaster && (
      <BrandTheme masterId={cardMaster.id} themeMode="dark">
        <Step {...given} card={card} cardMaster={cardMaster} />
      </BrandTheme>
    )
  );
});
CardStepRenderer.displayName = 'CardStepRenderer';

function Step({
  card,
  cardMaster,
  step,
  imageIndex,
  onStepComplete,
}: Omit<StepProps, 'actions'> & Omit<CardStepRendererProps, 'cardId'>) {
  const actions = useStepActions(card, cardMaster, { imageIndex, onStepComplete });
  const offerPicture = card.welcomeOffer?.images?.[0]?.url;
  useEffect(() => {
    // The form that follows shows it at once.
    if (offerPicture) preloadImages([{ source: { uri: offerPicture }, cacheProfile: 'immutable', priority: 'high' }]);
  }, [offerPicture]);
  const Panel = STEPS[step];
  return Panel && <Panel card={card} cardMaster={cardMaster} actions={actions} />;
}
