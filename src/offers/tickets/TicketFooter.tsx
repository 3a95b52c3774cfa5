/** The stub of a ticket: what its holder can do now, or what has become of it. */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { happened } from '@/core/time/happened';
import { getText } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { admitsMore } from '@/data/records/offers/offerState';
import { OfferComputedState, type OfferDisplayState, OfferState } from '@/data/records/offers/offerVocabulary';
import type { TravelTime } from '@/location/caches';
import { TransportMode } from '@/location/types';
import { openDirections } from '@/places/directions';
import { formatDuration } from '@/places/travelTexts';
import { useNfcSupported } from '@/scanning/nfcStatus';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { isShareable } from '@/sharing/rules';
import { useGiving } from '../giving/gift';
import { RecipientPanel } from '../giving/RecipientPanel';
import { useVenue } from '../useVenue';
import { useTicketCalendar } from './useTicketCalendar';

interface TicketFooterProps {
  readonly ticket: Offer;
  readonly state: OfferDisplayState;
  readonly now: Date;
  /** Of the ticket. */
  readonly width: number;
  /** Of text and signs on the ticket. */
  readonly ink: string;
  readonly isProcessing: boolean;
  readonly isSuccess: boolean;
  /** Several go in together. */
  readonly groupCount: number;
  readonly onCheckIn: () => void;
  readonly onShowAgain?: () => void;
  /** The way to the venue, where it is known. */
  readonly eta?: TravelTime | null;
}

/** The smallest phones leave a ticket less: then words go before signs. */
const NARROW = 280;

const { CHECKEDIN, USED, EXPIRED, TOCHECKIN } = OfferComputedState;
const ENDS: Readonly<Partial<Record<OfferDisplayState, 'status.expired' | 'status.cancelled'>>> = {
  [EXPIRED]: 'status.expired',
  [OfferState.CANCELLED]: 'status.cancelled',
};

export function TicketFooter(props: TicketFooterProps) {
  const { ticket, state, now, ink, isProcessing, isSuccess, onShowAgain } = props;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  if (isProcessing) {
    return (
      <Centred>
        <OrvikLoading size="md" color={ink} text={t('spot.checkingIn')} />
      </Centred>
    );
  }
  if (isSuccess || state === CHECKEDIN || state === USED) {
    const redeemed = ticket.when?.redeemed;
    const isOpen = !isSuccess && admitsMore(ticket, now);
    return (
      <Centred>
        <View style={[FLEX_ROW_CENTER, { gap: spacing.md }]}>
          <OrvikLoading size="sm" result successColor={ink} />
          <OrvikText size="body2" weight="bold" color={ink} style={styles.shrinking}>
            {redeemed ? t('spot.checkedInAt', { date: happened(redeemed).humane() }) : t('ticket.time.checkedIn')}
          </OrvikText>
        </View>
        {isOpen ? (
          <View style={[FLEX_ROW_CENTER, { gap: spacing.lg }]}>
            <CheckInButton {...props} />
            {onShowAgain ? (
              <IconButton
                variant="solid"
                color={applyOpacity(ink, 0.14)}
                icon={{ name: 'qr_code', type: 'material', color: ink }}
                accessibilityLabel={t('offer.barcode.showAgain')}
                onPress={onShowAgain}
              />
            ) : null}
          </View>
        ) : onShowAgain && !isSuccess ? (
          <OrvikButton
            variant="clear"
            size="sm"
            color={ink}
            title={t('offer.barcode.showAgain')}
            icon={{ name: 'qr_code', type: 'material' }}
            onPress={onShowAgain}
          />
        ) : null}
      </Centred>
    );
  }
  if (state === OfferState.TRANSFERRING || (state === OfferState.TRANSFERRED && ticket.when?.transferred)) {
    return <RecipientPanel offer={ticket} ink={ink} />;
  }
  const end = ENDS[state];
  if (end) {
    return (
      <Centred>
        <OrvikText size="heading1" color={applyOpacity(ink, 0.7)}>
          {t(end)}
        </OrvikText>
      </Centred>
    );
  }
  return (
    <Centred>
      <Actions {...props} />
      <Address {...props} />
    </Centred>
  );
}

