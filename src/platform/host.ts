/**
 * Where the browser's adapters run: in a page, or in plain Node (tests and tools). A page that
 * a test only imitates has no database and counts as Node.
 *
 * Node keeps everything in memory. With ORVIK_DATA_DIR set it keeps stored values in that
 * folder, so that a second process finds what the first one left.
 */
export const inBrowser = typeof document !== 'undefined' && typeof indexedDB !== 'undefined';

type NodeFileSystem = typeof import('node:fs');

/** Asked of the process and not imported, because the browser's bundle has no such module. */
export function nodeFileSystem(): NodeFileSystem | undefined {
  return globalThis.process?.getBuiltinModule?.('node:fs');
}

/** Small text files of the data folder; null in browsers and without the setting. */
export function dataFolder(): { read(name: string): string | null; write(name: string, text: string): void } | null {
  const root = inBrowser ? undefined : globalThis.process?.env?.ORVIK_DATA_DIR;
  const fs = root ? nodeFileSystem() : undefined;
  if (!root || !fs) return null;
  return {
    read: (name) => (fs.existsSync(`${root}/${name}`) ? fs.readFileSync(`${root}/${name}`, 'utf8') : null),
    write: (name, text) => {
      fs.mkdirSync(root, { recursive: true });
      fs.writeFileSync(`${root}/${name}.new`, text);
      fs.renameSync(`${root}/${name}.new`, `${root}/${name}`);
    },
  };
}
