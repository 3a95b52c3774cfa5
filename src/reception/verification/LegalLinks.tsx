/** What a person agrees to by going on, each a tap away. */

import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { addressOf } from '@/platform/address';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';

const { termsOfService, privacyPolicy } = BASE_SETTINGS.App.legal;

export function LegalLinks() {
  const { t } = useTranslation();
  const link = (title: string, pages: Readonly<Record<string, string>>) => (
    <OrvikText
      nested
      weight="700"
      accessibilityRole="link"
      onPress={() => void showBrowser({ url: addressOf(pages[getLanguage()] ?? pages.en ?? ''), title })}
      style={{ textDecorationLine: 'underline' }}
    >
      {
        // In one piece, or it would be two small targets.
        title.replaceAll(' ', '\u00a0')
      }
    </OrvikText>
  );
  return (
    <View>
      <OrvikText size="caption2" style={{ textAlign: 'center', lineHeight: 24 }}>
        {t('reception.phoneVerification.termsAgreement')} {link(t('legal.termsOfService'), termsOfService)}{' '}
        {t('reception.phoneVerification.and')} {link(t('legal.privacyPolicy'), privacyPolicy)}
      </OrvikText>
    </View>
  );
}
