/** The first screen that anybody sees: what the app is for, and one field to begin with. */

import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { usePasskeySignIn } from '../passkey/usePasskeySignIn';
import { AmberScreen, ERROR_INK, INK } from './AmberScreen';
import { Headline } from './Headline';
import { PhonePill } from './PhonePill';
import { ShippedCards } from './ShippedCards';
import { TiltGlow } from './TiltGlow';
import { usePhoneStep } from './usePhoneStep';

export function StartScreen() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { field, error, showError, isBusy, submit } = usePhoneStep();
  const passkey = usePasskeySignIn(showError);
  return (
    <AmberScreen backdrop={<TiltGlow />}>
      <Headline />
      <View style={{ marginBottom: spacing.xxl }}>
        <PhonePill {...field} onSubmit={submit} />
        <Announced words={error} style={{ minHeight: spacing.lg, justifyContent: 'center' }}>
          {error ? (
            <OrvikText size="body1" color={ERROR_INK} weight="600" style={[styles.error, { margin: spacing.sm }]}>
              {error}
            </OrvikText>
          ) : null}
        </Announced>
        <OrvikButton
          size="lg"
          color="primary"
          title={t('buttons.continue')}
          loading={isBusy ? {} : null}
          disabled={passkey.isBusy}
          onPress={submit}
        />
        {passkey.isOffered ? (
          <OrvikButton
            variant="clear"
            title={t('reception.start.passkey')}
            titleStyle={{ color: INK }}
            icon={{ name: 'fingerprint', color: INK }}
            loading={passkey.isBusy ? { color: INK } : null}
            disabled={isBusy}
            onPress={passkey.signIn}
            style={{ marginTop: spacing.sm }}
          />
        ) : null}
      </View>
      <ShippedCards />
    </AmberScreen>
  );
}

const styles = StyleSheet.create({ error: { textAlign: 'center' } });
