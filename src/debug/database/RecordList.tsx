import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { parseJson } from '@/core/util/objects';
import { useDebounced } from '@/core/util/useDebounced';
import { getSchema } from '@/data/database/schemas';
import { useRealm, useRealmQuery } from '@/data/hooks/live';
import type { Database, Stored } from '@/platform/database/types';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt } from '../parts/acts';
import { DebugList, InnerHead, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { extractTitleFromData } from '../parts/json';
import { useInnerBack } from '../parts/useInnerBack';
import { type AnyRecord, countMarks, type Filters, type Mark, NO_FILTERS, newestFirst, searchRecords } from './search';
import { validateRealmObject } from './validation';

const PAGE = 100;
const TYPING_MS = 300;

interface RecordListProps {
  readonly type: string;
  readonly onClose: () => void;
}

/** Also those that screens don't follow, such as what is still to be sent. */
function useAllFields(type: string): string[] {
  return useMemo(() => Object.keys(getSchema(type)?.properties ?? {}), [type]);
}

export function RecordList({ type, onClose }: RecordListProps) {
  const { spacing } = useTheme();
  const database = useRealm();
  const [typed, setTyped] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  const [page, setPage] = useState(0);
  const text = useDebounced(typed, TYPING_MS);
  const fields = useAllFields(type);
  useInnerBack(true, onClose);

  const all = useRealmQuery<AnyRecord>(type, (records) => records, [], fields);
  const found = useRealmQuery<AnyRecord>(
    type,
    (records) => newestFirst(searchRecords(database, records, type, text, filters), type),
    [text, filters],
    fields,
  );
  const pages = Math.max(1, Math.ceil(found.length / PAGE));
  const shownPage = Math.min(page, pages - 1);
  const narrow = (next: Filters) => {
    setFilters(next);
    setPage(0);
  };

  return (
    <DebugList
      items={found.slice(shownPage * PAGE, (shownPage + 1) * PAGE)}
      keyOf={(record) => keyOf(type, record)}
      renderItem={(record) => <RecordRow record={record} type={type} searchTerm={text} />}
      empty={all.length > 0 ? 'No record matches' : 'No records'}
      header={
        <View style={{ gap: spacing.md }}>
          <InnerHead
            title={type}
            backLabel="All types"
            note={found.length === all.length ? all.length : `${found.length} of ${all.length}`}
            onClose={onClose}
          />
          <SearchInputHeaderContent
            searchValue={typed}
            onSearchChange={(next) => {
              setTyped(next);
              setPage(0);
            }}
            placeholder="Search by name, brand, number, or any field..."
          />
          <Chips counts={useMemo(() => countMarks(all, type), [all, type])} filters={filters} onChange={narrow} />
          {pages > 1 ? <Pages page={shownPage} pages={pages} onChange={setPage} /> : null}
        </View>
      }
    />
  );
}

interface ChipsProps {
  readonly counts: ReturnType<typeof countMarks>;
  readonly filters: Filters;
  readonly onChange: (filters: Filters) => void;
}

function Chips({ counts, filters, onChange }: ChipsProps) {
  const { spacing } = useTheme();
  const { marks, state: chosen } = filters;
  const toggle = (mark: Mark) =>
    onChange({ ...filters, marks: marks.includes(mark) ? marks.filter((other) => other !== mark) : [...marks, mark] });
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
      {counts.states.map(({ state, count }) => (
        <OrvikChip
          key={state}
          label={`${state} ${count}`}
          selected={chosen === state}
          onPress={() => onChange({ ...filters, state: chosen === state ? null : state })}
        />
      ))}
      {counts.marks.map(({ mark, count }) => (
        <OrvikChip key={mark} label={`${mark} ${count}`} selected={marks.includes(mark)} onPress={() => toggle(mark)} />
      ))}
    </View>
  );
}

interface PagesProps {
  readonly page: number;
  readonly pages: number;
  readonly onChange: (page: number) => void;
}

function Pages({ page, pages, onChange }: PagesProps) {
  const { spacing } = useTheme();
  const step = (title: string, to: number) => (
    <OrvikButton
      size="sm"
      variant="outline"
      color="secondary"
      title={title}
      disabled={to < 0 || to >= pages}
      onPress={() => onChange(to)}
    />
  );
  return (
    <View style={[FLEX_ROW_CENTER, { justifyContent: 'space-between', gap: spacing.md }]}>
      {step('Previous', page - 1)}
      <Note text={`Page ${page + 1} of ${pages}`} />
      {step('Next', page + 1)}
    </View>
  );
}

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
}

function RecordRow({ record, type, searchTerm }: RecordRowProps) {
  const database = useRealm();
  const shown = useMemo(() => {
    if (!record.isValid()) return null;
    const plain = record.toJSON();
    return {
      key: keyOf(type, plain),
      title: titleOf(plain, database),
      data: openTexts(plain, type),
      findings: validateRealmObject(plain, type, database),
    };
  }, [database, record, type]);
  if (!shown) return null;
  const remove = () =>
    attempt(
      () => deleteRecord(database, type, shown.key),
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
