import type { CallGroup, CallName } from '@/core/settings/endpoints';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { generateId } from '@/core/util/ids';
import type { RemoteBody } from './api/types';
import type { RemoteService } from './service';
import { isVerdict } from './verdict';

interface Keys {
  get(request: string): string | undefined;
  set(request: string, key: string): unknown;
  delete(request: string): unknown;
}

const noteOf = (request: string): string => `unanswered_${request}`;
const store = () => openStore(MMKV_INSTANCE_IDS.DEFERRED_OPERATIONS);

/** For requests that a new start of the app repeats as well. They are forgotten when the person leaves the phone. */
export const KEPT_KEYS: Keys = {
  get: (request) => store().getString(noteOf(request)),
  set: (request, key) => store().set(noteOf(request), key),
  delete: (request) => store().delete(noteOf(request)),
};

/**
 * Asks for what must not be given twice. Until the server has decided, the same request is the same try, however
 * often the phone or the person repeats it.
 */
export class UnansweredRequests {
  constructor(
    private readonly remoteService: Pick<RemoteService, 'call'>,
    private readonly session?: AbortSignal,
    private readonly keys: Keys = new Map<string, string>(),
  ) {}

  async send<Group extends CallGroup>(group: Group, name: CallName<Group>, body: RemoteBody): Promise<unknown> {
    const request = JSON.stringify([group, name, body]);
    const idempotencyKey = this.keys.get(request) ?? generateId();
    this.keys.set(request, idempotencyKey);
    try {
      const reply = await this.remoteService.call(group, name, body, { idempotencyKey, signal: this.session });
      this.keys.delete(request);
      return reply;
    } catch (cause) {
      if (isVerdict(cause)) this.keys.delete(request);
      throw cause;
    }
  }
}
