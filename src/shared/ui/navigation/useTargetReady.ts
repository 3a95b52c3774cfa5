import { useEffect } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

/** For a screen or a sheet that a link or a notification can lead to: with its first picture, whatever covers the way there ends. */
export function useTargetReady(key: string, targetType: 'widget' | 'overlay' = 'widget'): void {
  useEffect(() => {
    const target = { targetType, key };
    const frame = requestAnimationFrame(() =>
      globalEventEmitter.emit(Events.NAVIGATION_TARGET_READY, target, 'useTargetReady'),
    );
    return () => cancelAnimationFrame(frame);
  }, [key, targetType]);
}
