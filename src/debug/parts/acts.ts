/** How the tabs ask, act and tell. All of it is for developers, and in English. */

import { clipboard } from '@/platform/clipboard';
import { shareFile } from '@/remote/transfer/fileOperations';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

export interface DebugAction {
  readonly label: string;
  readonly run: () => unknown;
}

export const tell = (title: string, message: string): void => void showSystemDialog({ title, message });

export async function confirm(title: string, message: string, action: string): Promise<boolean> {
  const buttons = [
    { title: 'Cancel', style: 'cancel' },
    { title: action, style: 'destructive' },
  ] as const;
  return (await showSystemDialog({ title, message, buttons })) === 1;
}

/** Tells of a failure instead of failing. */
export async function attempt(work: () => unknown, title: string, say: (cause: unknown) => string): Promise<void> {
  try {
    await work();
  } catch (cause) {
    tell(title, say(cause));
  }
}

/** Runs what is chosen once the sheet is gone, so that an alert or another sheet finds the screen free. */
export async function chooseAction(title: string, actions: readonly DebugAction[]): Promise<void> {
  const chosen = await showActionSheet({ title, options: actions.map(({ label }) => ({ label })) });
  await actions[chosen]?.run();
}

export const copyText = (text: string, told: string): Promise<void> =>
  attempt(
    async () => {
      await clipboard.write(text);
      tell('Copied', told);
    },
    'Error',
    () => 'Failed to copy',
  );

/** Offers a text as a file. */
export const shareTextFile = (fileName: string, contents: string, what = 'data'): Promise<void> =>
  attempt(
    () => shareFile({ contents, fileName }),
    'Share Error',
    () => `Failed to share ${what}`,
  );

/** The same, under a name that ends with the time. */
export const shareText = (name: string, contents: string, what?: string, kind: 'txt' | 'json' = 'txt'): Promise<void> =>
  shareTextFile(`${name}-${new Date().toISOString().replace(/[:.]/g, '-')}.${kind}`, contents, what);
