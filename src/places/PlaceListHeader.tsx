/** Above a list of places: how many there are, a switch that leaves only the open ones, and a search. */
import { memo, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { capitalized } from '@/core/util/text';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { ExpandableHeader } from '@/shared/ui/headers/ExpandableHeader';
import { Header } from '@/shared/ui/headers/Header';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { SearchBarHandle } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getCategoryLabel } from './placeFacts';

interface PlaceListHeaderProps {
  /** In place of what the places are called. */
  readonly title?: string;
  readonly totalCount?: number;
  readonly openCount?: number;
  readonly placeCategory?: string;
  readonly placePlural?: string;
  readonly openOnly?: boolean;
  /** Lists that show all places, open or not, have no switch. */
  readonly onToggleOpenOnly?: () => void;
  readonly onPressAdd?: () => void;
  readonly onPressClose: () => void;
  readonly showSearch?: boolean;
  readonly searchValue?: string;
  readonly onSearchChange?: (text: string) => void;
}

export const PlaceListHeader = memo(function PlaceListHeader({
  title,
  totalCount = 0,
  openCount = 0,
  placeCategory,
  placePlural,
  openOnly = false,
  onToggleOpenOnly,
  onPressAdd,
  onPressClose,
  showSearch = false,
  searchValue = '',
  onSearchChange,
}: PlaceListHeaderProps) {
  const { t } = useTranslation();
  // A list that is still narrowed down shows by what, and is searched on from there.
  const [isSearching, setSearching] = useState(searchValue !== '');
  const wasSearching = useRef(isSearching);
  const field = useRef<SearchBarHandle>(null);
  useEffect(() => {
    if (isSearching && !wasSearching.current) field.current?.focus();
    wasSearching.current = isSearching;
  }, [isSearching]);
  const endSearch = () => {
    onSearchChange?.('');
    setSearching(false);
  };
  const search =
    showSearch && onSearchChange ? (
      <ExpandableHeader isExpanded={isSearching} onCancel={endSearch}>
        <SearchInputHeaderContent
          searchInputRef={field}
          searchValue={searchValue}
          onSearchChange={onSearchChange}
          placeholder={t('places.search.placeholder')}
        />
      </ExpandableHeader>
    ) : null;

  const buttons = (
    <>
      {showSearch ? (
        <NavButton
          icon={{ name: 'search', type: 'material' }}
          accessibilityLabel={t('places.search.toggle')}
          onPress={() => setSearching(true)}
        />
      ) : null}
      {onPressAdd ? (
        <NavButton
          icon={{ name: 'add', type: 'material' }}
          accessibilityLabel={t('places.actions.add', { category: getCategoryLabel(1, placeCategory) })}
          onPress={onPressAdd}
        />
      ) : null}
    </>
  );
  // Some places are open and some are not, or the list is narrowed down already.
  const isSwitchUseful = openOnly || (openCount > 0 && openCount < totalCount);
  return (
    <Header
      kind="sheet"
      title={title ?? capitalized(getCategoryLabel(2, placeCategory, placePlural))}
      badge={title ? null : totalCount}
      action={buttons}
      overlay={search}
      onLeave={onPressClose}
    >
      {isSwitchUseful && onToggleOpenOnly ? (
        <OpenSwitch count={openCount} isOn={openOnly} onPress={onToggleOpenOnly} />
      ) : null}
    </Header>
  );
});

interface OpenSwitchProps {
  readonly count: number;
  readonly isOn: boolean;
  readonly onPress: () => void;
}

function OpenSwitch({ count, isOn, onPress }: OpenSwitchProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const label = t('places.header.open', { count });
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={listTexts(label, t('places.header.onlyOpen'))}
      aria-checked={isOn}
      onPress={onPress}
      style={[styles.switch, { minHeight: size.minHeight, marginHorizontal: spacing.xl, gap: spacing.sm }]}
    >
      <SwitchMark isOn={isOn} />
      <OrvikText>{label}</OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  switch: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
});
