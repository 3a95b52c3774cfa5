import { AppState as SystemAppState } from 'react-native';
import type { AppPhase, AppState } from './types';

const PHASES: Record<string, AppPhase> = { active: 'active', inactive: 'inactive' };

const toPhase = (state: string | null): AppPhase => PHASES[state ?? ''] ?? 'background';

export const appState: AppState = {
  get current() {
    return toPhase(SystemAppState.currentState);
  },
  watch: (listener) => {
    const subscription = SystemAppState.addEventListener('change', (state) => listener(toPhase(state)));
    return () => subscription.remove();
  },
};
