import { confirm, shareText, tell } from '../parts/acts';
import { formatBytes } from '../parts/formatBytes';
import { DebugList, Overview } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { toJsonText } from '../parts/json';
import { useLoaded } from '../parts/useLoaded';
import { clearKeyValueStores, exportKeyValueStores, readKeyValueStores } from './keyValueItems';

const RESET_ALL = 'This will permanently delete ALL MMKV data across all storage instances. This cannot be undone!';

export function MMKVTab() {
  const [found, refresh] = useLoaded(readKeyValueStores);
  const reset = async () => {
    if (!(await confirm('Reset All MMKV Storage', RESET_ALL, 'Reset All'))) return;
    clearKeyValueStores();
    await refresh();
    tell('Success', 'All MMKV storage has been cleared');
  };
  return (
    <DebugList
      items={found?.items ?? []}
      keyOf={({ title }) => title}
      renderItem={({ title, value, isGroup, remove }) => (
        <JSONViewer
          data={value}
          title={title}
          defaultExpanded={isGroup}
          onDelete={() => {
            remove();
            return refresh();
          }}
        />
      )}
      empty={found && 'No MMKV Data: all storage instances are empty'}
      header={
        <Overview
          title="MMKV Storage Overview"
          stats={[
            { label: 'Instances', value: found?.instances },
            { label: 'Total Keys', value: found?.keys },
            { label: 'Total Size', value: found && formatBytes(found.bytes) },
          ]}
          actions={[
            { label: 'Refresh', run: refresh },
            {
              label: 'Share Data',
              run: () => shareText('mmkv-storage', toJsonText(exportKeyValueStores()), 'MMKV data'),
            },
            { label: 'Reset All', run: reset },
          ]}
        />
      }
    />
  );
}
