/** What an offer's card says below its tear line: how to use it, or what has become of it. */

import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { happened } from '@/core/time/happened';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { OfferComputedState, OfferState } from '@/data/records/offers/offerVocabulary';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { RecipientPanel } from '../giving/RecipientPanel';
import { Countdown } from './Countdown';
import { UseControl } from './UseControl';

interface OfferFooterProps extends Omit<ComponentProps<typeof UseControl>, 'screenBgColor'> {
  readonly offer: Offer;
  readonly now: Date;
  /** Why it can't be used, in the person's words. */
  readonly error: string | null;
  /** The code of a use a moment ago, in case that the reader has failed. */
  readonly onShowAgain?: () => void;
}

const AHEAD: readonly string[] = [OfferComputedState.SCHEDULED, OfferComputedState.UPCOMING, OfferState.PENDING];

/** What became of the offer, and when. */
function endOf(
  { when, endTime }: Offer,
  state: string,
): readonly [TranslationKey, Date | null | undefined] | undefined {
  switch (state) {
    case OfferState.REDEEMED:
      return ['status.redeemed', when?.redeemed ?? when?.authorized];
    case OfferState.FULLY_REDEEMED:
      return ['status.fullyRedeemed', when?.redeemed];
    case OfferState.CANCELLED:
      return ['status.cancelled', when?.cancelled];
    case OfferComputedState.EXPIRED:
      return ['status.expired', endTime];
    default:
      return undefined;
  }
}

/**
 * `error` says why the person could not use the offer. It stays when the offer turns out to be used up: that it
 * happened on another phone or at the till is said nowhere else.
 */
export function OfferFooter({ error, ...content }: OfferFooterProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.sm }}>
      {error ? (
        <AnnouncedText size="caption2" color="error" style={styles.centred}>
          {error}
        </AnnouncedText>
      ) : null}
      <Content {...content} />
    </View>
  );
}

function Content({ offer, now, onShowAgain, ...control }: Omit<OfferFooterProps, 'error'>) {
  const { t } = useTranslation();
  const { spacing, colors } = useTheme();
  const state = calculateOfferState(offer, now);
  const again = onShowAgain ? (
    <OrvikButton
      variant="clear"
      size="sm"
      color="secondary"
      title={t('offer.barcode.showAgain')}
      icon={{ name: 'qr_code', type: 'material' }}
      onPress={onShowAgain}
    />
  ) : null;

  const isUnderWay = control.isBusy || control.result !== null;
  if (isUnderWay) return <UseControl {...control} screenBgColor={colors.background.elevated} />;
  if (state === OfferState.TRANSFERRING || state === OfferState.TRANSFERRED) {
    return <RecipientPanel offer={offer} />;
  }
  const end = endOf(offer, state);
  if (end) {
    const [title, at] = end;
    return (
      <View style={{ gap: spacing.xs }}>
        <Ended title={t(title)} at={at} />
        {again}
      </View>
    );
  }
  const start = offer.startTime ?? offer.activeTime;
  if (AHEAD.includes(state)) {
    return start ? <Ahead start={start} /> : null;
  }
  return (
    <View style={{ gap: spacing.xs }}>
      <UseControl {...control} screenBgColor={colors.background.elevated} />
      {again}
    </View>
  );
}

function Ended({ title, at }: { readonly title: string; readonly at: Date | null | undefined }) {
  const { colors, spacing, borderRadius, size } = useTheme();
  const look = {
    minHeight: size.m56,
    paddingHorizontal: spacing.lg,
    borderRadius: borderRadius.md,
    backgroundColor: colors.background.grouped,
    gap: spacing.md,
  };
  return (
    <View style={[styles.ended, look]}>
      <OrvikText size="title1" weight="bold" color="secondary">
        {title}
      </OrvikText>
      <OrvikText size="caption2" color="secondary" numberOfLines={1} style={styles.shrinking}>
        {at ? happened(at).humane() : ''}
      </OrvikText>
    </View>
  );
}

function Ahead({ start }: { readonly start: Date }) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const look = { minHeight: size.m48, borderRadius: size.m48 / 2, backgroundColor: colors.background.grouped };
  return (
    <View style={[FLEX_ROW_CENTER, look, { gap: spacing.sm, paddingHorizontal: spacing.lg }]}>
      <OrvikText
        size="body2"
        color="secondary"
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
        style={styles.shrinking}
      >
        {t('offer.time.startingCountdown')}
      </OrvikText>
      <Countdown targetDate={start} size="title1" color="primary" />
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  ended: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  shrinking: { flexShrink: 1 },
});
