/** What developers are told of the signed-in mode's state: records are not part of it, and nothing is loaded into it. */
import { store } from './store';

const NOT_HERE = { count: 0, loading: false };
const RECORDS_ARE_ELSEWHERE = { realmIntegration: 'active' } as const;

export function getStoreStatistics() {
  const state = store.getState();
  return {
    timestamp: Date.now(),
    /** Characters of its JSON. */
    stateSize: JSON.stringify(state).length,
    architecture: 'direct-hooks-integration',
    slices: {
      cards: NOT_HERE,
      offers: NOT_HERE,
      person: { isLoaded: Boolean(state.personUI.selectedPersonId), loading: false },
    },
    persistence: { ...RECORDS_ARE_ELSEWHERE, mmkvPersistence: 'active' },
    performance: { ...RECORDS_ARE_ELSEWHERE, middlewareCount: 1, devToolsEnabled: false, persistenceEnabled: true },
  };
}
