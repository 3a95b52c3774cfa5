import type { NavigationProp } from '@react-navigation/native';
import { useMemo } from 'react';
import { createCardEditStrategy } from '@/cards/editScreen/createCardEditStrategy';
import { hasCardEditForm } from '@/cards/forms/formTemplates';
import type { WalletRoutes } from '@/cards/list/routes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Card, CardState, isCardTaken } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { hasBack } from '../machine/state';

/** Beside a card that was accepted and not registered yet: an invitation is declined, and a gift is taken back first. */
const DISPOSABLE: ReadonlySet<StepType> = new Set([
  StepType.DONE,
  StepType.EXPENDED,
  StepType.PAYMENT,
  StepType.UPDATE,
]);

interface Changes {
  readonly onEditPress?: () => void;
  readonly onDeletePress?: () => void;
}

/** How a card's holder may change it; what the brand does not allow is absent. */
export function useCardChanges(
  card: Card | null,
  master: CardMaster | null,
  step: StepType,
  navigation: Pick<NavigationProp<WalletRoutes, 'CardDetail'>, 'navigate'> & { readonly popToTop: () => void },
): Changes {
  const { currentLanguage: language } = useTranslation();
  return useMemo(() => {
    if (!card || !master) return {};
    const { id: cardId } = card;
    const strategy = createCardEditStrategy({ card, master, person: null, language });
    const remove = async () => {
      if (await strategy.onDelete()) navigation.popToTop();
    };
    const isEditable = hasBack(step) && hasCardEditForm(master);
    // Once a friend has it, nothing but its picture is left here.
    const isDone = DISPOSABLE.has(step) || card.state === CardState.TRANSFERRED;
    const isToRegister = step === StepType.REGISTER && isCardTaken(card);
    const isDeletable = (isDone || isToRegister) && master.options?.noDelete !== true;
    return {
      ...(isEditable && { onEditPress: () => navigation.navigate('CardEdit', { cardId, animation: 'fade' }) }),
      ...(isDeletable && { onDeletePress: () => void remove() }),
    };
  }, [card, master, step, navigation, language]);
}
