import type { CallGroup, CallName } from '@/core/settings/endpoints';
import { generateId } from '@/core/util/ids';
import type { RemoteBody } from './api/types';
import type { RemoteService } from './service';
import { isVerdict } from './verdict';

/**
 * Asks for what must not be given twice. Until the server has decided, the same request is the same try, however
 * often the phone or the person repeats it.
 */
export class UnansweredRequests {
  private readonly keys = new Map<string, string>();

  constructor(
    private readonly remoteService: Pick<RemoteService, 'call'>,
    private readonly session?: AbortSignal,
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
