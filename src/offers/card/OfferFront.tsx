/** The front of an offer, like a printed voucher: whose it is, what it is worth, until when. */

import { type ReactNode, useRef } from 'react';
import { Pressable, type ScrollView, StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useSharedValue } from 'react-native-reanimated';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isAhead, isOver } from '@/core/time/period';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import {
  DiscountKind,
  isInactiveState,
  OfferComputedState,
  type OfferDisplayState,
  OfferKind,
  OfferState,
  RedemptionChannelType,
} from '@/data/records/offers/offerVocabulary';
import { selectOfferListImageUrl } from '@/data/records/pictures';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Turn } from '../cardBody/TurningCard';
import { OFFER_ASPECT_RATIO } from '../cardMeasures';
import { useGiving } from '../giving/gift';
import { isUrgent } from '../lists/ending';
import { offerName } from '../offerNames';
import { PosterFace } from '../PosterFace';
import { useShop } from '../screen/useShop';
import { TearLine } from '../TearLine';
import { isFree, worthOf } from '../worth';
import { useFrontMotion } from './frontMotion';
import type { RedemptionConfig } from './redemptionConfig';

interface OfferFrontProps {
  readonly offer: Offer;
  readonly config: RedemptionConfig;
  readonly now: Date;
  readonly width: number;
  readonly height: number;
  readonly stackCount: number;
  /** Absent on a card that has no back. */
  readonly onTurn?: Turn;
  readonly renderFooter: (scrollRef: React.RefObject<ScrollView | null>) => ReactNode;
}

const WHITE = '#FFFFFF';
const PILL = 'rgba(0, 0, 0, 0.75)';

export function OfferFront({ offer, config, now, width, height, stackCount, onTurn, renderFooter }: OfferFrontProps) {
  const { spacing, colors } = useTheme();
  const scrollView = useRef<Animated.ScrollView>(null);
  const offset = useSharedValue(0);
  const motion = useFrontMotion(offset);
  const state = calculateOfferState(offer, now);
  const isOver = isInactiveState(state);
  const heights = { most: Math.min(width / OFFER_ASPECT_RATIO, height * 0.36), least: height * 0.16 };
  return (
    <View style={styles.face}>
      <PosterFace
        ref={scrollView}
        offset={offset}
        heights={heights}
        paper={colors.background.elevated}
        onTurn={onTurn}
        picture={
          <>
            <Animated.View style={[styles.face, motion.fade]}>
              <CachedImage
                source={{ uri: selectOfferListImageUrl(offer) }}
                placeholder={IMAGES.OFFER_REWARD_DEFAULT}
                loadingPlaceholder={null}
                cacheProfile="web"
                transition="fade"
                style={[styles.face, isOver && styles.over]}
              />
            </Animated.View>
            <Animated.View style={[styles.tags, { padding: spacing.md }, motion.lift]}>
              {stackCount > 1 ? <StackBadge count={stackCount} /> : <View />}
              <StateTag state={state} />
            </Animated.View>
          </>
        }
      >
        <Words offer={offer} now={now} isOver={isOver} described={motion.described} />
        <Animated.View style={motion.spacing}>
          <Rows offer={offer} config={config} onTurn={onTurn} />
        </Animated.View>
      </PosterFace>
      <TearLine />
      <View style={{ padding: spacing.lg }}>{renderFooter(scrollView as React.RefObject<ScrollView | null>)}</View>
    </View>
  );
}

function StackBadge({ count }: { readonly count: number }) {
  const { t } = useTranslation();
  return (
    <View accessible accessibilityLabel={t('offer.a11y.stack', { count })}>
      <OrvikBadge content={`× ${count}`} color="primary" size="lg" />
    </View>
  );
}

/** Of whatever can't be used now. */
const TAGS: Readonly<Partial<Record<OfferDisplayState, TranslationKey>>> = {
  [OfferState.PENDING]: 'status.scheduled',
  [OfferComputedState.UPCOMING]: 'status.scheduled',
  [OfferComputedState.SCHEDULED]: 'status.scheduled',
  [OfferState.TRANSFERRING]: 'status.transferring',
  [OfferState.TRANSFERRED]: 'status.transferred',
  [OfferState.REDEEMED]: 'status.redeemed',
  [OfferState.FULLY_REDEEMED]: 'status.fullyRedeemed',
  [OfferState.CANCELLED]: 'status.cancelled',
  [OfferComputedState.EXPIRED]: 'status.expired',
};

function StateTag({ state }: { readonly state: OfferDisplayState }) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const tag = TAGS[state];
  if (!tag) return null;
  return (
    <View style={[styles.tag, { borderRadius: size.m24, paddingHorizontal: spacing.md, paddingVertical: spacing.xxs }]}>
      <OrvikText size="caption1" weight="bold" color={WHITE} numberOfLines={1} style={styles.spaced}>
        {t(tag)}
      </OrvikText>
    </View>
  );
}

function useWorth(offer: Offer): string | undefined {
  const { t } = useTranslation();
  if (isFree(offer)) return t('offer.front.free');
  const worth = worthOf(offer);
  const isMoney = offer.kind === OfferKind.VOUCHER && offer.discount?.kind === DiscountKind.FIXED;
  return worth && !isMoney ? t('offer.front.off', { worth }) : worth;
}

function useTerm({ startTime, endTime }: Offer, now: Date): { readonly text: string; readonly isSoon: boolean } | null {
  const { t } = useTranslation();
  if (startTime && isAhead(startTime, now)) {
    return { text: t('offer.time.startsOn', { date: formatDateTime(startTime).format('lyx') }), isSoon: false };
  }
  if (!endTime || isOver(endTime, now)) return null;
  const isSoon = isUrgent({ endTime }, now);
  const text = isSoon
    ? t('offer.time.expiringIn', { date: formatDateTime(endTime).fromNow() })
    : t('offer.time.expiresOn', { date: formatDateTime(endTime).format('lyx') });
  return { text, isSoon };
}

