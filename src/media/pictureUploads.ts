/**
 * Pictures that a card or the person shows, on their way to the server. Each waits in the queue of deferred operations
 * and is tried until that succeeds: until then it is on this phone only.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import type { DeferOptions } from '@/settings/deferredOperations';

type Options = Pick<DeferOptions, 'initialDelay' | 'maxRetries'>;

export class PictureUploads<Owner extends PlainObject> {
  constructor(private readonly operation: 'cards_uploadimage' | 'person_uploadimage') {}

  /** Returns how many there were. */
  cancel(owner: Owner): number {
    return DeferredOperationsService.removeBy(this.operation, ({ data }) => isOf(owner, data));
  }

  /** Takes the place of one that still waits. */
  queue(owner: Owner, image: PlainObject, { initialDelay, maxRetries = Number.MAX_SAFE_INTEGER }: Options = {}): void {
    this.cancel(owner);
    DeferredOperationsService.add(this.operation, { ...owner, image }, { initialDelay, maxRetries });
  }

  /** Asked at each start: the queue gives up what the server refuses, and loses what the phone could not store. */
  isWaiting(owner: Owner): boolean {
    return DeferredOperationsService.getPendingOperations().some(
      ({ operation, data }) => operation === this.operation && isOf(owner, data),
    );
  }
}

const isOf = (owner: PlainObject, data: unknown): boolean =>
  isObject(data) && Object.entries(owner).every(([name, value]) => data[name] === value);
