/**
 * The person's new picture waits for its upload in the queue of deferred operations. It is tried until it succeeds:
 * until then the picture is on this phone only.
 */
import { getPartyServices } from '@/core/services';
import { isRemoteUrl } from '@/core/util/url';
import { DeferredOperationsService } from '@/remote/deferred/queue';

const OPERATION = 'person_uploadimage';

export const cancelPictureUpload = (): void => void DeferredOperationsService.removeByType(OPERATION);

/** Takes the place of one that still waits. */
export function queuePictureUpload(original: string): void {
  cancelPictureUpload();
  DeferredOperationsService.add(OPERATION, { image: { original } }, { maxRetries: Number.MAX_SAFE_INTEGER });
}

/** For each start: the queue gives up what the server refuses, and loses what the phone could not store. */
export function resumePictureUpload(): void {
  const original = getPartyServices().personService.getPerson()?.image?.original;
  const isWaiting = DeferredOperationsService.getPendingOperations().some(({ operation }) => operation === OPERATION);
  if (original && !isRemoteUrl(original) && !isWaiting) queuePictureUpload(original);
}
