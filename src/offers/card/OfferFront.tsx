/** The front of an offer, like a printed voucher: whose it is, what it is worth, until when. */
import { type ReactNode, useRef } from 'react';
import { Pressable, type ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { DiscountKind, isInactiveState, OfferKind, RedemptionChannelType } from '@/data/records/offers/offerVocabulary';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useStretch } from '@/shared/ui/scrolling/useStretch';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Turn } from '../cardBody/TurningCard';
import { OFFER_ASPECT_RATIO } from '../cardMeasures';
import { useGiving } from '../giving/gift';
import { offerName, offerPicture } from '../offerNames';
import { TearLine } from '../TearLine';
import { worthOf } from '../worth';
import type { RedemptionConfig } from './redemptionConfig';

interface OfferFrontProps {
  readonly offer: Offer;
  readonly config: RedemptionConfig;
  readonly now: Date;
  readonly width: number;
  readonly height: number;
  readonly stackCount: number;
  readonly onTurn: Turn;
  readonly renderFooter: (scrollRef: React.RefObject<ScrollView | null>) => ReactNode;
}

const DAY_MS = 86_400_000;

export function OfferFront({ offer, config, now, width, height, stackCount, onTurn, renderFooter }: OfferFrontProps) {
  const { spacing } = useTheme();
  const scrollView = useRef<Animated.ScrollView>(null);
  // On a small phone the words need the room more than the picture.
  const pictureHeight = Math.min(width / OFFER_ASPECT_RATIO, height * 0.36);
  const { onScroll, style: picture } = useStretch(pictureHeight);
  const isOver = isInactiveState(calculateOfferState(offer, now));
  return (
    <View style={styles.face}>
      <Animated.ScrollView
        ref={scrollView}
        style={styles.face}
        onScroll={onScroll}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: spacing.lg }}
      >
        <Pressable accessible={false} tabIndex={-1} onPress={onTurn}>
          <Animated.View style={[{ width }, picture, isOver && styles.over]}>
            <CachedImage
              source={{ uri: offerPicture(offer) }}
              placeholder={IMAGES.OFFER_REWARD_DEFAULT}
              cacheProfile="web"
              transition="fade"
              style={styles.picture}
            />
          </Animated.View>
          {stackCount > 1 ? <StackBadge count={stackCount} /> : null}
          <Words offer={offer} now={now} isOver={isOver} />
        </Pressable>
        <Rows offer={offer} config={config} onTurn={onTurn} />
      </Animated.ScrollView>
      <TearLine />
      <View style={{ padding: spacing.lg }}>{renderFooter(scrollView as React.RefObject<ScrollView | null>)}</View>
    </View>
  );
}

function StackBadge({ count }: { readonly count: number }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View
      accessible
      accessibilityLabel={t('offer.a11y.stack', { count })}
      style={[styles.badge, { top: spacing.md, right: spacing.md }]}
    >
      <OrvikBadge content={`× ${count}`} color="primary" size="lg" />
    </View>
  );
}

function useWorth(offer: Offer): string | undefined {
  const { t } = useTranslation();
  const { kind, value } = offer.discount ?? {};
  if (kind === DiscountKind.PERCENTAGE && value === 1) return t('offer.front.free');
  const worth = worthOf(offer);
  const isMoney = offer.kind === OfferKind.VOUCHER && kind === DiscountKind.FIXED;
  return worth && !isMoney ? t('offer.front.off', { worth }) : worth;
}

function useTerm({ startTime, endTime }: Offer, now: Date): { readonly text: string; readonly isSoon: boolean } | null {
  const { t } = useTranslation();
  if (startTime && startTime > now) {
    return { text: t('offer.time.startsOn', { date: formatDateTime(startTime).format('lyx') }), isSoon: false };
  }
  if (!endTime || endTime < now) return null;
  const isSoon = endTime.getTime() - now.getTime() < 2 * DAY_MS;
  const text = isSoon
    ? t('offer.time.expiringIn', { date: formatDateTime(endTime).fromNow() })
    : t('offer.time.expiresOn', { date: formatDateTime(endTime).format('lyx') });
  return { text, isSoon };
}

function Words({ offer, now, isOver }: { readonly offer: Offer; readonly now: Date; readonly isOver: boolean }) {
  const { spacing, colors, borderRadius } = useTheme();
  const worth = useWorth(offer);
  const term = useTerm(offer, now);
  const color = isOver ? 'secondary' : 'primary';
  const description = translateEntity(offer, 'description');
  return (
    <View style={[styles.words, { padding: spacing.lg, gap: spacing.xs }]}>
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
        <OrvikText size="body2" color="secondary" style={styles.centred}>
          {description}
        </OrvikText>
      ) : null}
    </View>
  );
}

function whereOf({ redemption }: Offer) {
  const channels = redemption?.channels ?? [];
  const has = (...wanted: string[]) => wanted.some((channel) => channels.includes(channel));
  const isOnline = has(RedemptionChannelType.ONLINE, 'web');
  const isHere = has(RedemptionChannelType.ORVIK);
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
  const where = whereOf(offer);
  const rows = [
    where ? <Row key="where" label={t('offer.front.where')} value={t(where)} /> : null,
    limit && limit > 1 && remain ? (
      <Row key="uses" label={t('offer.front.uses')} value={t('offer.front.usesOf', { remain, limit })} />
    ) : null,
    <Row key="terms" label={t('offer.front.terms')} icon="chevron_right" onPress={onTurn} />,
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
  const { spacing, size } = useTheme();
  const content = (
    <>
      <OrvikText size="caption2" color={onPress ? 'primary' : 'secondary'} numberOfLines={1}>
        {label}
      </OrvikText>
      {value ? (
        <OrvikText size="caption2" weight="bold" numberOfLines={2} style={styles.value}>
          {value}
        </OrvikText>
      ) : null}
      {icon ? <OrvikIcon name={icon} type="material" size="body2" color="secondary" accessible={false} /> : null}
    </>
  );
  const look = [styles.row, { minHeight: size.m44, paddingHorizontal: spacing.lg, gap: spacing.md }];
  if (!onPress) return <View style={look}>{content}</View>;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={look}>
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  face: { flex: 1 },
  picture: { flex: 1 },
  over: { opacity: 0.55 },
  badge: { position: 'absolute' },
  words: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  value: { flex: 1, textAlign: 'right' },
});
