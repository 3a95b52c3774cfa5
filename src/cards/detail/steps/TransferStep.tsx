/** Where a gift is on its way: to whom, and whether it was accepted. Until then it can be taken back. */
import { StyleSheet, View } from 'react-native';
import { getBrandName, getMasterName } from '@/cards/cardNames';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { formatDateTime } from '@/core/time/formatDateTime';
import { type Card, CardState } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { findTransfer, remindOfGift, useContactPhoto } from '@/sharing/gifts';
import { StepComponent } from './StepComponent';
import { StepHeader } from './StepHeader';

interface TransferStepProps {
  readonly card: Card;
  readonly cardMaster: CardMaster;
}

export function TransferStep({ card, cardMaster }: TransferStepProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const transfer = findTransfer(card);
  const { imageUrl, mobile } = transfer?.recipient ?? {};
  const name = transfer?.recipient?.name ?? '';
  const photo = useContactPhoto(imageUrl ? undefined : mobile);
  const accepted = transfer?.when?.accepted;
  const isAccepted = card.state === CardState.TRANSFERRED;

  const recall = async () => {
    const buttons = [{ title: t('buttons.cancel'), style: 'cancel' as const }, { title: t('buttons.confirm') }];
    const message = t('sharing.recallCardMessage', { name });
    if ((await showSystemDialog({ title: t('sharing.recallTitle'), message, buttons })) !== 1 || !transfer) return;
    const { success } = await getPartyServices()
      .cardSharing.cancelSharing(transfer.id)
      .catch(() => ({ success: false }));
    if (!success) await showSystemDialog({ title: t('sharing.recallFailed') });
  };
  const remind = () => remindOfGift(name, cardNameOf(card, cardMaster), cardMaster.id);

  const status = isAccepted
    ? t('transfer.transferredAt', { date: accepted ? formatDateTime(accepted).fromNow() : '' })
    : t('sharing.waitingForAcceptance');
  const avatar = <Avatar size="md" shape="circle" source={imageUrl ?? photo} text={name} />;
  return (
    <StepComponent header={<StepHeader picture={avatar} status={status} title={name} />}>
      {transfer && !isAccepted && (
        <View style={[styles.row, { gap: spacing.md }]}>
          <OrvikButton variant="blur" title={t('sharing.recall')} style={styles.half} onPress={recall} />
          <OrvikButton title={t('sharing.remind')} style={styles.half} onPress={remind} />
        </View>
      )}
    </StepComponent>
  );
}

function cardNameOf(card: Card, master: CardMaster): string {
  return (isCustomCard(master.id) ? card.displayName : getMasterName(master)) || getBrandName(master);
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, half: { flex: 1 } });
