/** The discounts of a bag, each with the colour that marks what it makes cheaper. */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { CARD_ASPECT_RATIO, getCardBorderRadius } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OFFER_ASPECT_RATIO } from '@/offers/cardMeasures';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagCurrency, DiscountApplied } from '../../bagRecord';
import { createSectionStyles, IMAGE_WIDTH_SIZE_KEY, useNewIds } from '../frame';
import { getDiscountColor } from '../items/discountColors';
import { useRotateIn } from '../useRotateIn';
import type { SectionProps } from './section';

const log = logger('BagDiscountOperations');

interface DiscountSectionProps extends SectionProps {
  readonly cardImage?: string;
}

export function DiscountSection({ bag, bags, cardId, refresh, disabled, cardImage }: DiscountSectionProps) {
  const { t } = useTranslation();
  const frame = createSectionStyles(useTheme());
  const { discountsApplied } = bag;
  const newIds = useNewIds(discountsApplied.map(({ offerId }) => offerId));
  /** Also when none is left, what was taken out can be brought back. */
  const hasRemoved = bags.hasRemovedOffers(cardId);
  if (discountsApplied.length === 0 && !hasRemoved) return null;

  const remove = async ({ offerId, offerMasterId = '' }: DiscountApplied) => {
    const after = await bags.removeDiscount(cardId, bag.name, offerMasterId, offerId);
    if (after.discountsApplied.some((other) => other.offerId === offerId))
      throw new Error('The discount is still there');
    await refresh();
  };
  const reset = async () => {
    try {
      await bags.resetOffers(cardId, bag.name);
      await refresh();
    } catch (cause) {
      log.warn('Failed to reset offers', { cardId }, cause);
    }
  };
  return (
    <View style={frame.container}>
      <View style={frame.header}>
        <OrvikText accessibilityRole="header" color="secondary" style={frame.title}>
          {t('bag.offersApplied')}
        </OrvikText>
        {hasRemoved ? (
          <OrvikButton
            variant="clear"
            size="xs"
            color="primary"
            title={t('bag.useOffersAgain')}
            disabled={disabled}
            onPress={reset}
          />
        ) : null}
      </View>
      <View style={discountsApplied.length > 0 && frame.content}>
        {discountsApplied.map((discount, index) => (
          <SwipeableRow
            key={discount.offerId}
            name={discount.name}
            onDelete={() => remove(discount)}
            enabled={!disabled && Boolean(discount.offerMasterId)}
          >
            <DiscountRow
              discount={discount}
              color={getDiscountColor(index)}
              isNew={newIds.has(discount.offerId)}
              {...{ cardImage, currency: bag.currency }}
            />
          </SwipeableRow>
        ))}
      </View>
    </View>
  );
}

interface DiscountRowProps {
  readonly discount: DiscountApplied;
  readonly color: string;
  readonly isNew: boolean;
  readonly currency: BagCurrency;
  readonly cardImage?: string;
}

function DiscountRow({ discount, color, isNew, currency, cardImage }: DiscountRowProps) {
  const { t, locale } = useTranslation();
  const { spacing, size, borderWidth } = useTheme();
  const entrance = useRotateIn(isNew);
  const width = size[IMAGE_WIDTH_SIZE_KEY];
  const own = discount.image?.uri;
  const shape = own
    ? { height: width / OFFER_ASPECT_RATIO }
    : { height: width / CARD_ASPECT_RATIO, borderRadius: getCardBorderRadius(width) };
  const uri = own || cardImage;
  return (
    <Animated.View style={[styles.row, { padding: spacing.md, gap: spacing.md }, entrance]}>
      <View style={[styles.bar, { width: borderWidth.lg, backgroundColor: color }]} />
      <View style={[styles.picture, { width }, shape]}>
        <CachedImage
          source={uri ? { uri } : undefined}
          placeholder={IMAGES.OFFER_REWARD_DEFAULT}
          resizeMode="contain"
          accessible={false}
          style={styles.filling}
        />
      </View>
      <OrvikText numberOfLines={2} style={styles.fill}>
        {discount.name}
      </OrvikText>
      {discount.amount > 0 ? (
        <View style={styles.end}>
          <OrvikText size="tip1" color="success">
            {t('bag.savings.saved')}
          </OrvikText>
          <OrvikText weight="bold" color="success" style={styles.figures}>
            {formatCurrencyDisplay(discount.amount, currency, locale)}
          </OrvikText>
        </View>
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  bar: { position: 'absolute', left: 0, top: 0, bottom: 0 },
  picture: { overflow: 'hidden' },
  filling: { width: '100%', height: '100%' },
  fill: { flex: 1, minWidth: 0 },
  end: { alignItems: 'flex-end' },
  figures: { fontVariant: ['tabular-nums'] },
});
