/** The form of a newcomer who comes without a card. */
import { useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import AppLogo from '@/shared/ui/logo/AppLogo';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ProfileFooter } from './ProfileFooter';
import { buildReceptionForm } from './receptionForm';
import { useProfileSave } from './useProfileSave';
import { useStoredAnswers } from './useStoredAnswers';

export function DiscoveryProfile() {
  const { t, currentLanguage } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const form = useRef<FormHandle>(null);
  const { isBusy, save } = useProfileSave(form);
  const definition = useMemo(() => buildReceptionForm(null, currentLanguage), [currentLanguage]);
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
      <ProfileFooter isBusy={isBusy} background={colors.background.primary} onPress={save} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1 },
  column: { width: '100%', maxWidth: 480, alignSelf: 'center' },
  heading: { alignItems: 'center' },
  centred: { textAlign: 'center' },
});
