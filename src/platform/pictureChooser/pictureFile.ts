import type { Files } from '../files/types';

/** A path for a new picture, in a folder that is there. */
export async function newPicturePath(files: Files): Promise<string> {
  const folder = `${files.documentsPath}/pictures`;
  await files.makeFolder(folder);
  return `${folder}/${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}.jpg`;
}