interface WordsProps extends Pick<OfferFrontProps, 'offer' | 'now'> {
  readonly isOver: boolean;
  /** Takes the height of the description. */
  readonly described: SharedValue<number>;
}

function Words({ offer, now, isOver, described }: WordsProps) {
  const { spacing, colors, borderRadius } = useTheme();
  const worth = useWorth(offer);
  const term = useTerm(offer, now);
  const color = isOver ? 'secondary' : 'primary';
  const description = translateEntity(offer, 'description');
  return (
    <View style={[styles.words, { paddingTop: spacing.lg, paddingHorizontal: spacing.lg, gap: spacing.xs }]}>
      {offer.brand ? (
        <OrvikText size="caption2" weight="bold" color="secondary" numberOfLines={1}>
          {offer.brand}
        </OrvikText>
      ) : null}
      {worth ? (
        <OrvikText size="display2" color={color} numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.5}>
          {worth}
        </OrvikText>
      ) : null}
      <OrvikText
        size={worth ? 'title2' : 'heading4'}
        color={color}
        weight="bold"
        numberOfLines={4}
        accessibilityRole="header"
        style={styles.centred}
      >
        {offerName(offer)}
      </OrvikText>
      {term && !isOver ? (
        <View
          style={{
            marginVertical: spacing.xs,
            paddingHorizontal: spacing.md,
            paddingVertical: spacing.xxs,
            borderRadius: borderRadius.xl,
            backgroundColor: term.isSoon ? colors.semantic.error.subtle : colors.background.grouped,
          }}
        >
          <OrvikText size="caption2" weight="bold" color={term.isSoon ? 'error' : 'secondary'} numberOfLines={1}>
            {term.text}
          </OrvikText>
        </View>
      ) : null}
      {description ? (
        <View
          onLayout={({ nativeEvent }) => {
            described.value = nativeEvent.layout.height;
          }}
        >
          <OrvikText size="body2" color="secondary" style={styles.centred}>
            {description}
          </OrvikText>
        </View>
      ) : null}
    </View>
  );
}

/** "In this app" is said only of what the brand's bag takes off there. */
function whereOf({ redemption, discount }: Offer, hasShop: boolean) {
  const channels = redemption?.channels ?? [];
  const has = (...wanted: string[]) => wanted.some((channel) => channels.includes(channel));
  const isOnline = has(RedemptionChannelType.ONLINE, 'web');
  const isHere = has(RedemptionChannelType.ORVIK) && hasShop && Boolean(discount?.value);
  if (has(RedemptionChannelType.STORE)) {
    if (isOnline) return 'offer.front.everywhere';
    return isHere ? 'offer.front.storeAndApp' : 'offer.front.inStore';
  }
  if (isOnline) return 'offer.front.online';
  return isHere ? 'offer.front.inApp' : undefined;
}

function Rows({ offer, config, onTurn }: Pick<OfferFrontProps, 'offer' | 'config' | 'onTurn'>) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const { share } = useGiving(offer);
  const { limit, remain } = offer.redemption ?? {};
  const where = whereOf(offer, useShop(offer.cardId) !== undefined);
  const rows = [
    where ? <Row key="where" label={t('offer.front.where')} value={t(where)} /> : null,
    limit && limit > 1 && remain ? (
      <Row key="uses" label={t('offer.front.uses')} value={t('offer.front.usesOf', { remain, limit })} />
    ) : null,
    onTurn ? <Row key="terms" label={t('offer.front.terms')} icon="chevron_right" onPress={onTurn} /> : null,
    config.canShare ? <Row key="share" label={t('offer.front.share')} icon="ios_share" onPress={share} /> : null,
  ].filter((row) => row !== null);
  return (
    <View
      style={{
        marginHorizontal: spacing.lg,
        borderRadius: borderRadius.lg,
        backgroundColor: colors.background.grouped,
        overflow: 'hidden',
      }}
    >
      {rows.map((row, index) => (
        <View key={row.key}>
          {index > 0 ? <Divider color="secondary" style={{ marginHorizontal: spacing.lg }} /> : null}
          {row}
        </View>
      ))}
    </View>
  );
}

interface RowProps {
  readonly label: string;
  readonly value?: string;
  readonly icon?: string;
  readonly onPress?: Turn;
}

function Row({ label, value, icon, onPress }: RowProps) {
  const { spacing, size, isNarrow } = useTheme();
  const content = (
    <>
      <OrvikText size="caption2" color={onPress ? 'primary' : 'secondary'} numberOfLines={isNarrow ? 3 : 1}>
        {label}
      </OrvikText>
      {value ? (
        <OrvikText size="caption2" weight="bold" numberOfLines={isNarrow ? 5 : 2} style={styles.value}>
          {value}
        </OrvikText>
      ) : null}
      {icon ? <OrvikIcon name={icon} type="material" size="body2" color="secondary" accessible={false} /> : null}
    </>
  );
  const look = [
    styles.row,
    { minHeight: size.m44, paddingHorizontal: spacing.lg, paddingVertical: spacing.xs, gap: spacing.md },
  ];
  if (!onPress) return <View style={look}>{content}</View>;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={look}>
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  face: { flex: 1 },
  over: { opacity: 0.55 },
  tags: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  tag: { backgroundColor: PILL },
  spaced: { letterSpacing: 1.2 },
  words: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  value: { flex: 1, textAlign: 'right' },
});
