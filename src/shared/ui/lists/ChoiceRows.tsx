/** A few choices as one card of rows, in a sheet that has its own margins. */
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { SelectionListItem } from './SelectionListItem';

type Row = Omit<ComponentProps<typeof SelectionListItem>, 'meta' | 'styles'>;

const IN_SHEET = { row: { marginHorizontal: 0 } } as const;

export function ChoiceRows({ name, rows }: { readonly name?: string; readonly rows: readonly Row[] }) {
  const isChoice = rows.some(({ isSelected }) => isSelected !== undefined);
  return (
    <View role={isChoice ? 'radiogroup' : undefined} aria-label={name}>
      {Object.entries(rows).map(([place, row]) => (
        <SelectionListItem
          key={place}
          {...row}
          meta={{
            isSectionStart: place === '0',
            isSectionEnd: place === String(rows.length - 1),
            isLastSection: true,
          }}
          styles={IN_SHEET}
        />
      ))}
    </View>
  );
}