function Centred({ children }: { readonly children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={[styles.centred, { gap: spacing.sm }]}>{children}</View>;
}

function Actions(props: TicketFooterProps) {
  const { ticket, state, ink, width } = props;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { share } = useGiving(ticket);
  const addToCalendar = useTicketCalendar(ticket);
  const quiet = applyOpacity(ink, 0.14);
  const iconOf = (name: string) => ({ name, color: ink });
  return (
    <View style={[FLEX_ROW_CENTER, { gap: width < NARROW ? spacing.sm : spacing.lg }]}>
      <IconButton
        variant="solid"
        color={quiet}
        icon={iconOf('calendar')}
        accessibilityLabel={t('ticket.a11y.calendar')}
        onPress={addToCalendar}
      />
      {state === TOCHECKIN ? <CheckInButton {...props} /> : null}
      {isShareable(ticket) ? (
        <IconButton
          variant="solid"
          color={quiet}
          icon={iconOf('share')}
          accessibilityLabel={t('ticket.a11y.share')}
          onPress={share}
        />
      ) : null}
    </View>
  );
}

function CheckInButton({ ticket, ink, width, groupCount, onCheckIn }: TicketFooterProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const isNarrow = width < NARROW;
  const isNfcSupported = useNfcSupported();
  const mode = ticket.checkin?.mode;
  // Where one code is shown for all, no number promises more.
  const isOneCode = mode === 'display' || (mode === 'auto' && isNfcSupported === false);
  const count = groupCount > 1 && !isOneCode ? ` (${groupCount})` : '';
  return (
    <OrvikButton
      color={ink}
      title={t('spot.checkIn') + count}
      titleStyle={styles.bold}
      icon={isNarrow ? undefined : { name: 'wave', position: 'right' }}
      style={isNarrow && { paddingHorizontal: spacing.md }}
      onPress={onCheckIn}
    />
  );
}

function Address({ ticket, ink, eta }: TicketFooterProps) {
  const { t } = useTranslation();
  const { spacing, size, isNarrow } = useTheme();
  const address = getText(ticket.venue, 'shortAddress');
  const { point } = useVenue(ticket);
  const time = eta && !eta.atPlace && eta.duration > 0 ? formatDuration(eta.duration, t) : undefined;
  if (!address) return null;
  const content = (
    <>
      <OrvikIcon name="sort-location" size="caption2" color={ink} accessible={false} />
      <OrvikText
        size="caption2"
        color={ink}
        numberOfLines={isNarrow ? 3 : 1}
        ellipsizeMode="middle"
        style={styles.shrinking}
      >
        {eta?.atPlace ? `@ ${address}` : address}
      </OrvikText>
      {time ? (
        <View style={[FLEX_ROW_CENTER, { gap: spacing.xxs, marginLeft: spacing.xs }]}>
          <OrvikIcon
            name={eta?.mode === TransportMode.WALKING ? 'walk' : 'car'}
            size="caption2"
            color={ink}
            accessible={false}
          />
          <OrvikText size="caption2" weight="bold" color={ink} numberOfLines={1}>
            {time}
          </OrvikText>
        </View>
      ) : null}
    </>
  );
  const look = [FLEX_ROW_CENTER, styles.place, { gap: spacing.xs, minHeight: size.m44 }];
  if (!point) return <View style={look}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="link"
      accessibilityLabel={listTexts(t('ticket.a11y.directions', { address }), time)}
      onPress={() => openDirections({ point })}
      style={look}
    >
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  bold: { fontWeight: 'bold' },
  place: { maxWidth: '100%' },
  shrinking: { flexShrink: 1 },
});
