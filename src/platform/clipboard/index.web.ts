import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { Clipboard } from './types';

/** What tests read and write; a page uses the browser's own. */
let copied = '';

export const clipboard: Clipboard = {
  async write(text) {
    copied = text;
    if (inBrowser) await navigator.clipboard.writeText(text);
  },
  read: async () => (inBrowser ? navigator.clipboard.readText().catch(() => '') : copied),
};

export const clipboardControls = {
  copiedText: (): string => copied,
  copy(text: string): void {
    copied = text;
  },
};

onReset(() => {
  copied = '';
});
