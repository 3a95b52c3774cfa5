/** Offers a membership: free ones are registered, paid ones are bought, renewed or upgraded first. */
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { getCardMasterPreviewData } from '@/cards/face/renderData';
import type { LibraryRoutes } from '@/cards/library/routes';
import { chargeFor } from '@/cards/pricings';
import { requireUnpaid } from '@/cards/purchase/paidElsewhere';
import { HighlightsList } from '@/cards/purchase/program/HighlightsList';
import { usePurchase } from '@/cards/purchase/usePurchase';
import { GiftBlock } from '@/cards/registration/form/GiftBlock';
import { buildCardRegistrationRequest, buildWelcomeOfferPayload } from '@/cards/registrationRequest';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isOver } from '@/core/time/period';
import { useCard } from '@/data/hooks/cards';
import { isManagedCard } from '@/data/records/cards/cardMaster';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { PlanCards } from './PlanCards';
import { PricingBox } from './PricingBox';
import { ProgramOffer } from './ProgramOffer';
import { preparePayToJoinOrder } from './payToJoinSale';
import { usePresentment } from './presentment/usePresentment';
import { usePaywallPlanSelection } from './usePaywallPlanSelection';

type Props = Pick<NativeStackScreenProps<LibraryRoutes, 'CardJoinScreen'>, 'route'>;

export function CardJoinScreen({ route }: Props) {
  const { masterId, source = 'featured' } = route.params;
  const { t } = useTranslation();
  const offer = usePresentment(masterId);
  const { master, personId, presentment } = offer;
  const { selectedIndex, selectedPlan, selectPlan } = usePaywallPlanSelection(presentment?.plans);
  const { buy, isPaying, failure } = usePurchase();
  const welcomeOffer = buildWelcomeOfferPayload(master);
  const pricing = selectedPlan?.pricing ?? presentment?.pricing;

  const join = () => {
    if (!master || !personId || !presentment) return undefined;
    const { status, targetCardId, isPaid, pricingName } = presentment;
    const request = { cardId: master.id, masterId: master.id, personId, cardMaster: master };
    if (!isPaid || !pricing) {
      const cardData = getCardMasterPreviewData(master);
      const trigger = `card_library_${source}`;
      const registration = buildCardRegistrationRequest({ ...request, mode: 'add', trigger, cardData, welcomeOffer });
      return emitSystemEvent(Events.CARD_REGISTRATION_REQUESTED, registration);
    }
    const trigger = 'card_library_pay_to_join';
    const registration = buildCardRegistrationRequest({ ...request, mode: 'issued', trigger });
    const needsRegistration = status === 'join' && isManagedCard(master);
    const order = { master, personId, membershipStatus: status, pricingName, pricing, targetCardId };
    const prepare = async () => {
      await requireUnpaid({ masterId: master.id, cardId: targetCardId });
      return preparePayToJoinOrder(order);
    };
    return buy(prepare, { registration, targetCardId, needsRegistration });
  };

  const upgraded = presentment?.relatedCards?.find(({ id }) => id === presentment.targetCardId);
  const paidUntil = useCard(upgraded?.id)?.endTime;
  const isForSale = pricing && presentment?.status !== 'active';
  return (
    <ProgramOffer
      {...{ offer, isPaying, failure }}
      onAccept={join}
      price={isForSale && master ? chargeFor(pricing, master) : undefined}
    >
      {presentment?.highlights.length ? <HighlightsList highlights={presentment.highlights} /> : null}
      {welcomeOffer && presentment?.status === 'join' ? <GiftBlock offer={welcomeOffer} /> : null}
      {upgraded ? (
        <OrvikText color="secondary">
          {t('cardLibrary.membership.upgrades', { card: upgraded.displayName })}
          {paidUntil && !isOver(paidUntil)
            ? ` ${t('cardLibrary.membership.upgradeEnds', { date: formatDateTime(paidUntil).format('ll') })}`
            : null}
        </OrvikText>
      ) : null}
      {presentment?.plans ? (
        <PlanCards plans={presentment.plans} selectedIndex={selectedIndex} onSelect={selectPlan} />
      ) : null}
      {isForSale && master && !presentment?.plans ? <PricingBox master={master} pricing={pricing} /> : null}
    </ProgramOffer>
  );
}
