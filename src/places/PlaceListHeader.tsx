/** Above a list of places: how many there are, a switch that leaves only the open ones, and a search. */
import { memo, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { capitalized } from '@/core/util/text';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getCategoryLabel } from './placeFacts';

interface PlaceListHeaderProps {
  /** In place of what the places are called. */
  readonly title?: string;
  readonly totalCount: number;
  readonly openCount: number;
  readonly placeCategory?: string;
  readonly placePlural?: string;
  readonly openOnly: boolean;
  readonly onToggleOpenOnly: () => void;
  readonly onPressAdd?: () => void;
  readonly onPressClose: () => void;
  readonly showSearch?: boolean;
  readonly searchValue?: string;
  readonly onSearchChange?: (text: string) => void;
}

export const PlaceListHeader = memo(function PlaceListHeader({
  title,
  totalCount,
  openCount,
  placeCategory,
  placePlural,
  openOnly,
  onToggleOpenOnly,
  onPressAdd,
  onPressClose,
  showSearch = false,
  searchValue = '',
  onSearchChange,
}: PlaceListHeaderProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [isSearching, setSearching] = useState(false);

  // A list that is still narrowed down shows by what.
  if (showSearch && onSearchChange && (isSearching || searchValue)) {
    const endSearch = () => {
      onSearchChange('');
      setSearching(false);
    };
    return (
      <View style={[styles.search, { paddingHorizontal: spacing.xl, paddingBottom: spacing.sm, gap: spacing.sm }]}>
        <View style={styles.fill}>
          <SearchBar
            autoFocus
            value={searchValue}
            onChangeText={onSearchChange}
            placeholder={t('places.search.placeholder')}
          />
        </View>
        <NavButton title={t('buttons.cancel')} onPress={endSearch} />
      </View>
    );
  }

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
      onLeave={onPressClose}
    >
      {isSwitchUseful ? <OpenSwitch count={openCount} isOn={openOnly} onPress={onToggleOpenOnly} /> : null}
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
  search: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  switch: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
});
