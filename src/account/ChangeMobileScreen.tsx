/** Another number for the account: the number, the code that proves it, and the good news. */

import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDetectedApps } from '@/account/verification/useDetectedApps';
import { VerificationContent } from '@/account/verification/VerificationContent';
import { getPreferredCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { IntlTelInput } from '@/forms/inputs/phone/IntlTelInput';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useMobileChange } from './mobile/useMobileChange';
import { Page } from './Page';
import { writeToSupport } from './page/support';
import { ErrorLine } from './parts/ErrorLine';

const SUCCESS_MS = 2500;

interface ChangeMobileParams {
  /** Of the form that opened the screen. */
  readonly onSuccess?: (mobile: string) => unknown;
}

export function ChangeMobileScreen() {
  const { onSuccess }: ChangeMobileParams = useRoute().params ?? {};
  const navigation = useNavigation();
  const { t } = useTranslation();
  const change = useMobileChange((mobile) => onSuccess?.(mobile));
  const { mode, startOver } = change;
  useDoNotDisturb();
  useScreenBackHandler({ onBack: mode === 'verification' ? startOver : undefined });

  useEffect(() => {
    if (mode !== 'success') return;
    // Ends with the screen: whoever closes it by hand stays on the page below.
    const timer = setTimeout(() => navigation.canGoBack() && navigation.goBack(), SUCCESS_MS);
    return () => clearTimeout(timer);
  }, [mode, navigation]);

  return (
    <Page title={t('auth.updateMobile')}>
      {mode === 'entry' ? <Entry {...change} /> : null}
      {mode === 'verification' ? <Proof {...change} /> : null}
      {mode === 'success' ? <Success {...change} /> : null}
    </Page>
  );
}

type Change = ReturnType<typeof useMobileChange>;

function Entry({ entry, error, isBusy, submitNumber }: Change) {
  const { t } = useTranslation();
  const { colors, spacing, size, borderRadius, fontSize } = useTheme();
  const [inputConfigs] = useState(() => ({
    phoneConfig: { preferredCountries: getPreferredCountries(getHomeCountry()) },
  }));
  return (
    <View style={{ gap: spacing.xl }}>
      <OrvikText color="secondary">
        {t('auth.updateMobileInfo')} {t('auth.tellFriends')}
      </OrvikText>
      <View style={{ gap: spacing.sm }}>
        <OrvikText weight="600" aria-hidden>
          {t('auth.newNumber')}
        </OrvikText>
        <View
          style={[
            styles.row,
            { minHeight: size.m60, paddingHorizontal: spacing.lg, borderRadius: borderRadius.xl },
            { backgroundColor: colors.background.grouped },
          ]}
        >
          <IntlTelInput
            {...entry}
            autoFocus
            inputConfigs={inputConfigs}
            accessibilityLabel={t('auth.newNumber')}
            returnKeyType="done"
            onSubmitEditing={submitNumber}
            styles={{ inputText: { fontSize: fontSize.title2, minHeight: size.minHeight } }}
          />
        </View>
        <ErrorLine text={error} />
      </View>
      <OrvikButton size="lg" title={t('auth.sendCode')} loading={isBusy ? {} : null} onPress={submitNumber} />
    </View>
  );
}

function Proof({ code, mobile, error, isBusy, verify, resend }: Change) {
  const { channel, countdown, shakeAnimation, isManual, ...input } = code;
  return (
    <VerificationContent
      channel={channel}
      number={formatMobileNumberAdvanced(formatMobileNumber(mobile), true)}
      code={input.code}
      isFocused={input.isFocused}
      inputRef={input.inputRef}
      shakeAnimation={shakeAnimation}
      onChangeText={input.handleChangeText}
      onFocus={input.handleFocus}
      onBlur={input.handleBlur}
      error={error}
      errorColor="error"
      hasError={error !== null}
      isBusy={isBusy}
      onVerify={isManual ? verify : undefined}
      resend={{
        countdown,
        detectedApps: useDetectedApps(),
        disabled: isBusy,
        onResendCode: resend,
        onContactSupport: () => void writeToSupport({ reason: 'change-mobile' }),
      }}
    />
  );
}

function Success({ mobile, cardCount }: Change) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <Announced words={t('auth.mobileUpdated')} style={[styles.middle, { gap: spacing.md, paddingTop: spacing.xxl }]}>
      <OrvikLoading size="xl" status="success" playHaptic playSoundEffect style={{ marginBottom: spacing.md }} />
      <OrvikText color="secondary">{t('auth.mobileUpdated')}</OrvikText>
      <OrvikText size="heading3" weight="bold" numberOfLines={1} adjustsFontSizeToFit>
        {formatMobileNumberAdvanced(formatMobileNumber(mobile), true)}
      </OrvikText>
      {cardCount > 0 ? (
        <OrvikText color="secondary">{t('auth.mobileCardsUpdated', { count: cardCount })}</OrvikText>
      ) : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  middle: { alignItems: 'center' },
});
