/**
 * Small scripts that run in a brand's page before its own, so that it feels like a part of the app and
 * tells what it lacks. Each runs once for a document; their marks carry the app's name, so that no page
 * uses the same by chance.
 */

/** No grey flash under a finger, and no selected words on a button that is pressed for long. */
const CHROME_STYLE = `(() => {
  if (window.__orvikChromeStyle) return;
  window.__orvikChromeStyle = true;
  const style = document.createElement('style');
  style.setAttribute('data-orvik', 'chrome-suppress');
  style.textContent = '* { -webkit-tap-highlight-color: transparent; }' +
    'a, button, [role="button"] { -webkit-user-select: none; user-select: none; }';
  (document.head || document.documentElement).appendChild(style);
})();`;

/** Web views tear or freeze when a page fades into the next one. The last rule wins, so ours moves to the end. */
const applyOptOut = (delays: readonly number[]): string => `
  const apply = () => {
    try {
      const id = '__orvik_no_view_transition';
      const style = document.getElementById(id) || document.createElement('style');
      style.id = id;
      style.textContent = '@view-transition { navigation: none; }';
      (document.head || document.documentElement).appendChild(style);
    } catch {}
  };
  apply();
  for (const delay of ${JSON.stringify(delays)}) setTimeout(apply, delay);`;

const SKIP_TRANSITIONS = `(() => {
  if (window.__orvikSkipViewTransition) return;
  window.__orvikSkipViewTransition = true;
  ${applyOptOut([50, 300, 1000, 2500])}
  document.addEventListener('DOMContentLoaded', apply);
  for (const name of ['load', 'pageshow']) window.addEventListener(name, apply);
  const skip = (event) => { try { event.viewTransition && event.viewTransition.skipTransition(); } catch {} };
  for (const name of ['pageswap', 'pagereveal']) window.addEventListener(name, skip, true);
})();`;

/** For pages that the app has fetched itself: it wants to know when a file is missing. */
const ERROR_HOOK = `(() => {
  if (window.__orvikErrHook) return;
  window.__orvikErrHook = true;
  const post = (report) => {
    try { window.ReactNativeWebView.postMessage(JSON.stringify({ __appletError: true, ...report })); } catch {}
  };
  window.addEventListener('error', (event) => {
    const target = event.target || {};
    const url = target.src || target.href;
    if (url) post({ kind: 'resource', url: String(url), tag: String(target.tagName || '').toLowerCase() });
    else post({ kind: 'js', message: event.message || 'script error', src: event.filename, line: event.lineno });
  }, true);
  window.addEventListener('unhandledrejection', ({ reason }) => {
    post({ kind: 'promise', message: (reason && reason.message) || String(reason || 'unhandled rejection') });
  });
})();`;

export const scriptBeforeContent = (isLocal: boolean): string =>
  [CHROME_STYLE, SKIP_TRANSITIONS, ...(isLocal ? [ERROR_HOOK] : []), 'true;'].join('\n');

export const REASSERT_SCRIPT = `(() => {${applyOptOut([300, 1200])}})(); true;`;

/** As a tap on a link would, so that the page's history keeps where it was. */
export const leadTo = (url: string): string => `(() => {
  const link = document.createElement('a');
  link.href = ${JSON.stringify(url)};
  document.body.append(link);
  link.click();
  link.remove();
})(); true;`;
