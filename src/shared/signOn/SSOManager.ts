/**
 * Decides when a sign-on has succeeded. Widgets of one host wait together: one page signs the
 * person in, one clock runs, and all of them get the same answer.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { SignOnRequest } from './events';
import { hostOf, isHostWarm, recordSSOSuccess } from './warmHosts';

export const SIGN_ON_TIMEOUT_MS = 10_000;

const log = logger('SSOManager');

interface Host {
  /** In the order in which they asked. */
  requests: SignOnRequest[];
  timer: ReturnType<typeof setTimeout>;
}

export const signOnHostOf = ({ successUri, uri }: Pick<SignOnRequest, 'successUri' | 'uri'>): string =>
  hostOf(successUri || uri);

/** The address itself, a path below it, or either with a query; never one that only begins with the same letters. */
export function urlMatches(url: string, address: string): boolean {
  const prefix = address.replace(/\/$/, '');
  return prefix !== '' && url.startsWith(prefix) && /^(?:$|[/?])/.test(url.slice(prefix.length));
}

export class SSOManager {
  private readonly hosts = new Map<string, Host>();

  /** False when the widget got its answer at once, so that no page is needed. */
  handleRequest(request: SignOnRequest): boolean {
    const { widgetId, timeout = SIGN_ON_TIMEOUT_MS } = request;
    const name = signOnHostOf(request);
    if (isHostWarm(name)) {
      this.answer(Events.WIDGET_SSO_SUCCESS, widgetId);
      return false;
    }
    const host = this.hosts.get(name) ?? {
      requests: [],
      timer: setTimeout(() => this.handleTimeout(name), timeout),
    };
    this.hosts.set(name, host);
    if (!host.requests.some((waiting) => waiting.widgetId === widgetId)) host.requests.push(request);
    return true;
  }

  /** To be told of pages that have loaded, never of one that failed: it would pass for the goal. */
  handleNavigationEvent(widgetId: string, url: string): void {
    for (const [name, { requests }] of this.hosts) {
      const request = requests.find((waiting) => waiting.widgetId === widgetId);
      if (request && (!request.successUri || urlMatches(url, request.successUri))) this.resolveSuccess(name);
    }
  }

  resolveSuccess(name: string): void {
    const requests = this.take(name);
    if (!requests) return;
    recordSSOSuccess(name, requests[0]?.ttl);
    for (const { widgetId } of requests) this.answer(Events.WIDGET_SSO_SUCCESS, widgetId);
  }

  handleTimeout(name: string): void {
    const requests = this.take(name);
    if (!requests) return;
    const widgetIds = requests.map(({ widgetId }) => widgetId);
    log.warn('[SSO] TIMEOUT', { host: name, waiting: widgetIds.length, widgetIds });
    for (const widgetId of widgetIds) this.answer(Events.WIDGET_SSO_TIMEOUT, widgetId);
  }

  /** Answers nobody; who still waits has a clock of its own. */
  destroy(): void {
    for (const { timer } of this.hosts.values()) clearTimeout(timer);
    this.hosts.clear();
  }

  /** The host is forgotten before anybody is answered: an answer may lead to the next request. */
  private take(name: string): SignOnRequest[] | undefined {
    const host = this.hosts.get(name);
    if (!host) return undefined;
    clearTimeout(host.timer);
    this.hosts.delete(name);
    return host.requests;
  }

  private answer(event: typeof Events.WIDGET_SSO_SUCCESS | typeof Events.WIDGET_SSO_TIMEOUT, widgetId: string): void {
    globalEventEmitter.emit(event, { widgetId }, 'SSOManager');
  }
}
