import { readAddress } from '../files/index.web';
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import { DISMISSED, type ShareOut, type ShareRequest } from './types';

const sharedItems: ShareRequest[] = [];
let isDismissed = false;

async function toShareData({ url, message, title }: ShareRequest): Promise<ShareData> {
  if (!url?.startsWith('file://')) return { url, text: message, title };
  const content = await readAddress(url);
  return {
    files: [new File([content], url.slice(url.lastIndexOf('/') + 1), { type: content.type })],
    text: message,
    title,
  };
}

export const shareOut: ShareOut = async (request) => {
  if (isDismissed) throw new Error(DISMISSED);
  sharedItems.push(request);
  if (!inBrowser) return {};
  const data = await toShareData(request);
  if (navigator.canShare?.(data)) {
    await navigator.share(data).catch((cause) => {
      throw cause instanceof DOMException && cause.name === 'AbortError' ? new Error(DISMISSED) : cause;
    });
    return {};
  }
  await navigator.clipboard.writeText([data.text, data.url].filter(Boolean).join('\n'));
  return { message: 'clipboard' };
};

export const shareControls = {
  sharedItems: sharedItems as readonly ShareRequest[],
  dismissShares(): void {
    isDismissed = true;
  },
};

onReset(() => {
  sharedItems.length = 0;
  isDismissed = false;
});
