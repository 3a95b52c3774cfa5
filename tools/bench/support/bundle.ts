/** Puts shipped code into one script, for a measurement that runs it by itself. */
import { start } from '../../run';

export async function bundle(entry: string, file: string): Promise<void> {
  let output = '';
  const { ended } = start({
    command: [
      'expo',
      'export:embed',
      '--platform',
      'web',
      '--dev',
      'false',
      '--entry-file',
      entry,
      '--bundle-output',
      file,
    ],
    onOutput: (text) => {
      output += text;
    },
  });
  if ((await ended) !== 0) throw new Error(output);
}
