/** For what should rest while the person does not look at the app. */
import { useEffect, useState } from 'react';
import { appState } from '@/platform/appState';

export function useIsAppActive(): boolean {
  const [isActive, setActive] = useState(appState.current === 'active');
  useEffect(() => appState.watch((phase) => setActive(phase === 'active')), []);
  return isActive;
}
