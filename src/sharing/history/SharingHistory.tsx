/** With whom a card is shared, and how far each of them is. */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { cleanseMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { formatDateTime } from '@/core/time/formatDateTime';
import { useCard } from '@/data/hooks/cards';
import { EntityType, type Sharing } from '@/data/records/person/sharing';
import { links } from '@/platform/links';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { Header } from '@/shared/ui/headers/Header';
import type { Asking } from '@/shared/ui/modals/askInSheet';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { remindOfGift } from '../invitation';
import { RecipientAvatar } from '../RecipientAvatar';
import { FooterButton, useFooterReserve } from '../sheet/FooterButton';
import { askToTakeBack } from '../takeBack';
import { colorOf, isOpen, statusOf } from './statuses';

const CLOSE = { name: 'close', type: 'material' } as const;

interface SharingHistoryProps extends Asking<'more'> {
  readonly cardId: string;
}

export function SharingHistory({ cardId, onAnswer, onClose, setFooter }: SharingHistoryProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const card = useCard(cardId);
  const title = t('sharing.shareMore');
  useEffect(() => {
    setFooter(<FooterButton title={title} onPress={() => onAnswer('more')} />);
  }, [setFooter, title, onAnswer]);
  return (
    <View style={{ paddingBottom: useFooterReserve() }}>
      <Header
        variant="bottomSheet"
        largeTitle
        title={t('sharing.history')}
        leftButton={null}
        rightButton={{ icon: CLOSE, onPress: onClose }}
      />
      {card?.sharings.map((sharing, place) => (
        <View key={sharing.id} style={{ paddingHorizontal: spacing.xl }}>
          {place > 0 ? <Divider /> : null}
          <Row cardId={cardId} sharing={sharing} />
        </View>
      ))}
    </View>
  );
}

function Row({ cardId, sharing }: { readonly cardId: string; readonly sharing: Sharing }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { recipient, when, createdAt, mode } = sharing;
  const { mobile, imageUrl } = recipient ?? {};
  const number = mobile ? formatMobileNumberAdvanced(mobile) : '';
  const name = recipient?.name || number || t('sharing.fallbackRecipient');
  const status = statusOf(sharing);

  const call = async () => {
    const buttons = [{ title: t('buttons.cancel'), style: 'cancel' as const }, { title: t('sharing.call') }];
    const choice = await showSystemDialog({ title: t('sharing.callPrompt', { name }), message: number, buttons });
    if (choice === 1) await links.open(`tel:+${cleanseMobileNumber(mobile)}`).catch(() => undefined);
  };
  return (
    <View style={{ paddingVertical: spacing.md, gap: spacing.md }}>
      <View style={[styles.row, { gap: spacing.md }]}>
        <RecipientAvatar {...{ name, mobile, imageUrl }} onCall={mobile ? call : undefined} />
        <View style={styles.fill}>
          <OrvikText weight="bold" numberOfLines={1}>
            {name}
          </OrvikText>
          <OrvikText size="caption1" color="tertiary">
            <OrvikText nested size="caption1" color={colorOf(status)}>
              {t(`sharing.status.${status}`)}
            </OrvikText>
            {` · ${formatDateTime(when?.accepted ?? createdAt).fromNow()}`}
          </OrvikText>
        </View>
      </View>
      {isOpen(status) ? (
        <View style={[styles.row, { gap: spacing.md }]}>
          <OrvikButton
            variant="outline"
            size="sm"
            color="secondary"
            title={t('sharing.recall')}
            onPress={() => askToTakeBack(cardId, sharing)}
            style={styles.fill}
          />
          <OrvikButton
            variant="outline"
            size="sm"
            color="secondary"
            title={t('sharing.remind')}
            onPress={() => remindOfGift({ type: EntityType.CARD, id: cardId }, mode, name)}
            style={styles.fill}
          />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' }, fill: { flex: 1 } });
