/** The second step of onboarding: the code that proves the number. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isVerificationChannel, VerificationChannel } from '@/account/oneTimeCode';
import { useShake } from '@/account/verification/OTPCodeInput';
import { useDetectedApps } from '@/account/verification/useDetectedApps';
import { useResendCountdown } from '@/account/verification/useResendCountdown';
import { VerificationContent } from '@/account/verification/VerificationContent';
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { logger } from '@/core/log/logger';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { getReceptionServices } from '@/core/services';
import { BackButton } from '@/shared/ui/buttons/BackButton';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { openSupportEmail, SUPPORT_EMAIL } from '@/shared/ui/overlays/supportMail';
import { showInfoToast } from '@/shared/ui/overlays/toasts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useOnboardingHost } from '../host';
import type { ReceptionNavigation } from '../navigation/routes';
import { AmberScreen, INK } from '../start/AmberScreen';
import { LegalLinks } from './LegalLinks';
import { useVerificationFlow } from './useVerificationFlow';

const log = logger('PhoneVerificationScreen');

export function PhoneVerificationScreen() {
  const navigation = useNavigation<ReceptionNavigation>();
  const { spacing } = useTheme();
  const { shake, offset } = useShake();
  const { receptionService } = getReceptionServices();
  const [{ phoneNumber = '', phoneCountryCode, phoneRegionCode, otpExpiresAt, verificationChannel }, refresh] =
    useReceptionFacts();
  const { countdown, waitUntil, endWait } = useResendCountdown(otpExpiresAt);
  const flow = useVerificationFlow({
    onError: shake,
    onCodeSpent: endWait,
    // Nothing before an accepted code is ever shown again.
    onAdmitted: (name) => navigation.reset({ index: 0, routes: [{ name }] }),
  });
  const { loadScreens } = useOnboardingHost();
  // The code takes a moment to arrive.
  useEffect(loadScreens, [loadScreens]);
  const [isSending, setSending] = useState(false);
  const { top } = useSafeAreaInsets();

  const goBack = () => {
    if (!flow.isBusy) navigation.goBack();
  };
  useScreenBackHandler({ onBack: goBack });

  const resend = async (channel: VerificationChannel) => {
    if (isSending || flow.isBusy) return;
    setSending(true);
    flow.showError(null);
    try {
      await receptionService.sendVerificationCode({ phoneNumber, phoneCountryCode, phoneRegionCode }, channel);
      flow.startOver();
      waitUntil(refresh().otpExpiresAt ?? 0);
      flow.inputRef.current?.focus();
    } catch (cause) {
      log.warn('No new code', {}, cause);
      flow.showError(errMessage(toAppError(cause)));
    }
    setSending(false);
  };

  const contactSupport = () =>
    openSupportEmail({ reason: 'verification-code', phone: phoneNumber }).catch(() => showInfoToast(SUPPORT_EMAIL));

  return (
    <AmberScreen>
      {/* Where the headers of the other screens have it. */}
      <View
        style={[
          styles.back,
          {
            marginTop: top ? spacing.sm : spacing.sm + spacing.md,
            marginBottom: spacing.xl,
          },
        ]}
      >
        <BackButton icon={{ color: INK }} disabled={flow.isBusy} onPress={goBack} />
      </View>
      <VerificationContent
        channel={isVerificationChannel(verificationChannel) ? verificationChannel : VerificationChannel.SMS}
        number={formatMobileNumberAdvanced(phoneNumber, true)}
        code={flow.code}
        isFocused={flow.isFocused}
        inputRef={flow.inputRef}
        shakeAnimation={offset}
        onChangeText={flow.handleChangeText}
        onFocus={flow.handleFocus}
        onBlur={flow.handleBlur}
        focusedStyle={{ borderColor: INK }}
        error={flow.error}
        hasError={flow.isCodeWrong}
        isBusy={flow.isBusy}
        onVerify={flow.isManual ? flow.submit : undefined}
        resend={{
          countdown,
          detectedApps: useDetectedApps(),
          isSending,
          disabled: flow.isBusy,
          onResendCode: resend,
          onContactSupport: contactSupport,
        }}
      />
      <View style={[styles.footer, { paddingVertical: spacing.xl }]}>
        <LegalLinks />
      </View>
    </AmberScreen>
  );
}

/** What onboarding knew when the screen opened, and again after a new code. */
function useReceptionFacts() {
  const { receptionService } = getReceptionServices();
  const [facts, setFacts] = useState(() => receptionService.getState());
  const refresh = () => {
    const next = receptionService.getState();
    setFacts(next);
    return next;
  };
  return [facts, refresh] as const;
}

const styles = StyleSheet.create({
  back: { alignItems: 'flex-start' },
  footer: { marginTop: 'auto' },
});
