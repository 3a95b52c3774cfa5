/** Above a list of places: how many there are, which a tap narrows down to the open ones, and a search. */
import { memo, type ReactElement, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getCategoryLabel } from './placeFacts';

interface PlaceListHeaderProps {
  /** In place of the count. */
  readonly title?: string | ReactElement;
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

  const count = (
    <OpenToggle
      total={t('places.header.count', {
        count: totalCount,
        category: getCategoryLabel(totalCount, placeCategory, placePlural),
      })}
      open={t('places.header.open', { count: openCount })}
      isUseful={openOnly || (openCount > 0 && openCount < totalCount)}
      isOn={openOnly}
      onPress={onToggleOpenOnly}
    />
  );
  const buttons = (
    <View style={[styles.buttons, { gap: spacing.sm }]}>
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
      <NavButton
        icon={{ name: 'close', type: 'material' }}
        accessibilityLabel={t('buttons.close')}
        onPress={onPressClose}
      />
    </View>
  );
  return <Header variant="bottomSheet" largeTitle title={title ?? count} leftButton={null} rightButton={buttons} />;
});

interface OpenToggleProps {
  readonly total: string;
  readonly open: string;
  /** Some places are open and some are not, or the list is narrowed down already. */
  readonly isUseful: boolean;
  readonly isOn: boolean;
  readonly onPress: () => void;
}

function OpenToggle({ total, open, isUseful, isOn, onPress }: OpenToggleProps) {
  const { t } = useTranslation();
  const { size } = useTheme();
  const isNarrowed = isUseful && isOn;
  const label = (
    <OrvikText
      size="heading1"
      color={isNarrowed ? 'info' : 'primary'}
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.6}
      accessibilityRole={isUseful ? undefined : 'header'}
      style={styles.shrinking}
    >
      {isNarrowed ? open : total}
    </OrvikText>
  );
  if (!isUseful) return label;
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={listTexts(isNarrowed ? open : total, t('places.header.onlyOpen'))}
      aria-checked={isOn}
      onPress={onPress}
      style={[styles.toggle, { minHeight: size.minHeight }]}
    >
      {label}
      <OrvikIcon
        name={isOn ? 'keyboard_arrow_up' : 'keyboard_arrow_down'}
        type="material"
        size="heading1"
        color={isNarrowed ? 'info' : 'secondary'}
        accessible={false}
        aria-hidden
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  search: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  buttons: { flexDirection: 'row' },
  toggle: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  shrinking: { flexShrink: 1 },
});
