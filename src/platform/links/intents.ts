/**
 * Links in the words of Android's browsers: "intent://send?to=1#Intent;scheme=chat;package=…;end" is
 * "chat://send?to=1", and may say which page stands in for an app that is not there.
 */
import { type Address, readAddress } from '../address';

const PREFIX = 'intent:';
const SETTINGS = '#Intent;';

function readIntent(url: Address): { readonly link?: Address; readonly fallback?: Address } {
  const at = url.indexOf(SETTINGS);
  if (at < 0) return {};
  const settings = new Map(
    url
      .slice(at + SETTINGS.length)
      .split(';')
      .map((setting) => {
        const [name = '', ...value] = setting.split('=');
        return [name, value.join('=')] as const;
      }),
  );
  const scheme = settings.get('scheme');
  const page = decodeURIComponent(settings.get('S.browser_fallback_url') ?? '');
  return {
    link: scheme ? readAddress(`${scheme}:${url.slice(PREFIX.length, at)}`) : undefined,
    fallback: /^https?:/i.test(page) ? readAddress(page) : undefined,
  };
}

/** Opens any link by what the system offers for plain ones. */
export async function openWith(open: (url: Address) => Promise<unknown>, url: Address): Promise<void> {
  if (!url.startsWith(PREFIX)) {
    await open(url);
    return;
  }
  const { link, fallback } = readIntent(url);
  try {
    if (!link) throw new Error('The link names no app');
    await open(link);
  } catch (cause) {
    if (!fallback) throw cause;
    await open(fallback);
  }
}
