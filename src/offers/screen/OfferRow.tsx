import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import { isOver as isPast } from '@/core/time/period';
import { useCard } from '@/data/hooks/cards';
import { useRecordTime } from '@/data/hooks/live';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { isInactiveState, OfferComputedState, OfferState } from '@/data/records/offers/offerVocabulary';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor, toReadablePair } from '@/shared/ui/theme/colors';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useRecipient } from '../giving/gift';
import { isUrgent } from '../lists/ending';
import { offerName } from '../offerNames';
import { useOffer } from '../useOffers';
import { isFree, worthOf } from '../worth';

interface OfferRowProps {
  readonly id: string;
  readonly count: number;
  readonly onPress: (id: string) => void;
}

interface StatusLine {
  readonly text: string;
  readonly color: string;
}

const day = (time: Date): string => formatDateTime(time).format('lyx');
const fromNow = (time: Date): string => formatDateTime(time).fromNow();

const quiet = (text: string): StatusLine => ({ text, color: 'secondary' });

/** One line on how things stand; nothing for an offer without an end. */
function statusLine(
  offer: Offer,
  recipient: Pick<ReturnType<typeof useRecipient>, 'name' | 'givenAt'>,
  now: Date,
): StatusLine | undefined {
  const { when, startTime, endTime } = offer;
  const state = calculateOfferState(offer, now);
  switch (state) {
    case OfferState.ACTIVE: {
      if (!endTime || isPast(endTime, now)) return undefined;
      return isUrgent(offer, now)
        ? { text: translate('offer.time.expiringIn', { date: fromNow(endTime) }), color: 'error' }
        : quiet(translate('offer.time.expiresOn', { date: day(endTime) }));
    }
    case OfferState.PENDING:
    case OfferComputedState.SCHEDULED:
    case OfferComputedState.UPCOMING: {
      const start = startTime ?? offer.activeTime;
      const text = start ? translate('offer.time.startingIn', { date: fromNow(start) }) : translate('status.scheduled');
      return quiet(text);
    }
    case OfferState.TRANSFERRING: {
      const { name, givenAt } = recipient;
      const text = givenAt ? translate('offer.info.transferringTo', { name, date: happened(givenAt).fromNow() }) : name;
      return { text, color: 'brand' };
    }
    case OfferState.REDEEMED:
    case OfferState.FULLY_REDEEMED: {
      const used = when?.redeemed ?? when?.authorized;
      return quiet(used ? translate('offer.time.redeemedOn', { date: day(used) }) : translate('status.redeemed'));
    }
    case OfferComputedState.EXPIRED:
      return quiet(endTime ? translate('offer.time.expiredOn', { date: day(endTime) }) : translate('status.expired'));
    case OfferState.TRANSFERRED: {
      const given = when?.transferred;
      return quiet(
        given ? translate('offer.time.transferredOn', { date: day(given) }) : translate('status.transferred'),
      );
    }
    case OfferState.CANCELLED:
      return quiet(translate('status.cancelled'));
    default:
      return undefined;
  }
}

export const OFFER_ROW_HEIGHT = 80;

export const OfferRow = memo(function OfferRow({ id, count, onPress }: OfferRowProps) {
  const { offer } = useOffer(id);
  const card = useCard(offer?.cardId, ['masterId']);
  return offer ? (
    <BrandTheme masterId={card?.masterId}>
      <Row offer={offer} count={count} onPress={() => onPress(id)} />
    </BrandTheme>
  ) : null;
});

function Row({
  offer,
  count,
  onPress,
}: {
  readonly offer: Offer;
  readonly count: number;
  readonly onPress: () => void;
}) {
  const { colors, spacing } = useTheme();
  const now = useRecordTime();
  const status = statusLine(offer, useRecipient(offer), now);
  const isOver = isInactiveState(calculateOfferState(offer, now));
  return (
    <ListItem
      left={<WorthTile offer={offer} isOver={isOver} />}
      title={offerName(offer)}
      titleProps={{ size: 'body2', weight: 'bold', color: isOver ? 'secondary' : undefined, ellipsizeMode: 'tail' }}
      subtitle={status?.text}
      subtitleProps={{ size: 'caption1', color: status?.color }}
      right={count > 1 ? <OrvikBadge content={count} color="secondary" size="lg" /> : undefined}
      onPress={onPress}
      chevronIcon={{ style: { marginRight: -spacing.xs } }}
      style={[styles.row, { borderColor: colors.border.secondary }]}
    />
  );
}

/** What it is worth, to be read at arm's length; a sign where the brand names no figure. */
function WorthTile({ offer, isOver }: { readonly offer: Offer; readonly isOver: boolean }) {
  const { t } = useTranslation();
  const { colors, borderRadius, spacing, size, isNarrow } = useTheme();
  const worth = isFree(offer) ? t('offer.front.free') : worthOf(offer);
  const { brand, elevated } = colors.background;
  const { fill, onFill } = isOver
    ? { fill: elevated, onFill: colors.text.secondary }
    : toReadablePair(brand, getContrastColor(brand));
  return (
    <View
      style={[
        styles.tile,
        { borderRadius: borderRadius.sm, paddingHorizontal: spacing.xs, backgroundColor: fill },
        isNarrow && { width: size.m48 },
      ]}
    >
      {worth ? (
        <OrvikText
          size="body1"
          weight="bold"
          color={onFill}
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.5}
          style={styles.worth}
        >
          {worth}
        </OrvikText>
      ) : (
        <OrvikIcon name="offer" size="heading3" color={onFill} accessible={false} aria-hidden />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, paddingHorizontal: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  tile: { width: 68, height: 52, alignItems: 'center', justifyContent: 'center' },
  worth: { maxWidth: '100%' },
});
