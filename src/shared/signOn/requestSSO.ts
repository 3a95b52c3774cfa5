import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { SignOnRequest } from './events';
import { SIGN_ON_TIMEOUT_MS } from './SSOManager';

/** How long after the sign-on's own end its answer may take. */
const ANSWER_MS = 1000;

/** Has a widget's site signed in to; fails with the reason. One sign-on serves all widgets of a host. */
export function requestSSO(
  widgetId: string,
  bus: EventBus,
  request: Omit<SignOnRequest, 'widgetId'>,
  emitter = 'requestSSO',
): Promise<void> {
  return new Promise((resolve, reject) => {
    const settle = (failure?: string): void => {
      clearTimeout(guard);
      for (const release of releases) release();
      if (failure === undefined) resolve();
      else reject(new Error(failure));
    };
    const guard = setTimeout(() => settle('SSO no response'), (request.timeout ?? SIGN_ON_TIMEOUT_MS) + ANSWER_MS);
    // Before the request: a host that is signed in to answers while it is being published.
    const releases = [
      bus.on(Events.WIDGET_SSO_SUCCESS, (answer) => answer.widgetId === widgetId && settle()),
      bus.on(Events.WIDGET_SSO_TIMEOUT, (answer) => answer.widgetId === widgetId && settle('SSO timeout')),
      bus.on(Events.WIDGET_SSO_ERROR, ({ widgetId: failed, error }) => {
        if (failed === widgetId) settle(typeof error === 'string' ? error : 'SSO error');
      }),
    ];
    bus.emit(Events.WIDGET_SSO_WEBVIEW_OPEN, { ...request, widgetId }, emitter);
  });
}
