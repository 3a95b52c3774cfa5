/** The front of a ticket: the event over its picture, below it what the usher wants to know. */

import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useSharedValue } from 'react-native-reanimated';
import { listTexts, translateDataLabel } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getText } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { selectOfferListImageUrl } from '@/data/records/pictures';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { EnteringSection } from '@/shared/ui/motion/EnteringSection';
import { useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION, FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';
import type { Turn } from '../cardBody/TurningCard';
import { OFFER_BORDER_RADIUS_KEY } from '../cardMeasures';
import { offerName } from '../offerNames';
import { PosterFace } from '../PosterFace';
import { ticketFields } from './ticketFields';
import { TICKET_CUTOUT_RADIUS } from './ticketPath';
import { useEventTime } from './useEventTime';

export interface TicketFrontProps {
  readonly ticket: Offer;
  readonly width: number;
  readonly height: number;
  /** Of the part below the tear line. */
  readonly stub: number;
  readonly ink: string;
  /** The colour of what it is printed on. */
  readonly paper: string;
  readonly stackCount: number;
  /** Its place in a stack that is spread out. */
  readonly spread?: { readonly index: number; readonly total: number };
  readonly onTurn: Turn;
  readonly onExpand?: () => void;
  readonly onCollapse?: () => void;
  readonly footer: ReactNode;
}

const ENTRANCE = {
  sections: 3,
  hero: true,
  heroDelay: 80,
  heroInitialScale: 1.06,
  contentBaseDelay: 250,
  staggerDelay: 70,
  entranceDuration: 350,
  initialTranslateY: 20,
  spring: { damping: 20, stiffness: 220, mass: 1 },
} as const;

/** The smallest phones leave so little above the tear line that the words need it more than the picture. */
const LOW = 300;

const WHITE = '#FFFFFF';
const PILL = 'rgba(0, 0, 0, 0.6)';
const VEIL = ['rgba(0, 0, 0, 0.1)', 'rgba(0, 0, 0, 0.35)', 'rgba(0, 0, 0, 0.78)'] as const;

export function TicketFront(props: TicketFrontProps) {
  const { ticket, width, height, stub, ink, paper, onTurn, footer } = props;
  const { t } = useTranslation();
  const { spacing, borderRadius, size } = useTheme();
  const entrance = useStaggerEntrance(ENTRANCE);
  const { enter } = entrance;
  useEffect(enter, [enter]);

  const room = height - stub - TICKET_CUTOUT_RADIUS;
  const isLow = room < LOW;
  const barHeight = size.m44 + 2 * spacing.md;
  const corner = borderRadius[OFFER_BORDER_RADIUS_KEY];
  return (
    <View style={{ width, height }}>
      <View style={[styles.event, { height: room, borderTopLeftRadius: corner, borderTopRightRadius: corner }]}>
        <PosterFace
          offset={useSharedValue(0)}
          // All that the words leave.
          heights={{ most: room, least: barHeight }}
          paper={paper}
          onTurn={onTurn}
          picture={
            <Animated.View style={[styles.picture, entrance.heroStyle]}>
              <CachedImage
                source={{ uri: selectOfferListImageUrl(ticket) }}
                placeholder={IMAGES.OFFER_REWARD_DEFAULT}
                loadingPlaceholder={null}
                cacheProfile="web"
                style={styles.picture}
              />
              <LinearGradient colors={VEIL} locations={[0, 0.45, 1]} style={FIXED_POSITION} />
            </Animated.View>
          }
          heading={
            <View
              style={{
                paddingTop: barHeight - spacing.sm,
                paddingHorizontal: spacing.lg,
                paddingBottom: isLow ? spacing.sm : spacing.lg,
              }}
            >
              <Heading ticket={ticket} isLow={isLow} />
            </View>
          }
        >
          <Details ticket={ticket} ink={ink} isLow={isLow} entrance={entrance} />
        </PosterFace>
      </View>
      <View pointerEvents="box-none" style={[styles.bar, { padding: spacing.md }]}>
        <StackControl {...props} />
        <IconButton
          variant="solid"
          color={PILL}
          size={size.m44}
          icon={{ name: 'info_outline', type: 'material', color: WHITE }}
          accessibilityLabel={t('offer.front.terms')}
          onPress={onTurn}
        />
      </View>
      <View style={[styles.footer, { height: stub, paddingHorizontal: spacing.lg }]}>{footer}</View>
    </View>
  );
}

function Heading({ ticket, isLow }: { readonly ticket: Offer; readonly isLow: boolean }) {
  return (
    <>
      {ticket.brand && !isLow ? (
        <OrvikText size="caption2" weight="bold" color={WHITE} numberOfLines={1}>
          {ticket.brand}
        </OrvikText>
      ) : null}
      <OrvikText
        size={isLow ? 'heading1' : 'heading4'}
        weight="bold"
        color={WHITE}
        numberOfLines={isLow ? 2 : 3}
        maxFontSizeMultiplier={isLow ? 1 : undefined}
        accessibilityRole="header"
        adjustsFontSizeToFit
        minimumFontScale={0.7}
      >
        {offerName(ticket)}
      </OrvikText>
    </>
  );
}

/** Spreads the tickets of one event out, and lays them on each other again. */
function StackControl({ stackCount, spread, onExpand, onCollapse }: TicketFrontProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const onPress = spread ? onCollapse : onExpand;
  if (!onPress || !(spread || stackCount > 1)) return <View />;
  const place = spread ? `${spread.index} / ${spread.total}` : `× ${stackCount}`;
  const action = spread ? t('ticket.a11y.collapse') : t('ticket.a11y.expand', { total: stackCount });
  const look = {
    minWidth: size.m56,
    height: size.m44,
    borderRadius: size.m44 / 2,
    paddingHorizontal: spacing.md,
    gap: spacing.xxs,
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={listTexts(place, action)}
      onPress={onPress}
      style={[FLEX_ROW_CENTER, styles.pill, look]}
    >
      <OrvikText size="body2" weight="bold" color={WHITE} style={styles.figures}>
        {place}
      </OrvikText>
      <OrvikIcon
        name={spread ? 'unfold_less' : 'unfold_more'}
        type="material"
        size="body2"
        color={WHITE}
        accessible={false}
        style={styles.sideways}
      />
    </Pressable>
  );
}

interface DetailsProps {
  readonly ticket: Offer;
  readonly ink: string;
  readonly isLow: boolean;
  readonly entrance: ReturnType<typeof useStaggerEntrance>;
}

function Details({ ticket, ink, isLow, entrance }: DetailsProps) {
  const { t, tFromData } = useTranslation();
  const { spacing } = useTheme();
  const when = useEventTime(ticket);
  const venue = getText(ticket.venue, 'name');
  const { limit, remain } = ticket.redemption ?? {};
  const fields = ticketFields(ticket).filter(({ value }) => value);
  const sections = [
    when ? (
      <Columns key="when">
        <Item label={t('ticket.front.date')} value={when.at.format('dlyx')} ink={ink} />
        <Item label={t('ticket.front.time')} value={when.time} ink={ink} />
      </Columns>
    ) : null,
    fields.length > 0 ? (
      <Columns key="fields">
        {fields.map(({ key, label, value }) => (
          <Item
            key={key}
            label={translateDataLabel(tFromData, 'ticket.fields', label)}
            value={value}
            ink={ink}
            size={isLow ? 'title1' : 'heading2'}
          />
        ))}
      </Columns>
    ) : null,
    <Columns key="venue">
      {venue ? <Item label={t('ticket.front.venue')} value={venue} ink={ink} /> : null}
      {limit && limit > 1 && remain !== null && remain !== undefined ? (
        <Item label={t('ticket.front.admits')} value={`${remain} / ${limit}`} ink={ink} />
      ) : null}
    </Columns>,
  ];
  return (
    <View
      style={{
        paddingHorizontal: spacing.lg,
        paddingVertical: isLow ? spacing.sm : spacing.lg,
        gap: isLow ? spacing.sm : spacing.md,
      }}
    >
      {sections.map(
        (section, index) =>
          section && (
            <EnteringSection key={section.key} entrance={entrance} index={index}>
              {section}
            </EnteringSection>
          ),
      )}
    </View>
  );
}

function Columns({ children }: { readonly children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={[styles.columns, { columnGap: spacing.xl, rowGap: spacing.md }]}>{children}</View>;
}

interface ItemProps {
  readonly label: string;
  readonly value: string;
  readonly ink: string;
  /** Larger for what somebody looks for in the dark. */
  readonly size?: FontSizeKey;
}

function Item({ label, value, ink, size = 'body2' }: ItemProps) {
  return (
    <View accessible accessibilityLabel={`${label} ${value}`} style={styles.item}>
      <OrvikText size="tip2" color={applyOpacity(ink, 0.8)} numberOfLines={1} style={styles.label}>
        {label}
      </OrvikText>
      <OrvikText size={size} weight="bold" color={ink} numberOfLines={2}>
        {value}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  event: { overflow: 'hidden' },
  picture: { flex: 1 },
  bar: { position: 'absolute', top: 0, left: 0, right: 0, flexDirection: 'row', justifyContent: 'space-between' },
  pill: { backgroundColor: PILL },
  figures: { fontVariant: ['tabular-nums'] },
  sideways: { transform: [{ rotate: '90deg' }] },
  footer: { position: 'absolute', left: 0, right: 0, bottom: 0, justifyContent: 'center' },
  columns: { flexDirection: 'row', flexWrap: 'wrap' },
  item: { flexShrink: 1 },
  label: { textTransform: 'uppercase', letterSpacing: 0.5 },
});
