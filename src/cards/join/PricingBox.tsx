import { StyleSheet, View } from 'react-native';
import { CardFront } from '@/cards/CardFront';
import { CARD_ASPECT_RATIO } from '@/cards/cardGeometry';
import { getCardMasterPreviewData } from '@/cards/face/renderData';
import { type CardMasterPricing, chargeFor } from '@/cards/pricings';
import { usePriceFormat } from '@/cards/purchase/usePriceFormat';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { formatTenurePeriod } from './tenure';

const CARD_WIDTH = 112;
const CARD = { width: CARD_WIDTH, height: CARD_WIDTH / CARD_ASPECT_RATIO };

/** A figure's width, drawn as small as the price may get beside the card. */
const FIGURE = 10;

/** A membership without a choice of plans: what one gets, and for how much. */
export function PricingBox({ master, pricing }: { readonly master: CardMaster; readonly pricing: CardMasterPricing }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const formatPrice = usePriceFormat();
  const { amount, originalAmount, currency } = chargeFor(pricing, master);
  const price = formatPrice(amount, currency);
  const box = { padding: spacing.lg, gap: spacing.lg, borderRadius: borderRadius.lg };
  return (
    <View style={[styles.box, box, { backgroundColor: colors.background.elevated }]}>
      <View style={[styles.text, { gap: spacing.xxs, minWidth: price.length * FIGURE * getFontScale() }]}>
        <OrvikText size="body2" weight="bold" numberOfLines={2}>
          {pricing.title || t('cardLibrary.membership.newMember')}
        </OrvikText>
        {originalAmount ? (
          <OrvikText color="secondary" style={styles.usual}>
            {formatPrice(originalAmount, currency)}
          </OrvikText>
        ) : null}
        <OrvikText size="heading1" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.5}>
          {price}
        </OrvikText>
        <OrvikText color="secondary">{formatTenurePeriod(pricing.tenure, t)}</OrvikText>
      </View>
      <View aria-hidden importantForAccessibility="no-hide-descendants">
        <CardFront data={getCardMasterPreviewData(master)} slotSize={CARD} showBadge={false} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap' },
  text: { flex: 1 },
  usual: { textDecorationLine: 'line-through' },
});
