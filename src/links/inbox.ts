/**
 * Links reach the process from its first moment on, whoever is signed in. Each is handed on once: the one that
 * started the app to the first who follows links, and one that is tapped while nobody does to the next.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { links } from '@/platform/links';
import type { LinkOpener } from '@/shared/openLink';

type Follow = (url: string, opener?: LinkOpener) => unknown;

let follow: Follow | null = null;
let waiting: Promise<string | null> = Promise.resolve(null);
let isFromBeforeSignIn = false;

/** At the start of the process. */
export function catchLinks(): () => void {
  waiting = links.initialUrl().catch(() => null);
  const take: Follow = (url, opener) => {
    if (follow) follow(url, opener);
    else waiting = Promise.resolve(url);
  };
  const stops = [
    links.watch((url) => void take(url)),
    globalEventEmitter.on(Events.LINK_OPENED, ({ url, opener }) => void take(url, opener)),
    globalEventEmitter.on<string>(Events.RECEPTION_COMPLETED, () => {
      isFromBeforeSignIn = true;
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

/** The one that waits is taken; a page that is loaded anew doesn't find it again. */
export async function takeWaitingLink(): Promise<{ url: string; isFromBeforeSignIn: boolean } | null> {
  const [taken, isEarly] = [waiting, isFromBeforeSignIn];
  waiting = Promise.resolve(null);
  isFromBeforeSignIn = false;
  const url = await taken;
  if (!url) return null;
  links.forgetInitialUrl();
  return { url, isFromBeforeSignIn: isEarly };
}

export function followLinks(next: Follow): () => void {
  follow = next;
  return () => {
    if (follow === next) follow = null;
  };
}
