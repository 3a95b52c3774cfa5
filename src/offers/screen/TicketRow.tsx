import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withRepeat, withTiming } from 'react-native-reanimated';
import { translateDataLabel } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import { isAhead } from '@/core/time/period';
import { useCard } from '@/data/hooks/cards';
import { useRecordTime } from '@/data/hooks/live';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import {
  isInactiveState,
  OfferComputedState,
  type OfferDisplayState,
  OfferState,
} from '@/data/records/offers/offerVocabulary';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor, toReadablePair } from '@/shared/ui/theme/colors';
import { ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useRecipient } from '../giving/gift';
import type { TicketEvent } from '../lists/ticketEvents';
import { offerName } from '../offerNames';
import { TicketCountBadge } from '../tickets/TicketCountBadge';
import { admitsOf, ticketFields } from '../tickets/ticketFields';
import { useEventTime } from '../tickets/useEventTime';
import { useOffer } from '../useOffers';

/** In a narrow window the words take more lines. */
export const TICKET_ROW_HEIGHT = { usual: 100, narrow: 124 } as const;

interface TicketRowProps {
  readonly id: string;
  readonly onPress: (id: string) => void;
}

export const TicketRow = memo(function TicketRow({ id, onPress }: TicketRowProps) {
  return <TicketListItem ticket={useOffer(id).offer} onPress={() => onPress(id)} />;
});

interface TicketListItemProps {
  readonly ticket?: Offer | null;
  /** In place of one ticket, all of an event. */
  readonly event?: TicketEvent;
  readonly onPress: () => void;
}

export function TicketListItem({ ticket, event, onPress }: TicketListItemProps) {
  const first = event?.tickets[0] ?? ticket;
  const card = useCard(first?.cardId, ['masterId']);
  if (!first) return null;
  const row = <Row ticket={first} event={event} onPress={onPress} />;
  return card?.masterId ? <BrandTheme masterId={card.masterId}>{row}</BrandTheme> : row;
}

type Tone = 'success' | 'info' | 'secondary';

const { TOCHECKIN, INPROGRESS, UPCOMING, SCHEDULED, CHECKEDIN, EXPIRED, USED } = OfferComputedState;
const AHEAD: readonly OfferDisplayState[] = [OfferState.ACTIVE, TOCHECKIN, INPROGRESS, UPCOMING, SCHEDULED];

interface Standing {
  readonly text: string;
  readonly tone: Tone;
  /** It goes on, or begins today. */
  readonly isLive: boolean;
}

const isSameDay = (one: Date, other: Date): boolean => one.toDateString() === other.toDateString();

/** How things stand, where that isn't clear from the date. */
function standingOf(
  { startTime }: Offer,
  state: OfferDisplayState,
  now: Date,
  { name, givenAt }: ReturnType<typeof useRecipient>,
  t: ReturnType<typeof useTranslation>['t'],
): Standing | undefined {
  const still = (text: string, tone: Tone): Standing => ({ text, tone, isLive: false });
  if (state === EXPIRED || state === USED) return undefined;
  if (state === CHECKEDIN) return still(t('ticket.time.checkedIn'), 'success');
  if (state === OfferState.TRANSFERRED) return still(t('ticket.time.transferred'), 'secondary');
  if (state === OfferState.CANCELLED) return still(t('status.cancelled'), 'secondary');
  if (state === OfferState.TRANSFERRING) {
    return still(givenAt ? t('offer.info.transferringTo', { name, date: happened(givenAt).fromNow() }) : name, 'info');
  }
  if (!startTime) return undefined;
  const text = formatDateTime(startTime).fromNow();
  if (!AHEAD.includes(state)) return still(text, 'secondary');
  if (!isAhead(startTime, now)) return { text: t('ticket.time.now'), tone: 'info', isLive: true };
  return isSameDay(startTime, now) ? { text, tone: 'success', isLive: true } : undefined;
}

function useDetails(ticket: Offer, isOne: boolean, time = ''): string {
  const { t, tFromData } = useTranslation();
  const admits = admitsOf(ticket);
  const seat = ticketFields(ticket)
    .filter(({ key, value }) => isOne && value && key !== 'admit')
    .map(({ label, value }) => `${translateDataLabel(tFromData, 'ticket.fields', label)} ${value}`);
  return [time, ...seat, admits > 0 ? t('bag.itemAdmits', { count: admits }) : ''].filter(Boolean).join(' · ');
}

