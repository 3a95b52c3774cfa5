/** The form of a newcomer who comes without a card. */
import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import { useSharedElementTarget } from '@/shared/ui/morph/useSharedElementTarget';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { ignoreLateTaps } from '@/shared/ui/primitives/tapGuard';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getProfileTop, LOGO_FLIGHT, PROFILE_LOGO_SIZE } from '../start/logoFlight';
import { ProfileFooter } from './ProfileFooter';
import { buildReceptionForm } from './receptionForm';
import { useAnswers } from './useAnswers';
import { useProfileSave } from './useProfileSave';

export function DiscoveryProfile() {
  const { t, currentLanguage } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const logo = useSharedElementTarget(LOGO_FLIGHT);
  const form = useRef<FormHandle>(null);
  useEffect(ignoreLateTaps, []);
  const { isBusy, save } = useProfileSave(form);
  const definition = useMemo(() => buildReceptionForm(null, currentLanguage), [currentLanguage]);
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <FormScrollView
        // With the keyboard, the last button covers the form's lower end.
        bottomOffset={size.m60 + spacing.xxl}
        contentContainerStyle={[
          styles.content,
          { paddingTop: getProfileTop(top), paddingHorizontal: spacing.xl, paddingBottom: spacing.xxl },
        ]}
      >
        <View style={[styles.column, { gap: spacing.sm }]}>
          <Animated.View ref={logo.ref} collapsable={false} aria-hidden style={[styles.logo, logo.targetAnimatedStyle]}>
            <AppLogo size={PROFILE_LOGO_SIZE} />
          </Animated.View>
          <Animated.View entering={FadeIn.duration(DURATION_STANDARD)} style={{ gap: spacing.xl }}>
            <View style={{ gap: spacing.sm }}>
              <OrvikText size="heading4" accessibilityRole="header" style={styles.centred}>
                {t('reception.profile.title')}
              </OrvikText>
              <OrvikText size="body2" color="secondary" style={styles.centred}>
                {t('reception.profile.description')}
              </OrvikText>
            </View>
            <Form
              definition={definition}
              defaultValues={useAnswers(form)}
              formRef={form}
              validationPlacement="inline"
            />
            <OrvikText size="caption2" color="secondary" style={styles.centred}>
              {t('reception.profile.privacy')}
            </OrvikText>
          </Animated.View>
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
  logo: { alignSelf: 'center' },
  centred: { textAlign: 'center' },
});
