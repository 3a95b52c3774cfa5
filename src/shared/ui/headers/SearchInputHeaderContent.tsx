/** The search field of a header: what is typed is told at once, letter by letter. */
import { type RefObject, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const TEXT_SIZE = 16;

interface SearchInputHeaderContentProps {
  readonly searchValue: string;
  readonly onSearchChange: (text: string) => void;
  readonly placeholder?: string;
  /** To focus the field when it comes up. */
  readonly searchInputRef?: RefObject<TextInput | null>;
  readonly autoFocus?: boolean;
  /** The keyboard's search key was pressed. */
  readonly onSubmit?: () => void;
}

export function SearchInputHeaderContent({
  searchValue,
  onSearchChange,
  placeholder,
  searchInputRef,
  autoFocus,
  onSubmit,
}: SearchInputHeaderContentProps) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const [isFocused, setFocused] = useState(false);
  const ownRef = useRef<TextInput>(null);
  const entry = searchInputRef ?? ownRef;
  const hint = placeholder ?? t('search.placeholder');

  const clear = () => {
    onSearchChange('');
    entry.current?.focus();
  };
  return (
    <View
      style={[
        styles.pill,
        { height: size.minHeight, gap: spacing.sm, paddingLeft: spacing.md, paddingRight: spacing.xs },
        { borderColor: isFocused ? colors.text.secondary : colors.border.primary },
      ]}
    >
      <OrvikIcon name="search" type="material" size="title1" color="tertiary" />
      <AdaptiveTextInput
        ref={entry}
        value={searchValue}
        onChangeText={onSearchChange}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        placeholder={hint}
        accessibilityLabel={hint}
        autoFocus={autoFocus}
        onSubmitEditing={onSubmit}
        inputMode="search"
        returnKeyType="search"
        autoCorrect={false}
        style={styles.entry}
      />
      {searchValue ? <CloseButton size={size.m24} accessibilityLabel={t('buttons.clear')} onPress={clear} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 999,
    borderWidth: StyleSheet.hairlineWidth,
  },
  entry: { flex: 1, minWidth: 0, fontSize: TEXT_SIZE },
});
