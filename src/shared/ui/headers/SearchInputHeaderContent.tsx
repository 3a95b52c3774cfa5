/** The search field of a header, which may offer to search by a photo, too. */
import type { ReactNode, Ref } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { SearchBar, type SearchBarHandle } from '@/shared/ui/search/SearchBar';

interface SearchInputHeaderContentProps {
  readonly searchValue: string;
  readonly onSearchChange: (text: string) => void;
  readonly placeholder?: string;
  /** To focus the field when it comes up. */
  readonly searchInputRef?: Ref<SearchBarHandle>;
  readonly prefix?: ReactNode;
  readonly suffix?: ReactNode;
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
  prefix,
  suffix,
  onImageSearch,
  containerStyle,
  inputStyle,
  prefixStyle,
  suffixStyle,
}: SearchInputHeaderContentProps) {
  const { t } = useTranslation();
  const photo = onImageSearch ? (
    <NavButton
      variant="clear"
      icon={{ name: 'camera-outline', size: 'title1', color: 'tertiary' }}
      accessibilityLabel={t('search.byPhoto')}
      onPress={onImageSearch}
    />
  ) : null;
  return (
    <SearchBar
      ref={searchInputRef}
      value={searchValue}
      onChangeText={onSearchChange}
      placeholder={placeholder}
      prefix={prefix}
      suffix={suffix ?? photo}
      styles={{
        layoutWrapper: containerStyle,
        inputText: inputStyle,
        addonPrefix: prefixStyle,
        addonSuffix: suffixStyle,
      }}
    />
  );
}
