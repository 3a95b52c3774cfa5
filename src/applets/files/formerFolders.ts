/**
 * Earlier versions have kept applets by names that brands choose, and shared files for all of them. Each program takes
 * over what came from its own site, so that nothing has to be fetched again where there is no network.
 */
import { cacheStorage } from '@/core/storage/stores';
import { originOf } from '@/core/util/url';
import { files } from '@/platform/files';
import type { AppletEnvelope } from '../appletEnvelope';
import { appletStorage } from './activeApplets';
import { getAppletFolder, getAppletStorageRoot, getResourcePath, originKey } from './paths';

const folders = ['applets', 'applet-updates', 'shared'].map((name) => `${getAppletStorageRoot()}/${name}`);

async function lay(from: string, to: string, way: 'move' | 'copy'): Promise<void> {
  if (!(await files.exists(from)) || (await files.exists(to))) return;
  await files.makeFolder(to.slice(0, to.lastIndexOf('/')));
  await files[way](from, to);
}

export async function takeOver({ key, body }: AppletEnvelope): Promise<void> {
  const [, name = ''] = key.split('/');
  const folder = getAppletFolder(key);
  const fingerprint = appletStorage.get(name);
  const [, page = ''] = fingerprint?.split('\n') ?? [];
  if (!fingerprint || !folder || !body.html || originOf(page) !== originOf(body.html)) return;
  for (const { uri, shared } of body.resources) {
    const to = shared ? getResourcePath({ uri, shared }, '', folder) : null;
    const from = to && `${getAppletStorageRoot()}${to.slice(to.indexOf('/shared/'))}`;
    if (!from || cacheStorage.getString(originKey(from)) !== uri) continue;
    await lay(from, to, 'copy');
    cacheStorage.set(originKey(to), uri);
  }
  await lay(`${folders[0]}/${name}`, folder, 'move');
  appletStorage.set(key, fingerprint);
  appletStorage.delete(name);
}

/** Once every program has what is its own. */
export const removeFormerFolders = (): Promise<unknown> => Promise.all(folders.map(files.delete));
