import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { translate } from '@/core/i18n/translate';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import { isOver as isPast } from '@/core/time/period';
import { useRecordTime } from '@/data/hooks/live';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { isInactiveState, OfferComputedState, OfferState } from '@/data/records/offers/offerVocabulary';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OFFER_ASPECT_RATIO, OFFER_LIST_IMAGE_SIZE_KEY } from '../cardMeasures';
import { useRecipient } from '../giving/gift';
import { offerName, offerPicture } from '../offerNames';
import { useOffer } from '../useOffers';
import { voucherAmount } from '../worth';
import { FADED, PressableRow } from './PressableRow';

interface OfferRowProps {
  readonly id: string;
  readonly count: number;
  readonly onPress: (id: string) => void;
}

interface StatusLine {
  readonly text: string;
  readonly color: string;
}

const SOON_MS = 2 * 86_400_000;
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
      const isSoon = endTime.getTime() - now.getTime() < SOON_MS;
      return isSoon
        ? { text: translate('offer.time.expiringIn', { date: fromNow(endTime) }), color: 'error' }
        : { text: translate('offer.time.expiresOn', { date: day(endTime) }), color: 'success' };
    }
    case OfferState.PENDING:
    case OfferComputedState.SCHEDULED:
    case OfferComputedState.UPCOMING: {
      const start = startTime ?? offer.activeTime;
      const text = start ? translate('offer.time.startingIn', { date: fromNow(start) }) : translate('status.scheduled');
      return { text, color: 'success' };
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

export const OFFER_ROW_HEIGHT = 96;

export const OfferRow = memo(function OfferRow({ id, count, onPress }: OfferRowProps) {
  const { offer } = useOffer(id);
  return offer ? <Row offer={offer} count={count} onPress={() => onPress(id)} /> : null;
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
  const { borderRadius, size } = useTheme();
  const now = useRecordTime();
  const status = statusLine(offer, useRecipient(offer), now);
  const [name, amount] = [offerName(offer), voucherAmount(offer)];
  const isOver = isInactiveState(calculateOfferState(offer, now));
  const width = size[OFFER_LIST_IMAGE_SIZE_KEY];
  return (
    <PressableRow onPress={onPress}>
      <CachedImage
        source={{ uri: offerPicture(offer) }}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        cacheProfile="web"
        style={{
          width,
          height: width / OFFER_ASPECT_RATIO,
          borderRadius: borderRadius.sm,
          opacity: isOver ? FADED : 1,
        }}
      />
      <View style={styles.words}>
        <OrvikText size="body2" weight="bold" color={isOver ? 'secondary' : undefined} numberOfLines={2}>
          {amount && !name.includes(amount) ? `${name}  ${amount}` : name}
        </OrvikText>
        {status ? (
          <OrvikText size="caption1" color={status.color} numberOfLines={2}>
            {status.text}
          </OrvikText>
        ) : null}
      </View>
      {count > 1 ? <OrvikBadge content={count} color="secondary" size="lg" /> : null}
    </PressableRow>
  );
}

const styles = StyleSheet.create({
  words: { flex: 1, gap: 2 },
});
