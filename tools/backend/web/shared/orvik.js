/**
 * Connects a page with the app around it: `$orvik.do(action, param)` asks and answers a promise,
 * `$orvik.on(name, listener)` hears what the app tells by itself. The page also learns where the
 * app keeps its bars and whether it is dark.
 */
(() => {
  const waiting = new Map();
  const listeners = new Map();
  let asked = 0;

  const settle = ({ id, data, error }) => {
    const request = waiting.get(id);
    waiting.delete(id);
    if (error) request?.reject(Object.assign(new Error(error.message), error));
    else request?.resolve(data);
  };

  window.$orvik = {
    do(action, param = {}) {
      const app = window.ReactNativeWebView;
      if (!app) return Promise.reject(new Error('Open this page in the app'));
      asked += 1;
      const id = String(asked);
      app.postMessage(JSON.stringify({ name: 'do', id, data: { action, param } }));
      return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }));
    },
    onMessage(message) {
      if (message.id) settle(message);
      else for (const listener of listeners.get(message.name) ?? []) listener(message.data);
    },
    on(name, listener) {
      listeners.set(name, [...(listeners.get(name) ?? []), listener]);
    },
  };

  const page = document.documentElement;
  page.dataset.waiting = '';
  const settleIn = ({ constants = {} }) => {
    const { THEME = {}, DEVICE = {}, LANGUAGE } = constants;
    if (THEME.scheme) page.dataset.scheme = THEME.scheme;
    if (LANGUAGE) page.dataset.language = LANGUAGE;
    page.style.setProperty('--top', `${DEVICE.MIN_TOP_SPACE ?? 0}px`);
    page.style.setProperty('--bottom', `${DEVICE.MIN_BOTTOM_SPACE ?? 0}px`);
  };
  const show = () => delete page.dataset.waiting;
  // Where the page is only looked at, nobody answers.
  setTimeout(show, 400);
  window.$orvik.do('constants').then(settleIn).then(show, show);
})();
