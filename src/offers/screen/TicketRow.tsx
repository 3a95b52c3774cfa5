import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withRepeat, withTiming } from 'react-native-reanimated';
import { translateDataLabel } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { useCard } from '@/data/hooks/cards';
import { useOffer } from '@/data/hooks/offers';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import {
  isInactiveState,
  OfferComputedState,
  type OfferDisplayState,
  OfferState,
} from '@/data/records/offers/offerVocabulary';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor, toReadablePair } from '@/shared/ui/theme/colors';
import { ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { offerName } from '../offerNames';
import { admitsOf, ticketFields } from '../tickets/ticketFields';
import { PressableRow } from './PressableRow';

export const TICKET_ROW_HEIGHT = 104;

interface TicketRowProps {
  readonly id: string;
  readonly onPress: (id: string) => void;
}

export const TicketRow = memo(function TicketRow({ id, onPress }: TicketRowProps) {
  const ticket = useOffer(id);
  const card = useCard(ticket?.cardId, ['masterId']);
  if (!ticket) return null;
  const row = <Row ticket={ticket} onPress={() => onPress(id)} />;
  return card?.masterId ? <BrandTheme masterId={card.masterId}>{row}</BrandTheme> : row;
});

type Tone = 'success' | 'info' | 'secondary';

const { TOCHECKIN, INPROGRESS, UPCOMING, SCHEDULED, CHECKEDIN, EXPIRED, USED } = OfferComputedState;
const AHEAD: readonly OfferDisplayState[] = [OfferState.ACTIVE, TOCHECKIN, INPROGRESS, UPCOMING, SCHEDULED];

interface Standing {
  readonly text: string;
  readonly tone: Tone;
  /** It happens today. */
  readonly isLive: boolean;
}

const isSameDay = (one: Date, other: Date): boolean => one.toDateString() === other.toDateString();

/** How things stand, where that isn't clear from the date. */
function standingOf(
  state: OfferDisplayState,
  start: Date,
  now: Date,
  t: ReturnType<typeof useTranslation>['t'],
): Standing | undefined {
  if (state === EXPIRED || state === USED) return undefined;
  if (state === CHECKEDIN) return { text: t('ticket.time.checkedIn'), tone: 'success', isLive: false };
  if (state === OfferState.TRANSFERRED) return { text: t('ticket.time.transferred'), tone: 'secondary', isLive: false };
  if (state === OfferState.CANCELLED) return { text: t('status.cancelled'), tone: 'secondary', isLive: false };
  const text = formatDateTime(start).fromNow();
  if (!AHEAD.includes(state)) return { text, tone: 'secondary', isLive: false };
  return isSameDay(start, now) ? { text, tone: start > now ? 'success' : 'info', isLive: true } : undefined;
}

function Row({ ticket, onPress }: { readonly ticket: Offer; readonly onPress: () => void }) {
  const { t, tFromData } = useTranslation();
  const { colors, spacing } = useTheme();
  const now = new Date();
  const start = ticket.startTime ?? ticket.createdAt ?? now;
  const state = calculateTicketState(ticket, now);
  const isOver = isInactiveState(state);
  const standing = standingOf(state, start, now, t);
  const admits = admitsOf(ticket);
  const seat = ticketFields(ticket)
    .filter(({ key, value }) => value && key !== 'admit')
    .map(({ label, value }) => `${translateDataLabel(tFromData, 'ticket.fields', label)} ${value}`);
  const details = [
    ticket.startTime ? formatDateTime(start).format('LTN') : '',
    ...seat,
    admits > 0 ? t('bag.itemAdmits', { count: admits }) : '',
  ].filter(Boolean);
  return (
    <PressableRow outline={standing?.isLive ? colors.primary.main : undefined} onPress={onPress}>
      <DateBadge date={start} isOver={isOver} />
      <View style={styles.words}>
        <OrvikText size="body1" weight="bold" color={isOver ? 'secondary' : undefined} numberOfLines={2}>
          {offerName(ticket)}
        </OrvikText>
        {details.length > 0 ? (
          <OrvikText size="caption1" color="secondary" numberOfLines={2}>
            {details.join(' · ')}
          </OrvikText>
        ) : null}
        {standing ? (
          <View style={[styles.standing, { gap: spacing.xs }]}>
            <Dot tone={standing.tone} isLive={standing.isLive} />
            <OrvikText size="caption1" color={standing.tone} numberOfLines={2}>
              {standing.text}
            </OrvikText>
          </View>
        ) : null}
      </View>
    </PressableRow>
  );
}

function DateBadge({ date, isOver }: { readonly date: Date; readonly isOver: boolean }) {
  const { colors, borderRadius, spacing } = useTheme();
  const { brand } = colors.background;
  const { fill, onFill } = isOver
    ? { fill: colors.background.tertiary, onFill: colors.text.secondary }
    : toReadablePair(brand, getContrastColor(brand));
  const at = formatDateTime(date);
  return (
    <View style={[styles.badge, { borderRadius: borderRadius.sm, backgroundColor: colors.background.elevated }]}>
      <View style={[styles.month, { backgroundColor: fill, paddingVertical: spacing.xxs }]}>
        <OrvikText size="caption2" weight="bold" color={onFill}>
          {at.format('MMM').toUpperCase()}
        </OrvikText>
      </View>
      <View style={styles.day}>
        <OrvikText size="heading1" weight="bold" color={isOver ? 'secondary' : undefined}>
          {at.format('D')}
        </OrvikText>
      </View>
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
  words: { flex: 1, gap: 2 },
  standing: { flexDirection: 'row', alignItems: 'center' },
  badge: { width: 64, overflow: 'hidden' },
  month: { alignItems: 'center' },
  day: { height: 44, alignItems: 'center', justifyContent: 'center' },
  dot: { width: DOT, height: DOT, borderRadius: DOT / 2 },
});
