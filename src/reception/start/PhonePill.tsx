/** The phone field of the first screen: one white pill, with the country inside it. */
import { type Ref, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getPreferredCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { getReceptionServices } from '@/core/services';
import { IntlTelInput, type PhoneHandle } from '@/forms/inputs/phone/IntlTelInput';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { INK } from './AmberScreen';
import { useSmallWindow } from './useSmallWindow';

interface PhonePillProps {
  readonly ref: Ref<PhoneHandle>;
  /** Digits with the dial code. */
  readonly value: string;
  readonly hasError: boolean;
  readonly onChange: (digits: string) => void;
  readonly onSubmit: () => void;
}

export function PhonePill({ hasError, onSubmit, ...field }: PhonePillProps) {
  const { t } = useTranslation();
  const { spacing, size, colors, fontSize, isNarrow: isTiny } = useTheme();
  const { isNarrow } = useSmallWindow();
  const [isFocused, setFocused] = useState(false);
  const [inputConfigs] = useState(() => ({
    phoneConfig: {
      // The one chosen before the app was closed.
      initialCountry: getReceptionServices().receptionService.getPreferences().lastSelectedCountry ?? undefined,
      preferredCountries: getPreferredCountries(getHomeCountry()),
    },
  }));
  return (
    <View
      style={[
        styles.pill,
        {
          minHeight: size.m60,
          paddingHorizontal: spacing.lg,
          paddingVertical: isTiny ? spacing.sm : 0,
          backgroundColor: colors.background.elevated,
        },
        isFocused && { borderColor: INK },
        hasError && { borderColor: colors.semantic.error.main },
      ]}
    >
      <IntlTelInput
        {...field}
        inputConfigs={inputConfigs}
        accessibilityLabel={t('reception.start.mobile')}
        placeholderTextColor="#6B6B6B"
        returnKeyType="go"
        onSubmitEditing={onSubmit}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        styles={{
          inputText: {
            fontSize: isNarrow ? fontSize.body2 : fontSize.title2,
            fontWeight: '700',
            minHeight: size.minHeight,
          },
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', borderRadius: 100, borderWidth: 2, borderColor: 'transparent' },
});
