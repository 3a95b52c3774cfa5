import { useCallback } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';

/** Prices as labels show them: without decimals when they are round, and a dash where nobody knows the currency. */
export function usePriceFormat(): (amount: number, currency: string | undefined) => string {
  const { locale } = useTranslation();
  return useCallback(
    (amount, currency) => {
      if (!currency) return '—';
      return formatCurrencyDisplay(amount, currency, locale, Number.isInteger(amount) ? { precision: 0 } : {});
    },
    [locale],
  );
}
