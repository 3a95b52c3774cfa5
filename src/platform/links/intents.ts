/**
 * Links in the words of Android's browsers: "intent://send?to=1#Intent;scheme=chat;package=…;end" is
 * "chat://send?to=1", and may say which page stands in for an app that is not there.
 */
const PREFIX = 'intent:';
const SETTINGS = '#Intent;';

function readIntent(url: string): { readonly link?: string; readonly fallback?: string } {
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
    link: scheme && `${scheme}:${url.slice(PREFIX.length, at)}`,
    fallback: /^https?:/i.test(page) ? page : undefined,
  };
}

/** Opens any link by what the system offers for plain ones. */
export async function openWith(open: (url: string) => Promise<unknown>, url: string): Promise<void> {
  if (!url.toLowerCase().startsWith(PREFIX)) {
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
