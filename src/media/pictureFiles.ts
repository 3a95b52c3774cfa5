/** What lies in the stores of the person's media, and for how long. */
import { getPartyServices } from '@/core/services';
import { files } from '@/platform/files';
import { imageCache } from '@/platform/imageCache';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { getUserImageManager, UserImageManager } from './storage/userImages';
import { BaseUserMediaStorage } from './storage/userMediaStorage';
import { MediaType } from './storage/vocabulary';

/** Somebody may still be at a form that is to keep it. */
const DAY_MS = 86_400_000;

/** What a card, the person or a waiting operation names, as one text: it holds the names of the files. */
async function readNamed(): Promise<string> {
  const { cardRepository, personService } = getPartyServices();
  const cards = await cardRepository.find();
  return JSON.stringify([
    cards.map(({ image }) => image),
    personService.getPerson()?.image,
    DeferredOperationsService.getPendingOperations().map(({ data }) => data),
  ]);
}

/**
 * Sends what waits for nobody else. Earlier versions have not noted which pictures cards and people send themselves,
 * and once one is sent its file goes.
 */
export async function sendLeftPictures(): Promise<number> {
  const named = await readNamed();
  return (await getUserImageManager()).uploadPendingImages(({ filename }) => !named.includes(filename));
}

/**
 * Deletes what is left of edits that led to nothing, and of pictures that the server has. One can wait for days until
 * it is uploaded: what is named stays. To be called when the records are up to date, for a new version may have
 * fetched them all anew.
 */
export async function clearLeftPictures(): Promise<void> {
  const named = await readNamed();
  const images = await getUserImageManager();
  const before = Date.now() - DAY_MS;
  for (const { id, filename, metadata, lastAccessed } of await images.getAllItems()) {
    // Whatever is read does not expire.
    if (named.includes(filename)) await images.getItem(id);
    else if (metadata?.isOfRecord && lastAccessed.getTime() < before) await images.deleteItem(id);
  }
  await images.performMaintenance();
  const videos = new BaseUserMediaStorage(MediaType.VIDEOS);
  await videos.initialize();
  await videos.performMaintenance();
}

/** Files of pictures, whether the store has a note of them or not. */
export async function deletePictures(...uris: readonly string[]): Promise<void> {
  const images = await getUserImageManager();
  const items = await images.getAllItems();
  const remove = (uri: string) => {
    const item = items.find(({ filename }) => uri.endsWith(`/${filename}`));
    return item ? images.deleteItem(item.id) : files.delete(uri);
  };
  await Promise.allSettled(uris.map(remove));
}

/** Also what the phone has kept of pictures behind links. */
export async function forgetPictures(): Promise<void> {
  UserImageManager.leave();
  const folders = [`${files.documentsPath}/media`, `${files.cachesPath}/media`, `${files.documentsPath}/pictures`];
  await Promise.all([...folders.map((folder) => files.delete(folder)), imageCache.clear()]);
}
