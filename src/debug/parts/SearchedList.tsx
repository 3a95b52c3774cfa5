import { useState } from 'react';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { DebugList, EntryRow, Note } from './frame';

interface SearchedListProps<Item> {
  /** All of one kind, in the plural. */
  readonly what: string;
  readonly items: readonly Item[];
  readonly nameOf: (item: Item) => string;
  readonly noteOf: (item: Item) => string;
  readonly onChoose: (item: Item) => void;
}

/** One row for each, found by any words of its name and note. */
export function SearchedList<Item>({ what, items, nameOf, noteOf, onChoose }: SearchedListProps<Item>) {
  const [typed, setTyped] = useState('');
  const words = typed.toLowerCase().split(' ');
  const found = items.filter((item) => {
    const text = `${nameOf(item)} ${noteOf(item)}`.toLowerCase();
    return words.every((word) => text.includes(word));
  });
  return (
    <DebugList
      items={found}
      keyOf={nameOf}
      renderItem={(item) => (
        <EntryRow onPress={() => onChoose(item)}>
          <OrvikText weight="600">{nameOf(item)}</OrvikText>
          <Note text={noteOf(item)} />
        </EntryRow>
      )}
      empty={items.length > 0 ? `None of the ${what} matches` : undefined}
      header={<SearchBar value={typed} onChangeText={setTyped} placeholder={`Search ${items.length} ${what}...`} />}
    />
  );
}
