/**
 * The script that connects a page in the browser's stand-in of a web view with the app. It is kept
 * as text, because what the bundler makes of a function would not run outside the bundle.
 */
import { PAGE_CHANNEL } from './channel';

const SCRIPT = `((channel, key, stored) => {
  const { port1: port, port2: appPort } = new MessageChannel();
  parent.postMessage({ [channel]: key }, '*', [appPort]);
  const send = (news) => port.postMessage(news);
  window.ReactNativeWebView = { postMessage: (text) => send({ message: String(text) }) };

  const items = new Map(Object.entries(stored));
  const tellStore = () => send({ store: Object.fromEntries(items) });
  const storage = {
    getItem: (key) => items.get(String(key)) ?? null,
    setItem: (key, value) => { items.set(String(key), String(value)); tellStore(); },
    removeItem: (key) => { items.delete(String(key)); tellStore(); },
    clear: () => { items.clear(); tellStore(); },
    key: (index) => [...items.keys()][index] ?? null,
    get length() { return items.size; },
  };
  for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { value: storage });

  const tellScroll = () => {
    const { scrollTop, scrollHeight } = document.documentElement;
    send({ scroll: { offset: scrollTop, contentHeight: scrollHeight, viewHeight: innerHeight } });
  };
  addEventListener('scroll', tellScroll, { passive: true });
  addEventListener('resize', tellScroll);
  // A frame that isn't drawn yet has wrong lengths; this waits until it is.
  addEventListener('load', () => new ResizeObserver(tellScroll).observe(document.documentElement));

  port.onmessage = ({ data: code }) => {
    const script = document.createElement('script');
    script.textContent = code;
    document.documentElement.append(script);
    script.remove();
  };

  addEventListener('DOMContentLoaded', () => send({ title: document.title }));

  // What has the focus loses it as soon as something of the app covers the frame, and has it again afterwards.
  let focused = null;
  addEventListener('focusin', ({ target }) => { focused = target; });
  addEventListener('focus', () => {
    if (document.activeElement === document.body && focused?.isConnected) focused.focus({ preventScroll: true });
  });

  // The page comes first: it may have something of its own to close.
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) send({ escapes: true });
  });

  document.addEventListener('click', (event) => {
    const link = event.target.closest?.('a[href]');
    if (event.defaultPrevented || !link || link.getAttribute('href').startsWith('#')) return;
    if (link.protocol === 'javascript:') return;
    event.preventDefault();
    send({ goTo: link.href });
  });
  const submit = (form) => {
    const fields = [...new FormData(form)].map(([name, value]) => [name, String(value)]);
    // Such a frame has no address of its own for a form that names none.
    const action = form.getAttribute('action') ? form.action : document.baseURI;
    send({ goTo: action, [form.method === 'post' ? 'post' : 'query']: fields });
  };
  document.addEventListener('submit', (event) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    submit(event.target);
  });
  HTMLFormElement.prototype.submit = function () { submit(this); };
})`;

/** A text in it may hold anything: no part of it may end the script, or begin a comment that swallows the page. */
export const inScript = (value: unknown): string => JSON.stringify(value).replace(/</g, '\\u003c');

export const connectScript = (key: string, stored: Readonly<Record<string, string>>): string =>
  `${SCRIPT}(${[PAGE_CHANNEL, key, stored].map(inScript).join(', ')});`;
