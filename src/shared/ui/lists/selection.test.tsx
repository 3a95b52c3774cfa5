import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { draw } from '@/shared/ui/testing/draw';
import { EmptySelection, SelectionDataList } from './SelectionDataList';
import { SelectionListItem } from './SelectionListItem';
import { buildSectionedListData } from './selectionRows';

beforeAll(() => globalI18nManager.init());

const chosen = jest.fn();
const cleared = jest.fn();

function Fruit() {
  const [query, setQuery] = useState('');
  const matching = (names: readonly string[]) => names.filter((name) => name.toLowerCase().includes(query));
  return (
    <SelectionDataList
      data={buildSectionedListData([
        { key: 'near', title: 'From here', data: matching(['Apple', 'Pear']) },
        { key: 'far', title: 'From far away', data: matching(['Mango']) },
      ])}
      renderItem={(name, meta) => (
        <SelectionListItem meta={meta} title={name} isSelected={name === 'Pear'} onPress={() => chosen(name, meta)} />
      )}
      search={{ input: <SearchBar value={query} onChangeText={setQuery} onClear={cleared} />, placement: 'bottom' }}
      emptyComponent={<EmptySelection text="No such fruit" />}
    />
  );
}

it('lists choices in their sections, finds them, and says when there are none', () => {
  draw(<Fruit />);
  expect(screen.getAllByRole('header')).toHaveLength(2);
  expect(screen.getByRole('radio', { checked: true })).toHaveTextContent(/Pear/);
  expect(screen.queryByRole('button', { name: 'Clear' })).toBeNull();

  fireEvent.changeText(screen.getByPlaceholderText('Search'), 'man');
  expect(screen.getAllByRole('header')).toHaveLength(1);
  fireEvent.press(screen.getByRole('radio'));
  const alone = { isSectionStart: true, isSectionEnd: true, isLastSection: true, sectionIndex: 0 };
  expect(chosen).toHaveBeenCalledWith('Mango', expect.objectContaining(alone));

  fireEvent.changeText(screen.getByPlaceholderText('Search'), 'stone');
  expect(screen.getByText('No such fruit')).toBeTruthy();
  resetGlobalThrottle();
  fireEvent.press(screen.getByRole('button', { name: 'Clear' }));
  expect(cleared).toHaveBeenCalledTimes(1);
  expect(screen.getAllByRole('radio')).toHaveLength(3);
});
