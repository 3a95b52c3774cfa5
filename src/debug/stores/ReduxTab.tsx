import { resetState as resetDnd } from '@/data/store/slices/dnd';
import { resetState as resetOfferUI } from '@/data/store/slices/offerUI';
import { resetState as resetPersonUI } from '@/data/store/slices/personUI';
import { getStoreStatistics } from '@/data/store/statistics';
import { useAppDispatch, useAppSelector } from '@/data/store/store';
import { confirm, shareText, tell } from '../parts/acts';
import { formatBytes } from '../parts/formatBytes';
import { DebugList, Overview } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { toJsonText } from '../parts/json';
import { useLoaded } from '../parts/useLoaded';

const SLICES = ['offerUI', 'personUI', 'app', 'auth', 'dnd', 'device'] as const;
const RESETS = { offerUI: resetOfferUI, personUI: resetPersonUI, dnd: resetDnd };

const readSize = (): number => getStoreStatistics().stateSize;

export function ReduxTab() {
  const state = useAppSelector((whole) => whole);
  const dispatch = useAppDispatch();
  // Not with each change: of a big state that would be felt.
  const [size, refresh] = useLoaded(readSize);

  const share = () =>
    shareText('redux-store', toJsonText(Object.fromEntries(SLICES.map((name) => [name, state[name]]))), 'Redux data');
  const reset = async () => {
    const warning =
      `${Object.keys(RESETS).join(', ')} will go back to their initial state. ` +
      'UI state will be cleared. This cannot be undone!';
    if (!(await confirm('Reset Redux Store', warning, 'Reset Store'))) return;
    for (const resetState of Object.values(RESETS)) dispatch(resetState());
    await refresh();
    const names = Object.keys(RESETS);
    const kept = SLICES.filter((name) => !names.includes(name));
    tell(
      'Reset Complete',
      [
        `Successfully reset ${names.length} out of ${SLICES.length} slices to their initial state.`,
        '',
        `✅ Reset: ${names.join(', ')}`,
        `⚠️ Preserved: ${kept.join(', ')}`,
        '',
        'Note: Reset slices may still show data if their initial state contains default values.',
      ].join('\n'),
    );
  };

  return (
    <DebugList
      items={SLICES}
      keyOf={(name) => name}
      renderItem={(name) => <JSONViewer data={state[name]} title={`${name} slice`} />}
      header={
        <Overview
          title="Redux Store Overview"
          stats={[
            { label: 'Slices', value: SLICES.length },
            { label: 'Total Size', value: size === undefined ? undefined : formatBytes(size) },
            { label: 'Data Type', value: 'UI' },
          ]}
          actions={[
            { label: 'Refresh', run: refresh },
            { label: 'Share Data', run: share },
            { label: 'Reset Store', run: reset },
          ]}
        />
      }
    />
  );
}
