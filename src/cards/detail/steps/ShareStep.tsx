/** For a card that was bought as a gift: somebody has to get it. */
import { Image } from 'react-native';
import { confirmDeletion } from '@/cards/formScreen/questions';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Card, isBeingGiven } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { IMAGES } from '@/shared/ui/images/pictures';
import { findDecliner, useSharings } from '@/sharing/gifts';
import { StepComponent } from './StepComponent';
import { StepHeader } from './StepHeader';
import { TransferStep } from './TransferStep';

const PICTURE = { width: 42, height: 42 };

interface ShareStepProps {
  readonly card: Card;
  readonly cardMaster: CardMaster;
  readonly onShare: () => unknown;
  /** Deletes the card. */
  readonly onDismiss: () => void;
}

export function ShareStep({ card, cardMaster, onShare, onDismiss }: ShareStepProps) {
  const { t } = useTranslation();
  const askToDelete = async () => {
    if (await confirmDeletion(card, cardMaster)) onDismiss();
  };
  const decliner = findDecliner([...useSharings(card.id)]);
  if (isBeingGiven(card)) return <TransferStep card={card} />;
  return (
    <StepComponent
      header={
        <StepHeader
          picture={<Image source={IMAGES.GIFT_IMAGE} style={PICTURE} aria-hidden />}
          title={t('card.share.title')}
        />
      }
      message={decliner ? t('card.share.declined', { name: decliner }) : t('card.share.message')}
      buttons={[
        { title: t('card.shareOrKeep.sendAsGift'), onPress: onShare },
        { title: t('card.delete'), variant: 'clear', color: 'error', onPress: askToDelete },
      ]}
    />
  );
}
