/**
 * Links reach the process from its first moment on, whoever is signed in. Each is handed on once: the one that
 * started the app to the first who follows links, and one that is tapped while nobody does to the next.
 */
import { links } from '@/platform/links';

type Follow = (url: string) => unknown;

let follow: Follow | null = null;
let waiting: Promise<string | null> = Promise.resolve(null);

/** At the start of the process. */
export function catchLinks(): () => void {
  waiting = links.initialUrl().catch(() => null);
  return links.watch((url) => {
    if (follow) follow(url);
    else waiting = Promise.resolve(url);
  });
}

/** The one that waits is taken; a page that is loaded anew doesn't find it again. */
export async function takeWaitingLink(): Promise<string | null> {
  const taken = waiting;
  waiting = Promise.resolve(null);
  const url = await taken;
  if (url) links.forgetInitialUrl();
  return url;
}

export function followLinks(next: Follow): () => void {
  follow = next;
  return () => {
    if (follow === next) follow = null;
  };
}
