/** The app's folders: what lies in them and how much room it takes. */
import { useCallback, useEffect, useReducer, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { reloadWalletPictures } from '@/cards/walletPictures';
import { useDebounced } from '@/core/util/useDebounced';
import { DB_PATH } from '@/data/database/databaseFile';
import { useUserImageStorage } from '@/media/useUserImageStorage';
import { readMessagesRoom } from '@/messages/pageCache';
import { databaseFiles } from '@/platform/database';
import { files } from '@/platform/files';
import { imageCache } from '@/platform/imageCache';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt, tell } from '../parts/acts';
import { formatBytes } from '../parts/formatBytes';
import { DebugList, Overview } from '../parts/frame';
import { useInnerBack } from '../parts/useInnerBack';
import { useLoaded } from '../parts/useLoaded';
import { getFileIcon, presentFileDetail } from './fileDetail';
import { canDelete, type FileEntry, listFolder, readPicturesRoom, searchFiles, shortPath } from './walk';

const TYPING_MS = 300;

async function readRoom() {
  const roots = await listFolder('');
  return {
    database: await databaseFiles.size(DB_PATH),
    messages: await readMessagesRoom(),
    pictures: await readPicturesRoom(),
    folders: roots.reduce((sum, { size }) => sum + size, 0),
  };
}

async function clearPictures(): Promise<void> {
  await imageCache.clear();
  reloadWalletPictures();
  tell('Image cache cleared', 'Memory + disk cache wiped. Next image load will be cold.');
}

/** What the query finds in all folders; undefined while it is blank or still looked for. */
function useSearch(query: string, deletions: number): readonly FileEntry[] | undefined {
  const [found, setFound] = useState<{ readonly query: string; readonly entries: readonly FileEntry[] }>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each deletion asks anew
  useEffect(() => {
    if (!query.trim()) return;
    const search = new AbortController();
    void searchFiles(query, search.signal).then((entries) => {
      if (!search.signal.aborted) setFound({ query, entries });
    });
    return () => search.abort();
  }, [query, deletions]);
  return found?.query === query ? found.entries : undefined;
}

export function FilesystemTab() {
  const [folder, setFolder] = useState('');
  const [query, setQuery] = useState('');
  const isSearching = query.trim() !== '';
  const [deletions, countDeletion] = useReducer((count: number) => count + 1, 0);
  const found = useSearch(useDebounced(query, TYPING_MS), deletions);
  const [listed, reload] = useLoaded(
    useCallback(async () => ({ folder, entries: await listFolder(folder) }), [folder]),
  );
  const shown = isSearching ? found : listed?.folder === folder ? listed.entries : undefined;

  const open = (path: string) => {
    setQuery('');
    setFolder(path);
  };
  const trail = trailOf(folder);
  useInnerBack(trail.length > 0, () => open(trail.at(-2) ?? ''));

  const remove = (entry: FileEntry) =>
    attempt(
      async () => {
        await files.delete(entry.path);
        countDeletion();
        await reload();
        tell('Deleted', `"${entry.name}" has been deleted`);
      },
      'Error',
      () => `Failed to delete "${entry.name}"`,
    );
  const present = async (entry: FileEntry) =>
    presentFileDetail({ ...entry, canDelete: await canDelete(entry) }, { onDelete: remove });

  return (
    <DebugList
      items={shown ?? []}
      keyOf={({ path }) => path}
      renderItem={(entry) => (
        <Row
          entry={entry}
          subtitle={isSearching ? shortPath(entry.path) : describe(entry)}
          onPress={() => (entry.isFolder ? open(entry.path) : void present(entry))}
          onLongPress={() => void present(entry)}
        />
      )}
      empty={shown ? (isSearching ? 'No files found' : 'Empty directory') : 'Loading...'}
      header={<Head trail={trail} query={query} onSearch={setQuery} onOpen={open} />}
    />
  );
}

/** The folders from a root to the one that is open. */
function trailOf(folder: string): string[] {
  const steps = folder.split('/');
  const depth = folder ? shortPath(folder).split('/').length : 0;
  return Array.from({ length: depth }, (_, place) => steps.slice(0, steps.length - depth + place + 1).join('/'));
}

const describe = ({ size, modifiedAt, isFolder }: FileEntry): string =>
  [formatBytes(size, 1), ...(modifiedAt && !isFolder ? [modifiedAt.toLocaleString()] : [])].join(' · ');

interface HeadProps {
  readonly trail: readonly string[];
  readonly query: string;
  readonly onSearch: (query: string) => void;
  readonly onOpen: (path: string) => void;
}

function Head({ trail, query, onSearch, onOpen }: HeadProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.md }}>
      <SearchBar value={query} onChangeText={onSearch} placeholder="Search files..." />
      {trail.length > 0 ? (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={{ gap: spacing.xs }}>
          {['', ...trail].map((path) => (
            <OrvikButton
              key={path}
              size="sm"
              variant="clear"
              color="secondary"
              title={path ? `› ${shortPath(path).split('/').at(-1)}` : 'Root'}
              onPress={() => onOpen(path)}
            />
          ))}
        </ScrollView>
      ) : (
        <Room />
      )}
    </View>
  );
}

function Room() {
  const { getStorageStats, performMaintenance } = useUserImageStorage({
    onError: ({ message }) => tell('Error', message),
  });
  const [room, refresh] = useLoaded(
    useCallback(async () => ({ ...(await readRoom()), own: await getStorageStats() }), [getStorageStats]),
  );
  const tidy = async () => {
    const { deletedCount, freedSpace } = await performMaintenance();
    tell('Own pictures', `${deletedCount} deleted, ${formatBytes(freedSpace, 1)} freed`);
    await refresh();
  };
  const clear = () =>
    attempt(
      () => clearPictures().then(refresh),
      'Error',
      () => 'Failed to clear the image cache.',
    );
  return (
    <Overview
      title="Room"
      stats={[
        { label: 'Database', value: room && formatBytes(room.database, 1) },
        { label: 'Messages', value: room && formatBytes(room.messages, 1) },
        { label: 'Pictures', value: room && formatBytes(room.pictures, 1) },
        {
          label: 'Own pictures',
          value: room?.own ? `${room.own.totalItems} · ${formatBytes(room.own.totalSize, 1)}` : undefined,
        },
        { label: 'Folders', value: room && formatBytes(room.folders, 1) },
      ]}
      actions={[
        { label: 'Refresh', run: refresh },
        { label: 'Clear image cache', run: clear },
        { label: 'Delete expired pictures', run: tidy },
      ]}
    />
  );
}

interface RowProps {
  readonly entry: FileEntry;
  readonly subtitle: string;
  readonly onPress: () => void;
  readonly onLongPress: () => void;
}

function Row({ entry, subtitle, onPress, onLongPress }: RowProps) {
  const { colors, borderRadius } = useTheme();
  return (
    <ListItem
      icon={{ ...getFileIcon(entry), color: entry.isFolder ? 'brand' : 'secondary' }}
      title={entry.name}
      subtitle={subtitle}
      chevronIcon={entry.isFolder ? undefined : null}
      onPress={onPress}
      touchableProps={{ onLongPress }}
      style={{ borderRadius: borderRadius.md, backgroundColor: colors.background.elevated }}
    />
  );
}
