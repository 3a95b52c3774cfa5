/** With whom a card, an offer or a ticket is shared, and how far each of them is. */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { happened } from '@/core/time/happened';
import type { Sharing } from '@/data/records/person/sharing';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { Header } from '@/shared/ui/headers/Header';
import type { Asking } from '@/shared/ui/modals/askInSheet';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useReceiver, useSharings } from '../gifts';
import { remindOfGift } from '../invitation';
import { RecipientAvatar } from '../RecipientAvatar';
import type { GivenThing } from '../sharingService';
import { FooterButton, useFooterReserve } from '../sheet/FooterButton';
import { TakeBackButton } from '../TakeBackButton';
import { colorOf, isOpen, statusOf } from './statuses';

interface SharingHistoryProps extends Asking<'more'> {
  readonly thing: GivenThing;
}

export function SharingHistory({ thing, onAnswer, onClose, setFooter }: SharingHistoryProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const sharings = useSharings(thing.id);
  // What is taken back from here stays to be seen; whoever had to give it back before has nothing any more.
  const [gone] = useState(() => new Set(sharings.filter(({ when }) => when?.cancelled).map(({ id }) => id)));
  const shown = sharings.filter(({ id }) => !gone.has(id));
  const title = t('sharing.shareMore');
  useEffect(() => {
    setFooter(<FooterButton title={title} onPress={() => onAnswer('more')} />);
  }, [setFooter, title, onAnswer]);
  return (
    <View style={{ paddingBottom: useFooterReserve() }}>
      <Header kind="sheet" title={t('sharing.history')} onLeave={onClose} />
      {shown.map((sharing, place) => (
        <View key={sharing.id} style={{ paddingHorizontal: spacing.xl }}>
          {place > 0 ? <Divider /> : null}
          <Row thing={thing} sharing={sharing} />
        </View>
      ))}
    </View>
  );
}

function Row({ thing, sharing }: { readonly thing: GivenThing; readonly sharing: Sharing }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { recipient, when, createdAt, mode } = sharing;
  const { mobile, imageUrl } = recipient ?? {};
  const number = mobile ? formatMobileNumberAdvanced(mobile) : '';
  const receiver = useReceiver(recipient?.name ? undefined : mobile);
  const name = recipient?.name || receiver.name || number || t('sharing.fallbackRecipient');
  const status = statusOf(sharing);

  const call = async () => {
    const line = addressOf(`tel:${formatMobileNumber(mobile)}`);
    // Tablets have none.
    if (!(await links.canOpen(line).catch(() => false))) return;
    const buttons = [{ title: t('buttons.cancel'), style: 'cancel' as const }, { title: t('sharing.call') }];
    const choice = await showSystemDialog({ title: t('sharing.callPrompt', { name }), message: number, buttons });
    if (choice === 1) await links.open(line).catch(() => undefined);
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
            {` · ${happened((status !== 'sent' && when?.[status]) || createdAt).fromNow()}`}
          </OrvikText>
        </View>
      </View>
      {isOpen(status) ? (
        <View style={[styles.row, { gap: spacing.md }]}>
          <TakeBackButton sharing={sharing} name={name} size="sm" style={styles.fill} />
          <OrvikButton
            variant="outline"
            size="sm"
            color="secondary"
            title={t('sharing.remind')}
            accessibilityLabel={listTexts(t('sharing.remind'), name)}
            onPress={() => remindOfGift(thing, mode, mobile)}
            style={styles.fill}
          />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' }, fill: { flex: 1 } });
