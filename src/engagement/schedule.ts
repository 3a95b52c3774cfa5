import { appState } from '@/platform/appState';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { EngageService } from './engageService';

const EVERY_MS = 300_000;
/** Who comes back sees first where they were. */
const AFTER_RETURN_MS = 500;

/** Looks for engagements for as long as there are screens: now and then, and when the person comes back. */
export function keepLooking(service: EngageService): () => void {
  const end = service.signalPartyReady(() => ModalManager.isCovering());
  const look = (): void => {
    // Behind a question of the system's own nobody would see it come.
    if (appState.current === 'active') void service.nextEngage();
  };
  let returning: ReturnType<typeof setTimeout> | undefined;
  const interval = setInterval(look, EVERY_MS);
  const release = appState.watch((phase) => {
    clearTimeout(returning);
    if (phase === 'active') returning = setTimeout(look, AFTER_RETURN_MS);
  });
  return () => {
    clearTimeout(returning);
    clearInterval(interval);
    release();
    end();
  };
}
