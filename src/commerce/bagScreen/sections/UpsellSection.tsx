import { useMemo } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagCurrency } from '../../bagRecord';
import { buildUpsellRows, type UpsellRow } from './upsell';

interface UpsellSectionProps {
  readonly data: unknown;
  readonly currency: BagCurrency;
  readonly disabled: boolean;
  readonly onAddMore: () => void;
}

const TEMPLATES = {
  stamp: 'bag.upsell.spendMoreForStamp',
  reward: 'bag.upsell.buyToUnlock',
  offer: 'bag.upsell.spendForOffer',
} as const satisfies Record<string, TranslationKey>;

/** What is nearest, in one line that is quieter than the order itself. A press leads to where there is more. */
export function UpsellSection({ data, currency, disabled, onAddMore }: UpsellSectionProps) {
  const { t, locale } = useTranslation();
  const { spacing, size } = useTheme();
  const [nearest] = useMemo(() => buildUpsellRows(data, t), [data, t]);
  const press = useGuardedCallback(onAddMore, { disabled });
  if (!nearest) return null;
  const wordsFor = (row: UpsellRow): string => {
    if (row.kind === 'earned') return t('bag.upsell.youEarned', { name: row.name });
    const { spend } = row;
    const isWhole = Math.abs(spend - Math.round(spend)) <= 0.01;
    const amount = formatCurrencyDisplay(spend, currency, locale, isWhole ? { precision: 0 } : {});
    const name = row.kind === 'stamp' ? '' : row.name;
    const template = row.kind === 'offer' && row.isUpgrade ? 'bag.upsell.spendToUpgradeOffer' : TEMPLATES[row.kind];
    // The marks stand where each language wants them.
    return t(template).replace(/\[(AMOUNT|REWARD|OFFER)\]/g, (_, mark) => (mark === 'AMOUNT' ? amount : name));
  };
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={press}
      style={[styles.line, { minHeight: size.minHeight, marginTop: spacing.sm, marginHorizontal: spacing.xl }]}
    >
      <OrvikText size="caption1" color="secondary" style={styles.text}>
        {wordsFor(nearest)}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  line: { justifyContent: 'center' },
  text: { textAlign: 'center' },
});
