import type { Address } from '../address';
import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { Launches } from '../standIns/launches';
import { onReset } from '../standIns/resets';
import { openWith } from './intents';
import type { ExplainSettingsBy, Links } from './types';

const listeners = new Listeners<string>();
const launches = new Launches('link', listeners);
const openedLinks: string[] = [];
/** What a browser opens without an app of ours beside it. */
const OPEN_TO_ALL = ['http:', 'https:', 'mailto:', 'tel:', 'sms:'];
const OWN_SCHEME = 'orvik:';
const installedSchemes = new Set<string>();

let hasBrowserTabs = true;
let explainSettings: (() => void) | undefined;

const schemeOf = (url: string): string => url.slice(0, url.indexOf(':') + 1).toLowerCase();
const canOpen = (url: string): boolean => OPEN_TO_ALL.includes(schemeOf(url)) || installedSchemes.has(schemeOf(url));

/** An address of the app with a path is a link to it: "/card/to?id=1" is "orvik://card/to?id=1". */
function readAddress(): string | null {
  if (!inBrowser || /^\/(index\.html)?$/.test(location.pathname)) return null;
  return `orvik:/${location.pathname}${location.search}`;
}

async function openPlain(url: Address): Promise<void> {
  // The phone hands them back to the app.
  if (schemeOf(url) === OWN_SCHEME) return launches.tell(url);
  if (!canOpen(url)) throw new Error(`No app opens ${schemeOf(url)}`);
  openedLinks.push(url);
  if (inBrowser) window.open(url, '_blank', 'noopener');
}

const open = (url: Address): Promise<void> => openWith(openPlain, url);

export const links: Links = {
  canOpen: async (url) => canOpen(url),
  open,
  openTab: async (url) => {
    if (!hasBrowserTabs) throw new Error('No browser opens tabs over the app');
    await open(url);
  },
  openAppSettings: async () => {
    openedLinks.push('app-settings:');
    if (inBrowser) explainSettings?.();
  },
  hasSystemSettings: !inBrowser,
  sendIntent: async (action) => {
    if (inBrowser) throw new Error('No page opens settings');
    openedLinks.push(`intent:${action}`);
  },
  initialUrl: async () => launches.read() ?? readAddress(),
  forgetInitialUrl: () => {
    if (readAddress()) history.replaceState(history.state, '', '/');
  },
  watch: listeners.add,
};

export const explainSettingsBy: ExplainSettingsBy = (explain) => {
  explainSettings = explain;
};

export const linkControls = {
  /** Everything that the app opened outside itself, settings pages included. */
  openedLinks: openedLinks as readonly string[],
  /** A link to the app is tapped elsewhere. While nobody listens, it counts as the one that started the app. */
  openLink: (url: string): void => launches.tell(url),
  /** The phone's browser opens pages only by itself, not over the app. */
  withoutBrowserTabs(): void {
    hasBrowserTabs = false;
  },
  /** Installs an app that opens links of this scheme ("whatsapp:"). */
  installScheme(scheme: string): void {
    installedSchemes.add(schemeOf(scheme));
  },
};

onReset(() => {
  openedLinks.length = 0;
  installedSchemes.clear();
  hasBrowserTabs = true;
});
