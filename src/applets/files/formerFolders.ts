/**
 * Earlier versions have kept applets by names that brands choose, and shared files for all of them. Each program takes
 * over what came from its own site, so that there is something to open where there is no network. Anybody could write
 * into those folders: all of it is fetched anew at the next chance.
 */
import { cacheStorage } from '@/core/storage/stores';
import { withoutQuery } from '@/core/util/url';
import { files } from '@/platform/files';
import { layFile } from '@/remote/transfer/fileOperations';
import type { AppletEnvelope } from '../appletEnvelope';
import { appletStorage } from './activeApplets';
import { getAppletFolder, getAppletStorageRoot, getResourcePath, originKey } from './paths';

const folders = ['applets', 'applet-updates', 'shared'].map((name) => `${getAppletStorageRoot()}/${name}`);

/** The same page in any of its versions: brands can share a site. */
const pageOf = (address: string): string => withoutQuery(address).replace(/\/v?[\d.]+(?=\/)/gi, '');

export async function takeOver({ key, body }: AppletEnvelope): Promise<void> {
  const [, name = ''] = key.split('/');
  const folder = getAppletFolder(key);
  const fingerprint = appletStorage.get(name);
  const [, page = ''] = fingerprint?.split('\n') ?? [];
  if (!fingerprint || !folder || !body.html || pageOf(page) !== pageOf(body.html)) return;
  for (const { uri, shared } of body.resources) {
    const to = shared ? getResourcePath({ uri, shared }, '', folder) : null;
    const from = to && `${getAppletStorageRoot()}${to.slice(to.indexOf('/shared/'))}`;
    if (!from || cacheStorage.getString(originKey(from)) !== uri) continue;
    await layFile(from, to);
  }
  await layFile(`${folders[0]}/${name}`, folder, 'move');
  appletStorage.set(key, `${fingerprint}\nformer`);
  appletStorage.delete(name);
}

/** Once every program has what is its own. */
export const removeFormerFolders = (): Promise<unknown> => Promise.all(folders.map(files.delete));
