/** Whether a newer version of the app is worth a word now. A forced update stays forced until the app is started anew. */
import type { EventBus, EventPayloads } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

const DISMISSED_VERSION = 'engage.update.dismissed.version';
const LAST_REMINDED = 'engage.update.last.reminded';
const QUIET_MS = 7 * 24 * 3_600_000;

export type UpdateCheck = EventPayloads[typeof Events.UPDATE_AVAILABLE];

const store = () => openStore(MMKV_INSTANCE_IDS.ENGAGEMENT);

/** The person has put it off. */
export function dismissUpdate(version: string): void {
  store().set(DISMISSED_VERSION, version);
  store().set(LAST_REMINDED, Date.now());
}

export class UpdateChecks {
  private check: UpdateCheck | null = null;
  private readonly release: () => void;

  constructor(eventEmitter: EventBus) {
    this.release = eventEmitter.on(Events.UPDATE_AVAILABLE, (check) => {
      if (!this.isForced || check.type === 'force') this.check = check;
    });
  }

  get isForced(): boolean {
    return this.check?.type === 'force';
  }

  /** What the person is to be told of now. */
  next(now = Date.now()): UpdateCheck | null {
    if (!this.check || this.isForced) return this.check;
    const isKnown = store().getString(DISMISSED_VERSION) === this.check.latest;
    return isKnown && now - (store().getNumber(LAST_REMINDED) ?? 0) < QUIET_MS ? null : this.check;
  }

  forgetDismissal(): void {
    for (const key of [DISMISSED_VERSION, LAST_REMINDED]) store().delete(key);
  }

  dispose(): void {
    this.release();
    this.check = null;
  }
}
