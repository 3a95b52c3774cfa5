/** The object database: every type with its records, which open to be found, read, checked and deleted one by one. */
import { View } from 'react-native';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { DebugList, EntryRow, Note, Overview } from '../parts/frame';
import { RecordList } from './RecordList';
import { RecordReport, RepositoryReport, SchemaReport } from './Reports';
import { type RealmViewer, type TypeEntry, useRealmViewer } from './useRealmViewer';

const SHOWN_FIELDS = 3;

function describeFields(fields: readonly string[]): string {
  const more = fields.length > SHOWN_FIELDS ? ` +${fields.length - SHOWN_FIELDS} more` : '';
  return `${fields.length} properties: ${fields.slice(0, SHOWN_FIELDS).join(', ')}${more}`;
}

export function RealmTab() {
  const viewer = useRealmViewer();
  return viewer.selectedSchema ? <RecordList viewer={viewer} /> : <TypeList viewer={viewer} />;
}

function TypeList({ viewer }: { readonly viewer: RealmViewer }) {
  const { spacing } = useTheme();
  const { schemas, stats, refreshSchemas, selectSchema } = viewer;
  const unsent = schemas.reduce((sum, entry) => sum + entry.unsent, 0);
  return (
    <DebugList
      items={schemas}
      keyOf={({ name }) => name}
      renderItem={(entry) => <TypeRow {...entry} onOpen={selectSchema} />}
      header={
        <View style={{ gap: spacing.md }}>
          <Overview
            title="Object database"
            stats={[
              { label: 'Types', value: stats.schemaCount },
              { label: 'Records', value: stats.totalObjects.toLocaleString() },
              { label: 'Unsent', value: unsent, variant: unsent > 0 ? 'warning' : 'default' },
            ]}
            actions={[{ label: 'Refresh', run: refreshSchemas }]}
          />
          <RepositoryReport />
          <SchemaReport />
          <RecordReport />
        </View>
      }
    />
  );
}

interface TypeRowProps extends TypeEntry {
  readonly onOpen: (type: string) => void;
}

function TypeRow({ name, properties, embedded, count, unsent, onOpen }: TypeRowProps) {
  const { spacing } = useTheme();
  return (
    <EntryRow isPlain={embedded} onPress={() => onOpen(name)}>
      <View style={[FLEX_ROW_CENTER, { justifyContent: 'space-between', gap: spacing.sm }]}>
        <OrvikText weight="600" color={count ? 'emphasis' : 'secondary'} style={{ flex: 1 }}>
          {name}
        </OrvikText>
        {unsent > 0 ? <Note color="warning" text={`${unsent} unsent`} /> : null}
        <OrvikText color={count ? 'info' : 'secondary'}>{embedded ? 'EMBEDDED' : count.toLocaleString()}</OrvikText>
      </View>
      <Note size="tip2" text={describeFields(properties)} />
    </EntryRow>
  );
}
