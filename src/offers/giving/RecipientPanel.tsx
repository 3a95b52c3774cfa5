/** Who is to have the offer or the ticket, and how far that is. */
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import type { Offer } from '@/data/records/offers/offer';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { RecipientAvatar } from '@/sharing/RecipientAvatar';
import { useGiving } from './gift';

interface RecipientPanelProps {
  readonly offer: Offer;
  /** On paper of a brand's colour. */
  readonly ink?: string;
}

export function RecipientPanel({ offer, ink }: RecipientPanelProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { recipient, isRecalling, recall, remind, call } = useGiving(offer);
  const isUnderWay = offer.state === OfferState.TRANSFERRING;
  const transferred = recipient.givenAt;
  return (
    <View style={{ gap: spacing.md }}>
      <View style={[styles.row, { gap: spacing.md }]}>
        <RecipientAvatar {...recipient} onCall={call} />
        <View style={styles.words}>
          <OrvikText size="caption1" color={ink ?? 'secondary'} numberOfLines={2}>
            {isUnderWay
              ? transferred && !formatDateTime(transferred).isSame(Date.now(), 'day')
                ? t('offer.info.waitingForAcceptanceSince', { date: formatDateTime(transferred).format('lyx') })
                : t('offer.info.waitingForAcceptance')
              : t('transfer.transferredAt', { date: transferred ? happened(transferred).fromNow() : '' })}
          </OrvikText>
          <OrvikText size="body2" weight="bold" color={ink} numberOfLines={1}>
            {recipient.name}
          </OrvikText>
        </View>
      </View>
      {isUnderWay && recipient.sharingId ? (
        <View style={[styles.row, { gap: spacing.md }]}>
          <OrvikButton
            variant="outline"
            size="sm"
            color={ink ?? 'secondary'}
            title={t('offer.transfer.recall')}
            accessibilityLabel={listTexts(t('offer.transfer.recall'), recipient.name)}
            loading={isRecalling ? {} : null}
            onPress={recall}
            style={styles.half}
          />
          <OrvikButton
            size="sm"
            color={ink}
            title={t('sharing.remind')}
            accessibilityLabel={listTexts(t('sharing.remind'), recipient.name)}
            onPress={remind}
            style={styles.half}
          />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
  half: { flex: 1 },
});
