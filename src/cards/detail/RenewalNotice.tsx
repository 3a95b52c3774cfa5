/** A membership that ends soon is renewed where people look at it. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { formatDateTime } from '@/core/time/formatDateTime';
import { useCard } from '@/data/hooks/cards';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { showProgram } from './showProgram';

const log = logger('RenewalNotice');

interface RenewalNoticeProps {
  readonly cardId: string;
  readonly cardMaster: CardMaster;
}

/** As the program's own page decides it. */
function useIsRenewable({ cardId, cardMaster }: RenewalNoticeProps, endsAt: number | undefined): boolean {
  const [isRenewable, setRenewable] = useState(false);
  const personId = useCard(cardId)?.personId;
  const isSold = cardMaster.features?.pay2Join === true && Boolean(cardMaster.policies?.qualifiers?.renew);
  const { id: masterId } = cardMaster;
  useEffect(() => {
    setRenewable(false);
    if (!isSold || !endsAt || !personId) return undefined;
    let isShown = true;
    getPartyServices()
      .cardMasterService.getQualified(masterId, personId)
      .then(
        ({ renew }) => isShown && setRenewable(renew?.cardIds.includes(cardId) === true),
        (cause: unknown) => log.warn('Nobody knows whether a card can be renewed', { cardId }, cause),
      );
    return () => {
      isShown = false;
    };
  }, [cardId, masterId, personId, endsAt, isSold]);
  return isRenewable;
}

export function RenewalNotice(props: RenewalNoticeProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const endTime = useCard(props.cardId)?.endTime;
  const isRenewable = useIsRenewable(props, endTime?.getTime());
  if (!isRenewable || !endTime) return null;
  return (
    <View style={[styles.row, { gap: spacing.md, marginBottom: spacing.md, paddingHorizontal: spacing.xl }]}>
      <OrvikText color="secondary">{t('card.endsOn', { date: formatDateTime(endTime).format('ll') })}</OrvikText>
      <OrvikButton size="sm" title={t('cardLibrary.cta.renewNow')} onPress={() => showProgram(props.cardMaster.id)} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
});
