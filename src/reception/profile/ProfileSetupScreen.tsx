/** The last step of onboarding for somebody new: who they are. */
import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getProfilePrefillData } from '@/cards/cardFormState';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getReceptionServices } from '@/core/services';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import AppLogo from '@/shared/ui/logo/AppLogo';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useOnboardingHost } from '../host';
import { ReceptionStep } from '../state/steps';
import { buildReceptionForm } from './receptionForm';
import { useProfileSave } from './useProfileSave';

export function ProfileSetupScreen() {
  const { t, currentLanguage } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const form = useRef<FormHandle>(null);
  const { isBusy, save } = useProfileSave(form);
  const definition = useMemo(() => buildReceptionForm(currentLanguage), [currentLanguage]);
  useArrival();
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <FormScrollView
        contentContainerStyle={[
          styles.content,
          { paddingTop: (top || spacing.md) + spacing.xl, paddingHorizontal: spacing.xl, paddingBottom: spacing.xxl },
        ]}
      >
        <View style={[styles.column, { gap: spacing.xl }]}>
          <View style={[styles.heading, { gap: spacing.sm }]}>
            <View accessible={false} aria-hidden>
              <AppLogo size={size.m80} />
            </View>
            <OrvikText size="heading4" accessibilityRole="header" style={styles.centred}>
              {t('reception.profile.title')}
            </OrvikText>
            <OrvikText size="body2" color="secondary" style={styles.centred}>
              {t('reception.profile.description')}
            </OrvikText>
          </View>
          <Form definition={definition} defaultValues={useStoredAnswers()} formRef={form} />
          <OrvikText size="caption2" color="secondary" style={styles.centred}>
            {t('reception.profile.privacy')}
          </OrvikText>
        </View>
      </FormScrollView>
      <View
        style={[
          styles.footer,
          { backgroundColor: colors.background.primary, padding: spacing.xl, paddingTop: spacing.md },
          { paddingBottom: (bottom || spacing.md) + spacing.md },
        ]}
      >
        <OrvikButton
          size="lg"
          title={t('reception.profile.submit')}
          loading={isBusy ? {} : null}
          onPress={save}
          style={styles.column}
        />
      </View>
    </View>
  );
}

/** Whoever was interrupted after saving finds the answers; the number is always the proved one. */
function useStoredAnswers() {
  return useMemo(() => {
    const { personService, receptionService } = getReceptionServices();
    const mobile = receptionService.getState().phoneNumber;
    return { ...getProfilePrefillData(personService.getPerson()), mobile };
  }, []);
}

/** Also after a restart, when nothing has begun to start the signed-in mode yet. */
function useArrival(): void {
  const { startParty } = useOnboardingHost();
  useEffect(() => {
    const { receptionService } = getReceptionServices();
    if (receptionService.getState().currentStep === ReceptionStep.CARD_REVEAL) {
      receptionService.transitionToStep(ReceptionStep.PROFILE_SETUP);
    }
    void startParty();
  }, [startParty]);
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center' },
  column: { width: '100%', maxWidth: 480 },
  heading: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  footer: { alignItems: 'center' },
});
