/** What a sheet shows of work that goes on without it. */
import { useSyncExternalStore } from 'react';

export class ShownState<View extends object> {
  private readonly listeners = new Set<() => void>();

  constructor(private view: View) {}

  readonly read = (): View => this.view;

  readonly follow = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  readonly change = (changes: Partial<View>): void => {
    this.view = { ...this.view, ...changes };
    for (const tell of this.listeners) tell();
  };
}

export const useShownState = <View extends object>({ follow, read }: Pick<ShownState<View>, 'follow' | 'read'>): View =>
  useSyncExternalStore(follow, read, read);
