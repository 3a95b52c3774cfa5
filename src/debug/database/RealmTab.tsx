/** The object database: every type with its records, which open to be found, read, checked and deleted one by one. */
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { useRealm } from '@/data/hooks/live';
import type { Database } from '@/platform/database/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { DebugList, EntryRow, Note, Overview } from '../parts/frame';
import { useLoaded } from '../parts/useLoaded';
import { RecordList } from './RecordList';
import { countUnsent } from './search';

interface TypeEntry {
  readonly name: string;
  readonly fields: readonly string[];
  /** Absent for what lives inside other records. */
  readonly count?: number;
  readonly unsent: number;
}

const SHOWN_FIELDS = 3;

const readTypes = (database: Database): TypeEntry[] =>
  database.schema.map(({ name, embedded, properties }) => {
    const fields = Object.keys(properties);
    if (embedded) return { name, fields, unsent: 0 };
    const all = database.objects(name);
    return { name, fields, count: all.length, unsent: countUnsent(all, name) };
  });

function describeFields(fields: readonly string[]): string {
  const more = fields.length > SHOWN_FIELDS ? ` +${fields.length - SHOWN_FIELDS} more` : '';
  return `${fields.length} properties: ${fields.slice(0, SHOWN_FIELDS).join(', ')}${more}`;
}

export function RealmTab() {
  const [type, setType] = useState<string | null>(null);
  return type ? <RecordList type={type} onClose={() => setType(null)} /> : <TypeList onOpen={setType} />;
}

function TypeList({ onOpen }: { readonly onOpen: (type: string) => void }) {
  const database = useRealm();
  const [types = [], refresh] = useLoaded(useCallback(() => readTypes(database), [database]));
  const total = (field: 'count' | 'unsent') => types.reduce((sum, entry) => sum + (entry[field] ?? 0), 0);
  return (
    <DebugList
      items={types}
      keyOf={({ name }) => name}
      renderItem={(entry) => <TypeRow {...entry} onOpen={onOpen} />}
      header={
        <Overview
          title="Object database"
          stats={[
            { label: 'Types', value: types.filter(({ count }) => count !== undefined).length },
            { label: 'Records', value: total('count').toLocaleString() },
            { label: 'Unsent', value: total('unsent'), variant: total('unsent') > 0 ? 'warning' : undefined },
          ]}
          actions={[{ label: 'Refresh', run: refresh }]}
        />
      }
    />
  );
}

function TypeRow({ name, fields, count, unsent, onOpen }: TypeEntry & { readonly onOpen: (type: string) => void }) {
  const { spacing } = useTheme();
  const isEmbedded = count === undefined;
  return (
    <EntryRow isPlain={isEmbedded} onPress={() => onOpen(name)}>
      <View style={[FLEX_ROW_CENTER, { justifyContent: 'space-between', gap: spacing.sm }]}>
        <OrvikText weight="600" color={count ? 'emphasis' : 'secondary'} style={{ flex: 1 }}>
          {name}
        </OrvikText>
        {unsent > 0 ? <Note color="warning" text={`${unsent} unsent`} /> : null}
        <OrvikText color={count ? 'info' : 'secondary'}>{isEmbedded ? 'EMBEDDED' : count.toLocaleString()}</OrvikText>
      </View>
      <Note size="tip2" text={describeFields(fields)} />
    </EntryRow>
  );
}
