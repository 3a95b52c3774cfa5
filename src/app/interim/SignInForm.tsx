/** Signs in with number and code in builds for development and tests; its words are for developers. */
import { useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { errMessage } from '@/core/errors/userMessage';
import { getReceptionServices } from '@/core/services';
import { fonts } from '@/platform/fonts';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { ForcedTheme, useLightTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_FAMILY } from '@/shared/ui/theme/theme';

export function SignInForm() {
  const { spacing } = useLightTheme();
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const [isCodeSent, setCodeSent] = useState(false);
  const [failure, setFailure] = useState('');
  const [isBusy, setBusy] = useState(false);

  const submit = async () => {
    if (isBusy) return;
    const { receptionService } = getReceptionServices();
    setFailure('');
    setBusy(true);
    try {
      if (isCodeSent) await receptionService.signIn(code);
      else await receptionService.sendVerificationCode(mobile);
      setCodeSent(true);
    } catch (cause) {
      setFailure(errMessage(cause));
    }
    setBusy(false);
  };

  const field = isCodeSent
    ? { key: 'code', label: 'One-time code', value: code, onChangeText: setCode, keyboardType: 'number-pad' as const }
    : {
        key: 'mobile',
        label: 'Mobile number',
        value: mobile,
        onChangeText: setMobile,
        keyboardType: 'phone-pad' as const,
      };
  const { key, label, ...input } = field;
  return (
    <ForcedTheme mode="light">
      <View style={{ gap: spacing.sm }}>
        <View style={[styles.line, { gap: spacing.sm }]}>
          <TextInput
            key={key}
            {...input}
            accessibilityLabel={label}
            placeholder={label}
            placeholderTextColor="#6B6B6B"
            onSubmitEditing={submit}
            style={styles.input}
          />
          <OrvikButton
            title={isCodeSent ? 'Sign in' : 'Send code'}
            color="primary"
            loading={isBusy ? {} : null}
            onPress={submit}
          />
        </View>
        {failure ? <OrvikText color="#8A1010">{failure}</OrvikText> : null}
      </View>
    </ForcedTheme>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  input: {
    flex: 1,
    minWidth: 0,
    height: 44,
    borderRadius: 22,
    paddingHorizontal: 18,
    fontFamily: fonts.styleName(FONT_FAMILY),
    fontSize: 16,
    backgroundColor: '#FFFFFF',
  },
});
