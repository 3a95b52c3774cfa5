import { useEffect } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DND_ALL, DND_READING, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';

const SOURCE = 'useDoNotDisturb';

/**
 * Nothing pops up over a page that somebody reads or pays on. Who only reads is led on by a tap on a link; one
 * who would lose something finishes first.
 */
export function useDoNotDisturb({ isReading = false, isHeld = true } = {}): void {
  useEffect(() => {
    if (!isHeld) return;
    const holds = isReading ? [DND_READING, DND_ALL] : [DND_ALL];
    for (const hold of holds) store.dispatch(lock(hold));
    return () => {
      for (const hold of holds) store.dispatch(release(hold));
      globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_ALL }, SOURCE);
    };
  }, [isReading, isHeld]);
}
