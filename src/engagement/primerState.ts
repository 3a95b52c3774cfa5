/** When people were last asked for a permission that they may not want to give: nobody likes to be asked twice a day. */
import { getPermissionCooldownHours } from '@/core/settings/baseSettings';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getField, parseJson } from '@/core/util/objects';

const HOUR_MS = 3_600_000;
/** Moments that a clock set wrong may have left are none. */
const EARLIEST = Date.UTC(2020, 0);
const LATEST = Date.UTC(2100, 0);

interface State {
  readonly completed: boolean;
  readonly lastDismissedAt: number | null;
}

class PrimerState {
  constructor(private readonly key: string) {}

  getState(): State {
    const stored = parseJson(this.store.getString(this.key) ?? '');
    const at = getField(stored, 'lastDismissedAt', 'number') ?? 0;
    return {
      completed: getField(stored, 'completed', 'flag') ?? false,
      lastDismissedAt: at >= EARLIEST && at <= LATEST ? at : null,
    };
  }

  isInCooldown(): boolean {
    return this.getState().completed || this.getRemainingCooldown() > 0;
  }

  shouldShowPrimer(): boolean {
    return !this.isInCooldown();
  }

  /** In milliseconds. */
  getRemainingCooldown(): number {
    const { completed, lastDismissedAt } = this.getState();
    if (completed || lastDismissedAt === null) return 0;
    return Math.max(0, lastDismissedAt + getPermissionCooldownHours() * HOUR_MS - Date.now());
  }

  recordDismissal(): void {
    this.change({ lastDismissedAt: Date.now() });
  }

  markCompleted(): void {
    this.change({ completed: true });
  }

  /** Who has allowed it and later took it back has said no just now. */
  resetForPermissionRevoked(): void {
    if (this.getState().completed) this.change({ completed: false, lastDismissedAt: Date.now() });
  }

  reset(): void {
    this.store.delete(this.key);
  }

  private get store() {
    return openStore(MMKV_INSTANCE_IDS.ENGAGEMENT);
  }

  private change(changes: Partial<State>): void {
    this.store.set(this.key, JSON.stringify({ ...this.getState(), ...changes }));
  }
}

export const primerStates = {
  notifications: new PrimerState('notification-primer-state'),
  location: new PrimerState('location-primer-state'),
};

/** The permissions that are explained before the system asks for them. */
export type Explained = keyof typeof primerStates;
