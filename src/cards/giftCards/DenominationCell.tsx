import { memo, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type CardFaceData, CardFront } from '@/cards/CardFront';
import { CARD_ASPECT_RATIO } from '@/cards/cardGeometry';
import { usePriceFormat } from '@/cards/purchase/usePriceFormat';
import { useTranslation } from '@/core/i18n/useTranslation';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { GiftCardDenomination } from './denominations';

export interface DenominationCellProps {
  readonly denomination: GiftCardDenomination;
  readonly face: CardFaceData;
  readonly width: number;
  readonly quantity: number;
  readonly isFull: boolean;
  readonly onIncrement: (key: string) => void;
  readonly onDecrement: (key: string) => void;
}

/** In an enlarged browser window. */
const NARROW = 200;

function savingsOf({ originalPrice, unitPrice }: GiftCardDenomination): number {
  return originalPrice ? Math.round(((originalPrice - unitPrice) / originalPrice) * 100) : 0;
}

export const DenominationCell = memo(function DenominationCell({
  denomination,
  face,
  width,
  quantity,
  isFull,
  onIncrement,
  onDecrement,
}: DenominationCellProps) {
  const { t } = useTranslation();
  const { colors, spacing, size, fontSize, borderRadius, borderWidth } = useTheme();
  const formatPrice = usePriceFormat();
  const { key, title, unitPrice, currency } = denomination;
  const savings = savingsOf(denomination);
  const price = formatPrice(unitPrice, currency);
  const choose = quantity === 0 && !isFull ? () => onIncrement(key) : undefined;
  const isNarrow = width < NARROW;
  const padding = isNarrow ? spacing.sm : spacing.lg;
  const slotWidth = width - 2 * (padding + borderWidth.md);
  const slot = useMemo(() => ({ width: slotWidth, height: slotWidth / CARD_ASPECT_RATIO }), [slotWidth]);
  const box = {
    width,
    padding,
    gap: spacing.md,
    borderRadius: borderRadius.xl,
    borderWidth: borderWidth.md,
    borderColor: quantity > 0 ? chosenColor(colors) : colors.border.primary,
    backgroundColor: colors.background.elevated,
  };
  return (
    // Whoever hears the screen or uses keys chooses by the plus.
    <Pressable accessible={false} tabIndex={-1} onPress={choose} style={[styles.tile, box]}>
      {face.image.source ? (
        <View aria-hidden importantForAccessibility="no-hide-descendants">
          <CardFront data={face} slotSize={slot} showBadge={false} />
        </View>
      ) : null}
      {title !== price || savings > 0 ? (
        <View style={[styles.row, { gap: spacing.sm }]}>
          {title !== price ? (
            <OrvikText size="body2" weight="bold" color="brand" numberOfLines={2} style={styles.text}>
              {title}
            </OrvikText>
          ) : null}
          {savings > 0 ? (
            <OrvikBadge size="sm" color="success" content={t('common.savingsPercent', { percent: savings })} />
          ) : null}
        </View>
      ) : null}
      <View style={[styles.row, styles.wrapping, { columnGap: spacing.sm }]}>
        <View style={styles.price}>
          <OrvikText size="heading3" weight="normal" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.5}>
            {price}
          </OrvikText>
        </View>
        <StepperControls
          value={quantity}
          size={isNarrow ? 'sm' : 'lg'}
          name={title}
          isPieces
          decrementDisabled={quantity === 0}
          incrementDisabled={isFull}
          onDecrement={() => onDecrement(key)}
          onIncrement={() => onIncrement(key)}
          valueStyle={{ minWidth: size.m24, textAlign: 'center', fontSize: fontSize.heading2 }}
          renderValue={quantity === 0 ? <View style={{ width: size.m24 }} /> : undefined}
        />
      </View>
    </Pressable>
  );
});
DenominationCell.displayName = 'DenominationCell';

const styles = StyleSheet.create({
  // Next to one with another line, the prices stand on one height.
  tile: { justifyContent: 'space-between' },
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1 },
  // A price that doesn't fit beside the buttons stands above them.
  wrapping: { flexWrap: 'wrap', justifyContent: 'flex-end' },
  price: { flexGrow: 1, maxWidth: '100%' },
});
