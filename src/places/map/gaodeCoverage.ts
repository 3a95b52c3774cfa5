/** Builds for China draw Gaode's map, which knows little beyond the neighbourhood. */
import { useCallback, useEffect, useRef } from 'react';
import { getCountryCode } from '@/core/countries/countries';
import { app } from '@/core/device/deviceFacts';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { ToastPosition, ToastVariant } from '@/shared/ui/overlays/overlayManager';
import { showWarningToast } from '@/shared/ui/overlays/toasts';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface CoverageLimitedEvent {
  readonly provider: string;
  readonly reason: 'region_out_of_service';
  readonly regionCode: string;
}

const SERVED = ['CN', 'HK', 'MO', 'TW'];

export const canUseGaodeMapProvider = (): boolean => app.isCN;

export const isGaodeMapRegionOutOfService = (regionCode: string | undefined): regionCode is string =>
  Boolean(regionCode && !SERVED.includes(regionCode.toUpperCase()));

export const getGaodeMapCoverageLimitedEvent = (regionCode: string | undefined): CoverageLimitedEvent | null =>
  isGaodeMapRegionOutOfService(regionCode) ? { provider: 'gaode', reason: 'region_out_of_service', regionCode } : null;

/** Warns once, as long as the screen is open. */
export function useGaodeMapCoverageDialog(): (event: CoverageLimitedEvent) => void {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isShown = useRef(false);
  return ({ provider }) => {
    if (provider !== 'gaode' || isShown.current) return;
    isShown.current = true;
    void showWarningToast(t('places.map.gaodeCoverage.message'), {
      position: ToastPosition.TOP,
      variant: ToastVariant.SOLID,
      tag: 'gaode-map-coverage',
      icon: null,
      style: { maxWidth: '85%', backgroundColor: applyOpacity(colors.background.primary, 0.85) },
      textStyle: { color: colors.text.primary },
    });
  };
}

/** Watches over the country that a map shows, by its code or its name. The answer takes others that it moves to. */
export function useGaodeCoverage(country: string | null | undefined): (country: string | null | undefined) => void {
  const warn = useRef(useGaodeMapCoverageDialog());
  const check = useCallback((shown: string | null | undefined) => {
    const event = canUseGaodeMapProvider() && getGaodeMapCoverageLimitedEvent(getCountryCode(shown, getLanguage()));
    if (event) warn.current(event);
  }, []);
  useEffect(() => check(country), [check, country]);
  return check;
}
