/** Sells gift cards of one program, several and of several amounts at once. */
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { extractBalanceStyle } from '@/cards/face/balance';
import { ProgramOffer } from '@/cards/join/ProgramOffer';
import { usePresentment } from '@/cards/join/presentment/usePresentment';
import type { LibraryRoutes } from '@/cards/library/routes';
import { HighlightsList } from '@/cards/purchase/program/HighlightsList';
import { usePurchase } from '@/cards/purchase/usePurchase';
import { buildCardRegistrationRequest } from '@/cards/registrationRequest';
import { DenominationCarousel } from './DenominationCarousel';
import type { GiftCardDenomination } from './denominations';
import { prepareGiftCardOrder } from './giftCardSale';
import { priceOf, useGiftCardDenominations } from './useGiftCardDenominations';

type Props = Pick<NativeStackScreenProps<LibraryRoutes, 'GiftCardScreen'>, 'route'>;

const NOTHING: readonly GiftCardDenomination[] = [];

export function GiftCardScreen({ route }: Props) {
  const offer = usePresentment(route.params.masterId);
  const { master, personId, presentment, qualification } = offer;
  const { denominations = NOTHING } = presentment ?? {};
  // Counts the cards that the person holds already, too.
  const limit = qualification?.join?.quantity ?? Number.POSITIVE_INFINITY;
  const choice = useGiftCardDenominations(denominations, limit);
  const { buy, isPaying, failure } = usePurchase();

  const buyChosen = () => {
    if (!master || !personId || choice.totalItems === 0) return undefined;
    const registration = buildCardRegistrationRequest({
      cardId: master.id,
      masterId: master.id,
      personId,
      cardMaster: master,
      mode: 'issued',
      trigger: 'card_library_gift_card',
    });
    const purchase = { registration, balanceStyle: extractBalanceStyle(master.storedValue?.style) };
    return buy(async () => prepareGiftCardOrder(master, personId, choice.activeSelections), purchase, choice.clear);
  };

  return (
    <ProgramOffer
      {...{ offer, isPaying, failure }}
      onAccept={buyChosen}
      isChosen={choice.totalItems > 0}
      price={priceOf(choice.activeSelections)}
    >
      {presentment?.highlights.length ? <HighlightsList highlights={presentment.highlights} /> : null}
      {master && denominations.length > 0 ? (
        <DenominationCarousel
          {...{ master, denominations }}
          quantities={choice.quantities}
          isFull={choice.totalItems >= limit}
          onIncrement={choice.increment}
          onDecrement={choice.decrement}
        />
      ) : null}
    </ProgramOffer>
  );
}
