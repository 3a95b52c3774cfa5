/**
 * Tells the server what this phone has changed on messages: what was read, what a page has kept, what was deleted.
 *
 * What is left to tell stands in the record itself, so nothing is lost with the process, and what is sent is always
 * the newest state. One call at a time for each message: answers may overtake each other.
 */
import { toAppError } from '@/core/errors/appError';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import type { Message } from '@/data/records/message';
import { DEFERRED_OPERATIONS } from '@/remote/deferred/operations';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { RemoteService } from '@/remote/service';
import { isVerdictOnEarlier } from '@/remote/verdict';
import { type MessageRepositoryService, type ReportedField, statesOf } from '../messageRepository';

const log = logger('MessageService');
/** The queue gives up after as many refusals. Those that say that the request itself is wrong end it at once. */
const PATIENCE = 1000;
/** How servers refuse what they can't read. */
const MALFORMED: ReadonlySet<number | undefined> = new Set([400, 422]);

const REPORTS: { readonly [Field in ReportedField]: (message: Message) => PlainObject } = {
  when: ({ when }) => ({
    when: { ...(when?.seen && { seen: when.seen }), ...(when?.viewed && { viewed: when.viewed }) },
  }),
  // Another phone may have changed the rest.
  localStates: (message) => ({ localStates: statesOf(message), _delta: [...message._unsent] }),
  deletedAt: ({ deletedAt }) => ({ deletedAt }),
};

const isReported = (name: string): name is ReportedField => Object.hasOwn(REPORTS, name);

const reportOf = (message: Message): PlainObject =>
  Object.assign({}, ...message._unsent.filter(isReported).map((field) => REPORTS[field](message)));

export class MessageOutbox {
  private readonly running = new SharedRuns<void>();
  private hasEnded = false;

  constructor(
    private readonly messages: MessageRepositoryService,
    private readonly remoteService: Pick<RemoteService, 'call'>,
  ) {}

  /** At once, else as soon as the server can be reached. Never fails. */
  async deliver(id: string): Promise<void> {
    if (!NetworkMonitor.isNetworkAvailable()) return this.defer(id);
    try {
      await this.send(id);
    } catch (cause) {
      log.warn('updateRemote.deferred', { id }, cause);
      if (!this.hasEnded) this.defer(id);
    }
  }

  /** Fails when the server has not taken all of it. */
  send(id: string): Promise<void> {
    return this.running.run(id, () => this.sendAll(id));
  }

  /** What earlier runs of the app have left. */
  async deliverAll(): Promise<void> {
    const ids = (await this.messages.findUnsent()).map((message) => message.id);
    for (const id of ids) await this.deliver(id);
  }

  dispose(): void {
    this.hasEnded = true;
  }

  /** What the server doesn't want it will not want later either. */
  private async tell(id: string, { _delta, ...report }: PlainObject): Promise<void> {
    const send = (more: PlainObject) => this.remoteService.call('Message', 'update', { id, ...report, ...more });
    try {
      // Not every server knows the list of changes. One that takes no unknown field still gets what people have written.
      await send(_delta ? { _delta } : {}).catch((cause: unknown) => {
        if (!_delta || !MALFORMED.has(toAppError(cause).statusCode)) throw cause;
        return send({});
      });
    } catch (cause) {
      if (!isVerdictOnEarlier(cause)) throw cause;
      log.error('updateRemote.refused', { id }, cause);
    }
  }

  /** Once for each message: what is sent then is what stands in its record. */
  private defer(id: string): void {
    const { MESSAGE_UPDATE } = DEFERRED_OPERATIONS;
    DeferredOperationsService.removeBy(MESSAGE_UPDATE, ({ data }) => data.id === id);
    DeferredOperationsService.add(MESSAGE_UPDATE, { id }, { maxRetries: PATIENCE });
  }

  private async sendAll(id: string): Promise<void> {
    for (;;) {
      const message = await this.messages.findById(id, { includeSoftDeleted: true });
      if (this.hasEnded || !message || message._unsent.length === 0) return;
      const report = reportOf(message);
      const sent = JSON.stringify(report);
      const fields = message._unsent.filter(isReported);
      if (fields.length === 0) return;
      await this.tell(id, report);
      if (this.hasEnded) return;
      const now = await this.messages.findById(id, { includeSoftDeleted: true });
      // Changed while it was under way: the newer state follows at once.
      if (now && JSON.stringify(reportOf(now)) === sent) this.messages.settle(id, fields);
    }
  }
}
