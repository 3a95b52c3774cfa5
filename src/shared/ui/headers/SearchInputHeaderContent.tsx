/** The search field of a header: what is typed is told at once, letter by letter. */
import { type ReactNode, type RefObject, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type TextInput, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { NavButton } from '@/shared/ui/buttons/NavButton';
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
  /** In the place of the magnifying glass. */
  readonly prefix?: ReactNode;
  /** After the button that clears the field. */
  readonly suffix?: ReactNode;
  /** Offers to search by a photo. */
  readonly onImageSearch?: () => void;
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly inputStyle?: StyleProp<TextStyle>;
  readonly prefixStyle?: StyleProp<ViewStyle>;
  readonly suffixStyle?: StyleProp<ViewStyle>;
}

export function SearchInputHeaderContent({
  searchValue,
  onSearchChange,
  placeholder,
  searchInputRef,
  autoFocus,
  onSubmit,
  prefix = <OrvikIcon name="search" type="material" size="title1" color="tertiary" />,
  suffix,
  onImageSearch,
  containerStyle,
  inputStyle,
  prefixStyle,
  suffixStyle,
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
        containerStyle,
      ]}
    >
      <View style={prefixStyle}>{prefix}</View>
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
        style={[styles.entry, inputStyle]}
      />
      {searchValue ? <CloseButton size={size.m24} accessibilityLabel={t('buttons.clear')} onPress={clear} /> : null}
      {suffix || onImageSearch ? (
        <View style={suffixStyle}>
          {suffix ?? (
            <NavButton
              variant="clear"
              icon={{ name: 'photo_camera', type: 'material', size: 'title1', color: 'tertiary' }}
              accessibilityLabel={t('search.byPhoto')}
              onPress={onImageSearch}
            />
          )}
        </View>
      ) : null}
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