interface RowProps extends Pick<TicketListItemProps, 'event' | 'onPress'> {
  readonly ticket: Offer;
}

function Row({ ticket, event, onPress }: RowProps) {
  const { t } = useTranslation();
  const { colors, spacing, isNarrow } = useTheme();
  const now = useRecordTime();
  const state = event?.primaryStatus ?? calculateTicketState(ticket, now);
  const isOver = isInactiveState(state);
  const standing = standingOf(ticket, state, now, useRecipient(ticket), t);
  const { ticketCount = 1 } = event ?? {};
  const begins = useEventTime(ticket, 'LTN');
  const details = useDetails(ticket, ticketCount === 1, begins?.time);
  return (
    <ListItem
      left={<DateTile at={begins?.at ?? formatDateTime(ticket.createdAt ?? now)} isOver={isOver} />}
      main={
        <>
          <OrvikText
            size="body2"
            weight="bold"
            color={isOver ? 'secondary' : undefined}
            numberOfLines={standing && !isNarrow ? 1 : 2}
            adjustsFontSizeToFit={isNarrow}
            minimumFontScale={0.7}
          >
            {offerName(ticket)}
          </OrvikText>
          {details ? (
            <OrvikText size="caption1" color="secondary" numberOfLines={isNarrow ? 3 : 2}>
              {details}
            </OrvikText>
          ) : null}
          {standing ? (
            <View style={[styles.standing, { gap: spacing.xs }]}>
              <Dot tone={standing.tone} isLive={standing.isLive} />
              <OrvikText size="caption1" color={standing.tone} numberOfLines={1} style={styles.shrinking}>
                {standing.text}
              </OrvikText>
            </View>
          ) : null}
        </>
      }
      mainContainerStyle={styles.words}
      right={ticketCount > 1 ? <TicketCountBadge count={ticketCount} color={colors.primary.main} /> : undefined}
      onPress={onPress}
      chevronIcon={{ style: { marginRight: -spacing.xs } }}
      style={[styles.row, { borderColor: colors.border.secondary }]}
    />
  );
}

interface DateTileProps {
  readonly at: ReturnType<typeof formatDateTime>;
  readonly isOver: boolean;
}

/** As large as the tile that says what an offer is worth. */
function DateTile({ at, isOver }: DateTileProps) {
  const { colors, borderRadius, size, isNarrow } = useTheme();
  const { brand, elevated } = colors.background;
  const { fill, onFill } = isOver
    ? { fill: elevated, onFill: colors.text.secondary }
    : toReadablePair(brand, getContrastColor(brand));
  return (
    <View
      style={[styles.tile, { borderRadius: borderRadius.sm, backgroundColor: fill }, isNarrow && { width: size.m48 }]}
    >
      <OrvikText size="tip2" weight="bold" color={onFill} style={styles.month}>
        {at.format('MMM').toUpperCase()}
      </OrvikText>
      <OrvikText size="heading1" weight="bold" color={onFill} style={styles.day}>
        {at.format('D')}
      </OrvikText>
    </View>
  );
}

const DOT = 7;
const BLINK_MS = 600;
const FAINT = 0.15;

function Dot({ tone, isLive }: Pick<Standing, 'tone' | 'isLive'>) {
  const { colors } = useTheme();
  const opacity = useSharedValue(1);
  useEffect(() => {
    const blink = withTiming(FAINT, { duration: BLINK_MS, reduceMotion: ESSENTIAL_MOTION });
    opacity.value = isLive ? withRepeat(blink, -1, true, undefined, ESSENTIAL_MOTION) : 1;
  }, [isLive, opacity]);
  const look = useAnimatedStyle(() => ({ opacity: opacity.value }));
  const backgroundColor = tone === 'secondary' ? colors.text.secondary : colors.semantic[tone].main;
  return <Animated.View style={[styles.dot, { backgroundColor }, look]} />;
}

const styles = StyleSheet.create({
  row: { flex: 1, paddingHorizontal: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  words: { gap: 2 },
  standing: { flexDirection: 'row', alignItems: 'center' },
  shrinking: { flexShrink: 1 },
  tile: { width: 68, height: 52, alignItems: 'center', justifyContent: 'center' },
  month: { lineHeight: 16 },
  day: { lineHeight: 26 },
  dot: { width: DOT, height: DOT, borderRadius: DOT / 2 },
});
