/** The person's new picture, on its way to the server. */
import { getPartyServices } from '@/core/services';
import { isRemoteUrl } from '@/core/util/url';
import { PictureUploads } from '@/media/pictureUploads';

const uploads = new PictureUploads('person_uploadimage');
const ME = {};

export const cancelPictureUpload = (): void => void uploads.cancel(ME);

export const queuePictureUpload = (original: string): void => uploads.queue(ME, { original });

export function resumePictureUpload(): void {
  const original = getPartyServices().personService.getPerson()?.image?.original;
  if (original && !isRemoteUrl(original) && !uploads.isWaiting(ME)) queuePictureUpload(original);
}
