/** Where a gift is on its way: to whom, and whether it was accepted. Until then it can be taken back. */
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { happened } from '@/core/time/happened';
import { type Card, CardState } from '@/data/records/cards/card';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useReceiver, useTransfer } from '@/sharing/gifts';
import { remindOfGift } from '@/sharing/invitation';
import { TakeBackButton } from '@/sharing/TakeBackButton';
import { StepComponent } from './StepComponent';
import { StepHeader } from './StepHeader';

interface TransferStepProps {
  readonly card: Card;
}

export function TransferStep({ card }: TransferStepProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const half = [styles.half, { paddingHorizontal: spacing.sm }];
  const transfer = useTransfer(card.id);
  const { imageUrl, mobile } = transfer?.recipient ?? {};
  const receiver = useReceiver(imageUrl ? undefined : mobile);
  const name = transfer?.recipient?.name || receiver.name || '';
  const accepted = transfer?.when?.accepted;
  const isAccepted = card.state === CardState.TRANSFERRED;

  const gift = { type: EntityType.CARD, id: card.id };
  const remind = () => remindOfGift(gift, ShareMode.TRANSFER, mobile);

  const status = isAccepted
    ? t('transfer.transferredAt', { date: accepted ? happened(accepted).fromNow() : '' })
    : t('sharing.waitingForAcceptance');
  const avatar = <Avatar size="md" shape="circle" source={imageUrl ?? receiver.imageUrl} text={name} />;
  return (
    <StepComponent header={<StepHeader picture={avatar} status={status} title={name} />}>
      {transfer && !isAccepted && (
        <View style={[styles.row, { gap: spacing.md }]}>
          <TakeBackButton sharing={transfer} name={name} style={half} />
          <OrvikButton
            title={t('sharing.remind')}
            accessibilityLabel={listTexts(t('sharing.remind'), name)}
            style={half}
            onPress={remind}
          />
        </View>
      )}
    </StepComponent>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, half: { flex: 1 } });
