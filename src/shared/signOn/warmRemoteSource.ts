/** Opens the connection to a page that will probably be wanted, so that it then comes sooner. */
import { readAddress } from '@/platform/address';
import { clock } from '@/platform/clock';
import { sendHttp } from '@/platform/http';
import { NetworkMonitor } from '@/remote/network/networkMonitor';

const AGAIN_AFTER_MS = 60_000;
const LIMIT_MS = 5000;

/** By origin, until when it counts as connected. */
const warmUntil = new Map<string, number>();

export function warmRemoteSource(written: string): void {
  const url = readAddress(written);
  if (!url || !NetworkMonitor.isNetworkAvailable()) return;
  const { origin, protocol } = new URL(url);
  const now = Date.now();
  if (protocol !== 'https:' || (warmUntil.get(origin) ?? 0) > now) return;
  warmUntil.set(origin, now + AGAIN_AFTER_MS);
  clock.whenIdle(() => {
    // Nobody waits for the answer, and a failure shows when the page is opened.
    sendHttp({ method: 'HEAD', url, timeout: LIMIT_MS }).catch(() => undefined);
  });
}
