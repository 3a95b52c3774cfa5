/** The pictures that people made or chose lie in one folder until nothing needs them any more. */
import { getPartyServices } from '@/core/services';
import { files } from '@/platform/files';
import { imageCache } from '@/platform/imageCache';
import { pictureMadeAt, picturesFolder } from '@/platform/pictureChooser/pictureFile';
import { DeferredOperationsService } from '@/remote/deferred/queue';

/** Somebody may still be at a form that is to keep it. */
const DAY_MS = 86_400_000;

/**
 * Deletes what is left of edits that led to nothing. A photo can wait for days until it is uploaded: what a card,
 * the person or a waiting operation names stays.
 */
export async function clearLeftPictures(): Promise<void> {
  const folder = picturesFolder(files);
  if (!(await files.exists(folder))) return;
  const names = await files.list(folder);
  const { cardRepository, personService } = getPartyServices();
  const cards = await cardRepository.find();
  const inUse = JSON.stringify([
    cards.map(({ image }) => image),
    personService.getPerson()?.image,
    DeferredOperationsService.getPendingOperations().map(({ data }) => data),
  ]);
  const before = Date.now() - DAY_MS;
  const left = names.filter((name) => pictureMadeAt(name) < before && !inUse.includes(name));
  await Promise.all(left.map((name) => files.delete(`${folder}/${name}`)));
}

/** Also what the phone has kept of pictures behind links. */
export async function forgetPictures(): Promise<void> {
  await Promise.all([files.delete(picturesFolder(files)), imageCache.clear()]);
}
