/**
 * What a widget leaves for the screen that is about to show its page. It doesn't travel with the
 * navigation request: brands' pages can make such requests, too, and a page that names a file of the
 * phone could read all others, and one that names a widget could speak for another brand.
 */
import type { AppletSource } from './AppletWebView';

export interface Launch {
  /** Whose bridge the page talks to. */
  readonly widgetId: string;
  readonly source: AppletSource;
  /** Fetches what the page lacks, and answers what to show then. */
  readonly renew: () => Promise<AppletSource>;
}

const LIFETIME_MS = 60_000;
const launches = new Map<string, { readonly launch: Launch; readonly timer: ReturnType<typeof setTimeout> }>();
let count = 0;

/** Returns the id under which the screen finds it. */
export function registerLaunch(launch: Launch): string {
  count += 1;
  const id = `${launch.widgetId}:${count}`;
  launches.set(id, { launch, timer: setTimeout(() => launches.delete(id), LIFETIME_MS) });
  return id;
}

/** Once. */
export function consumeLaunch(id: string): Launch | null {
  const entry = launches.get(id);
  clearTimeout(entry?.timer);
  launches.delete(id);
  return entry?.launch ?? null;
}
