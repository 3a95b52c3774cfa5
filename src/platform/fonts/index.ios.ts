import { bundleDirectory } from 'expo-file-system/legacy';
import { files } from '../files';
import type { Fonts } from './types';

const folder = `${files.cachesPath}/fonts`;

export const fonts: Fonts = {
  /** The build has put them into the app, which text can use but no page can read. */
  async load() {
    const bundle = bundleDirectory ?? '';
    const names = (await files.list(bundle)).filter((name) => name.endsWith('.ttf'));
    await files.makeFolder(folder);
    await Promise.all(names.map((name) => files.copy(bundle + name, `${folder}/${name}`)));
  },
  pagePath: `file://${folder}/`,
  styleName: (family) => family,
};
