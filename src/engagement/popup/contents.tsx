/** What a pop-up shows between its title and its buttons. */
import { StyleSheet, View } from 'react-native';
import { CardFront } from '@/cards/CardFront';
import { CARD_ASPECT_RATIO, getCardContentSize } from '@/cards/cardGeometry';
import type { CardWithRenderData } from '@/cards/useCardRenderData';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import type { MorphView } from '@/shared/ui/morph/context';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { LightSweep } from '@/shared/ui/motion/LightSweep';
import { useShimmerAnimation } from '@/shared/ui/motion/useShimmerAnimation';
import { BENEFIT_ASPECT_RATIO } from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getStampSize, MOST_STAMPS } from './stampSize';

interface Sized {
  readonly width: number;
}

interface PopUpCardProps extends Sized {
  readonly data: NonNullable<CardWithRenderData['renderData']>;
  readonly cardId: string;
  /** Where its flight begins. */
  readonly cardRef: MorphView;
}

export function PopUpCard({ data, width, cardId, cardRef }: PopUpCardProps) {
  const { shadow } = useTheme();
  const slot = { width: Math.floor(width), height: Math.floor(width / CARD_ASPECT_RATIO) };
  const size = getCardContentSize(data.image, slot);
  return (
    <View ref={cardRef} collapsable={false} style={size}>
      <GroundedView id={cardId} style={shadowStyle(shadow.tertiary)}>
        <CardFront
          data={data}
          slotSize={size}
          showBadge={false}
          showInitials={false}
          transition="none"
          suppressLoadingPlaceholder
          {...useShimmerAnimation(size.width)}
        />
      </GroundedView>
    </View>
  );
}

interface PictureProps extends Sized {
  readonly uri: string | undefined;
}

export function PopUpPicture({ uri, width, amount = 1 }: PictureProps & { readonly amount?: number }) {
  const { borderRadius, shadow, spacing } = useTheme();
  const shimmer = useShimmerAnimation(width);
  const corners = { borderRadius: borderRadius.md };
  return (
    <View style={[{ width, aspectRatio: BENEFIT_ASPECT_RATIO }, corners, shadowStyle(shadow.tertiary)]}>
      <View style={[styles.clipped, corners]}>
        <CachedImage
          source={{ uri }}
          placeholder={IMAGES.OFFER_REWARD_DEFAULT}
          loadingPlaceholder={null}
          cacheProfile="web"
          resizeMode="cover"
          accessible={false}
          style={styles.picture}
        />
        <LightSweep {...shimmer} borderRadius={borderRadius.md} />
      </View>
      {amount > 1 ? (
        <OrvikBadge content={amount} size="xl" style={[styles.badge, { top: spacing.sm, right: spacing.sm }]} />
      ) : null}
    </View>
  );
}

/** What comes with joining, small beside its words. */
export function GiftPicture({ uri }: { readonly uri: string }) {
  const { borderRadius, shadow, size } = useTheme();
  const corners = { borderRadius: borderRadius.sm };
  return (
    <View style={[{ width: size.m80, aspectRatio: BENEFIT_ASPECT_RATIO }, corners, shadowStyle(shadow.tertiary)]}>
      <CachedImage
        source={{ uri }}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        loadingPlaceholder={null}
        cacheProfile="web"
        resizeMode="cover"
        accessible={false}
        style={[styles.picture, corners]}
      />
    </View>
  );
}

export function PopUpStamps({ uri, width, amount }: PictureProps & { readonly amount: number }) {
  const { spacing } = useTheme();
  const gap = spacing.md;
  const side = getStampSize(amount, width, gap);
  const shimmer = useShimmerAnimation(side);
  const isMany = amount > MOST_STAMPS;
  const stamps = Array.from({ length: isMany ? 1 : amount }, (_, place) => `stamp ${place}`);
  return (
    <View style={[styles.rows, { width, gap }]}>
      {stamps.map((stamp) => (
        <View key={stamp} style={{ width: side, height: side }}>
          <View style={[styles.clipped, styles.round]}>
            <CachedImage
              source={{ uri }}
              placeholder={IMAGES.DEFAULT_STAMPED}
              cacheProfile="web"
              resizeMode="cover"
              accessible={false}
              style={styles.picture}
            />
            <LightSweep {...shimmer} borderRadius={side / 2} />
          </View>
          {isMany ? (
            <OrvikBadge
              content={amount}
              size="xl"
              style={[styles.badge, { bottom: -spacing.xs, right: -spacing.xs }]}
            />
          ) : null}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  clipped: { flex: 1, overflow: 'hidden' },
  round: { borderRadius: 999 },
  picture: { width: '100%', height: '100%' },
  badge: { position: 'absolute' },
  rows: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
});
