/**
 * Onboarding's screens behind the code, which the first screen doesn't wait for. One whose code is
 * there already is drawn at once: React's `lazy` would show the bare ground for a moment first.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { toAppError } from '@/core/errors/appError';

type Late = typeof import('../later');

let loaded: Late | null = null;
const followers = new Set<() => void>();

export async function loadScreens(): Promise<Late> {
  loaded = await import('../later');
  for (const tell of followers) tell();
  return loaded;
}

function useLateScreens(): Late | null {
  const [late, setLate] = useState(loaded);
  const [failure, setFailure] = useState<Error | null>(null);
  useEffect(() => {
    if (!late) loadScreens().then(setLate, (cause: unknown) => setFailure(toAppError(cause)));
  }, [late]);
  if (failure) throw failure;
  return late;
}

export function ValueProposition() {
  const late = useLateScreens();
  return late && <late.ValuePropositionScreen />;
}

export function ProfileSetup() {
  const late = useLateScreens();
  return late && <late.ProfileSetupScreen />;
}

function follow(tell: () => void): () => void {
  followers.add(tell);
  return () => followers.delete(tell);
}
const getLoaded = () => loaded;

/** Nothing flies before these screens are there, so it comes with them and doesn't fetch them itself. */
export function LateFlights() {
  const late = useSyncExternalStore(follow, getLoaded, getLoaded);
  return late && <late.Flights />;
}
