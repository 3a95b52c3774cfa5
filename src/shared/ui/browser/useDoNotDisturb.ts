import { useEffect } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';

/** Nothing pops up over a page that somebody reads or pays on. */
export function useDoNotDisturb(): void {
  useEffect(() => {
    store.dispatch(lock(DND_ALL));
    return () => {
      store.dispatch(release(DND_ALL));
      globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_ALL }, 'useDoNotDisturb');
    };
  }, []);
}
