/** The sheet before a machine: whose it is, which one and where, what is held, and what becomes of its door. */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRecord } from '@/data/hooks/recordHooks';
import type { Place } from '@/data/records/places/place';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { SheetHeader } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getBottomSheetFooterStyles } from '@/shared/ui/theme/layout';
import { useBrandMeta, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FOOTER_SIZE } from '../sheet/PinnedFooter';
import { useShownState } from '../sheet/shownState';
import { AuthorizationCard } from './AuthorizationCard';
import type { MachineHold } from './hold';
import { MachineFooter } from './MachineFooter';
import { MachineOutcome } from './MachineOutcome';
import { isBalanceTooSmall } from './presentMachineError';

interface MachineContentProps extends Omit<GivenToContent, 'visible'> {
  readonly hold: MachineHold;
  readonly onTopUp?: () => void;
}

function Ring({ masterId }: { readonly masterId: string }) {
  const { t } = useTranslation();
  const { size, spacing } = useTheme();
  const logo = useBrandMeta(masterId)?.logo;
  const side = { width: size.m100, height: size.m100 };
  return (
    <View style={[styles.centred, { gap: spacing.xl, paddingVertical: spacing.xl }]}>
      <View style={styles.ring}>
        <OrvikLoading size={size.m160} />
        {logo ? <CachedImage source={{ uri: logo }} resizeMode="contain" style={[styles.logo, side]} /> : null}
      </View>
      <View style={{ gap: spacing.xs }}>
        <OrvikText size="display1" weight="bold" color="brand" style={styles.text}>
          {t('machine.auth.grabAndGo')}
        </OrvikText>
        <AnnouncedText color="secondary" style={styles.text}>
          {t('machine.auth.opening')}
        </AnnouncedText>
      </View>
    </View>
  );
}

export function MachineContent({ hold, onTopUp, onClose, setFooter, safeAreaBottomInset }: MachineContentProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const view = useShownState(hold);
  const { phase, error, isSlow } = view;
  const { isFast, masterId, payee, machine, placeId } = hold.request;
  const place = useRecord<Place>('Place', placeId);
  /** The outcome takes as much room as the choice, so that the sheet doesn't jump. */
  const [height, setHeight] = useState(0);

  useTargetReady(isFast ? 'fast-track-auth' : 'machine-auth', 'overlay');
  useEffect(() => hold.begin(), [hold]);
  useEffect(() => {
    const topUp = () => {
      onClose();
      onTopUp?.();
    };
    setFooter(<MachineFooter hold={hold} onClose={onClose} onTopUp={onTopUp && topUp} />);
    return () => setFooter(null);
  }, [hold, onTopUp, onClose, setFooter]);
  useEffect(() => {
    if (phase === 'over') onClose();
  }, [phase, onClose]);

  const isBefore = phase === 'choice' || phase === 'asking' || phase === 'holding';
  const { footerReserve } = getBottomSheetFooterStyles(theme, safeAreaBottomInset, FOOTER_SIZE);
  return (
    <View style={{ paddingBottom: isFast && isBefore ? safeAreaBottomInset : footerReserve }}>
      <SheetHeader
        title={payee ?? 'Orvik'}
        message={listTexts(place?.name, machine.isKnown && machine.id)}
        onClose={hold.mayLeave ? onClose : null}
      />
      <View
        style={{ paddingHorizontal: theme.spacing.xl, paddingTop: theme.spacing.sm, minHeight: isBefore ? 0 : height }}
        onLayout={({ nativeEvent }) => isBefore && setHeight(nativeEvent.layout.height)}
      >
        {!isBefore ? (
          <>
            <MachineOutcome phase={phase} error={error} />
            {/* Whoever has another way to pay doesn't have to leave the machine. */}
            {onTopUp && hold.hasChoice && error && isBalanceTooSmall(error) ? (
              <OrvikButton
                variant="clear"
                color="secondary"
                title={t('payment.request.payOtherwise')}
                onPress={hold.retry}
              />
            ) : null}
          </>
        ) : isFast ? (
          <Ring masterId={masterId} />
        ) : (
          <AuthorizationCard hold={hold} view={view} />
        )}
        {isSlow ? (
          <AnnouncedText color="secondary" style={{ paddingVertical: theme.spacing.lg }}>
            {t('machine.auth.slow')}
          </AnnouncedText>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center' },
  ring: { alignItems: 'center', justifyContent: 'center' },
  logo: { position: 'absolute' },
  text: { textAlign: 'center' },
});
