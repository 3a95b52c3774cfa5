import { useMemo } from 'react';
import { View } from 'react-native';
import { parseJson } from '@/core/util/objects';
import { getSchema } from '@/data/database/schemas';
import { useRealm } from '@/data/hooks/live';
import type { Database, Stored } from '@/platform/database/types';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt } from '../parts/acts';
import { DebugList, InnerHead, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { extractTitleFromData } from '../parts/json';
import { useInnerBack } from '../parts/useInnerBack';
import { type AnyRecord, countMarks } from './search';
import { safeSerializeRealmObject } from './serialize';
import type { RealmViewer } from './useRealmViewer';
import { validateRealmObject } from './validation';

export function RecordList({ viewer }: { readonly viewer: RealmViewer }) {
  const { spacing } = useTheme();
  const { selectedSchema: type = '', all, totalCount, baseTotalCount, totalPages, debouncedFilter } = viewer;
  const close = () => viewer.selectSchema(null);
  useInnerBack(true, close);
  if (!type) return null;
  return (
    <DebugList
      items={viewer.objects}
      keyOf={(record) => keyOf(type, record)}
      renderItem={(record) => (
        <RecordRow record={record} type={type} searchTerm={debouncedFilter} onDeleted={viewer.refreshSchemas} />
      )}
      empty={baseTotalCount > 0 ? 'No record matches' : 'No records'}
      header={
        <View style={{ gap: spacing.md }}>
          <InnerHead
            title={type}
            backLabel="All types"
            note={totalCount === baseTotalCount ? totalCount : `${totalCount} of ${baseTotalCount}`}
            onClose={close}
          />
          <SearchBar
            value={viewer.queryFilter}
            onChangeText={viewer.setQueryFilter}
            placeholder="Search by name, brand, number, or any field..."
          />
          <Chips viewer={viewer} all={all} type={type} />
          {totalPages > 1 ? <Pages viewer={viewer} /> : null}
        </View>
      }
    />
  );
}

interface ChipsProps {
  readonly viewer: RealmViewer;
  readonly all: RealmViewer['all'];
  readonly type: string;
}

function Chips({ viewer, all, type }: ChipsProps) {
  const { spacing } = useTheme();
  const { marks, setMark, stateFilter, setStateFilter } = viewer;
  const counts = useMemo(() => countMarks(all, type), [all, type]);
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
      {counts.states.map(({ state, count }) => (
        <OrvikChip
          key={state}
          label={`${state} ${count}`}
          selected={stateFilter === state}
          onPress={() => setStateFilter(stateFilter === state ? null : state)}
        />
      ))}
      {counts.marks.map(({ mark, count }) => (
        <OrvikChip
          key={mark}
          label={`${mark} ${count}`}
          selected={marks.includes(mark)}
          onPress={() => setMark(mark)(!marks.includes(mark))}
        />
      ))}
    </View>
  );
}

function Pages({ viewer }: { readonly viewer: RealmViewer }) {
  const { spacing } = useTheme();
  const { currentPage, totalPages, hasPrevPage, hasNextPage, prevPage, nextPage } = viewer;
  return (
    <View style={[FLEX_ROW_CENTER, { justifyContent: 'space-between', gap: spacing.md }]}>
      <Step title="Previous" isPossible={hasPrevPage} onPress={prevPage} />
      <Note text={`Page ${currentPage + 1} of ${totalPages}`} />
      <Step title="Next" isPossible={hasNextPage} onPress={nextPage} />
    </View>
  );
}

interface StepProps {
  readonly title: string;
  readonly isPossible: boolean;
  readonly onPress: () => void;
}

const Step = ({ title, isPossible, onPress }: StepProps) => (
  <OrvikButton size="sm" variant="outline" color="secondary" title={title} disabled={!isPossible} onPress={onPress} />
);

const keyOf = (type: string, record: AnyRecord): string => String(record[getSchema(type)?.primaryKey ?? 'id']);

/** With its JSON texts opened: nobody reads them otherwise. */
function openTexts(record: AnyRecord, type: string): AnyRecord {
  const texts = (getSchema(type)?.stringified ?? []).map((name) => `_${name}`);
  const opened = texts.map((name) => [name, parseJson(record[name] as string | null) ?? record[name]]);
  return { ...record, ...Object.fromEntries(opened) };
}

/** Only here: nobody is told, and the server brings back what it has. */
function deleteRecord(database: Database, type: string, key: string): void {
  database.write(() => {
    const stored = database.objectForPrimaryKey(type, key);
    if (!stored) throw new Error('Object not found in database');
    database.delete(stored);
  });
}

/** Most of a person's records are told apart by the brand, whose name their card master has. */
function titleOf(record: AnyRecord, database: Database): string {
  const { masterId, displayName } = record;
  const master = typeof masterId === 'string' ? database.objectForPrimaryKey('CardMaster', masterId) : null;
  const names = [master?.name, displayName, extractTitleFromData(record)];
  return [...new Set(names.filter(Boolean))].slice(0, 2).join(' · ');
}

interface RecordRowProps {
  readonly record: Stored<AnyRecord>;
  readonly type: string;
  readonly searchTerm: string;
  /** The list of types counts its records. */
  readonly onDeleted: () => void;
}

function RecordRow({ record, type, searchTerm, onDeleted }: RecordRowProps) {
  const database = useRealm();
  const shown = useMemo(() => {
    if (!record.isValid()) return null;
    const plain = record.toJSON();
    return {
      key: keyOf(type, plain),
      title: titleOf(plain, database),
      data: safeSerializeRealmObject(openTexts(plain, type)),
      findings: validateRealmObject(plain, type, database).errors,
    };
  }, [database, record, type]);
  if (!shown) return null;
  const remove = () =>
    attempt(
      () => {
        deleteRecord(database, type, shown.key);
        onDeleted();
      },
      'Error',
      (cause) => `Failed to delete: ${cause instanceof Error ? cause.message : cause}`,
    );
  return (
    <JSONViewer
      title={shown.title}
      data={shown.data}
      findings={shown.findings}
      searchTerm={searchTerm}
      onDelete={remove}
    />
  );
}
