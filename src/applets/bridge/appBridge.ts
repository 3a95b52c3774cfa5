/**
 * The app's end of the talk with one page of a brand. A page gets what its card grants it and nothing
 * else, and only while it is open: what a closed page still asks runs nothing, and answers that come too
 * late are dropped.
 *
 * The widget, or the sheet, that a page belongs to makes its bridge; the web view that shows the page
 * hands itself over and opens it.
 */
import type { Asker } from '@/actions/asker';
import { createActionError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { generateShortId } from '@/core/util/ids';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { WidgetContext } from '@/widgets/types';
import { buildAppletContext } from '../appletContext';
import type { PageLayout } from '../constants/deviceConstants';
import { followAppEvents, tellOfBag, toBridgeId } from './appEvents';
import { BRIDGE_ANSWERS, isBridgeAction } from './bridgeActions';
import { runPageCommand, speakerOf } from './pageCommands';
import type { PageScope, PageView } from './pageScope';
import { AppletEvents, dataScript, deliveryScript, type PageRequest, readRequest, readSignal } from './protocol';
import type { BridgeServices } from './services';

const EMITTER = 'AppBridge';
const log = logger(EMITTER);
/** A page that asks for more at once has lost its way; the app has other things to do. */
const MOST_REQUESTS = 50;
const LONGEST_HEAD = 200;

interface PageAnswer {
  readonly success: boolean;
  readonly data?: unknown;
  readonly error?: { readonly code: string; readonly message: string; readonly details?: unknown };
}

const failure = (code: string, cause: unknown, { action, params }: PageRequest): PageAnswer => {
  const message = messageOr(cause, 'Unknown error occurred');
  return { success: false, error: createActionError(code, message, { action, params }, cause) };
};

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Something that a page has had the app do. */
    [Events.APPLET_USAGE]: { widgetId: string; name: string; data?: unknown };
  }
}

export class AppBridge {
  readonly instanceId = toBridgeId(generateShortId());
  /** Shows a badge that the page asks for; the widget's own. */
  onBadge: ((badge: unknown) => void) | null = null;

  private context: WidgetContext | null = null;
  private widget = { key: '', appletKey: '', param: {} as PlainObject };
  private widgetData: PlainObject = {};
  private hasBag = false;
  private asker: Asker | undefined;
  private view: PageView | null = null;
  private layout: PageLayout | undefined;
  private unfollow: (() => void) | null = null;
  private dataHandlers: ReadonlyArray<(data: PlainObject) => void> = [];
  private waiting = 0;
  private readonly used = new Set<string>();
  private ends: ReadonlyArray<() => void> = [];

  constructor(
    readonly widgetId: string,
    private readonly services: BridgeServices,
  ) {}

  get isOpen(): boolean {
    return this.unfollow !== null;
  }

  setContext(context: WidgetContext): void {
    if (!context.cardId.trim()) throw new Error('[AppBridge] A page needs the id of its card');
    this.context = context;
  }

  /** Files of the page lie under the applet's key, its data under the widget's. */
  setWidget({ key, appletKey = key, param }: { key: string; appletKey?: string; param: PlainObject }): void {
    this.widget = { key, appletKey, param };
  }

  setWidgetData(data: PlainObject): void {
    this.widgetData = { ...data };
  }

  /** What the page asks for is held to what whoever has opened it may do, too. */
  configure({ hasBag, asker }: { readonly hasBag: boolean; readonly asker?: Asker }): void {
    this.hasBag = hasBag;
    this.asker = asker;
  }

  /** For whom its page speaks. */
  get speaker(): Asker {
    return speakerOf(this.scope);
  }

  /** The program of its card. */
  get cardMaster(): CardMaster | undefined {
    return this.context?.cardMaster;
  }

  isCurrentWebView(view: PageView): boolean {
    return this.view === view;
  }

  /** A new web view takes the place of an earlier one. */
  open(view: PageView, layout?: PageLayout): void {
    this.view = view;
    this.layout = layout;
    this.unfollow ??= followAppEvents(this.services.eventEmitter, () => this.scope, this.refreshContext);
  }

  /** Harmless to repeat. */
  close(): void {
    if (!this.unfollow) return;
    this.unfollow();
    this.unfollow = null;
    this.view?.stopLoading();
    this.view = null;
    this.services.remoteService.clean(this.instanceId);
    this.used.clear();
    this.endLoading();
    const { ends } = this;
    this.ends = [];
    for (const end of ends) end();
  }

  /** At once when no page is open. */
  whenClosed(end: () => void): void {
    if (this.isOpen) this.ends = [...this.ends, end];
    else end();
  }

  /** Never fails. */
  async handleWebViewMessage(message: unknown): Promise<void> {
    if (!isObject(message)) return;
    const request = readRequest(message);
    if (!this.isOpen) return log.warn('A closed page still asks', { widgetId: this.widgetId });
    if (!request) return this.passOn(message);
    const { view } = this;
    const answer = await this.answer(request);
    // The page that asked has gone, and another one would take the answer for its own.
    if (!view || this.view !== view) {
      return log.warn('An answer comes too late for its page', { widgetId: this.widgetId, action: request.action });
    }
    const { success, error, data } = answer;
    const { code, message: text, details } = error ?? {};
    if (!success && error) this.send({ id: request.id, error: { name: 'Error', message: text, code, details } });
    else this.send({ id: request.id, data: success ? (data ?? null) : answer });
  }

  /** Answers a message that is too long to be looked at, as far as it says at its beginning who asks. */
  refuse(text: string): void {
    const id = /"id":\s*"?([^",}]{1,64})/.exec(text.slice(0, LONGEST_HEAD))?.[1];
    const error = { name: 'Error', message: 'Message cannot be read', code: ACTION.ACTION_INVALID };
    if (this.isOpen && id) this.send({ id, error });
  }

  /** Told to the page while it is open, else to nobody. */
  emitToApplet(name: string, data: unknown): void {
    if (this.isOpen) this.send({ name, data });
  }

  /** Called before the page hears of new data; returns what ends it. */
  onDataChanged(handler: (data: PlainObject) => void): () => void {
    this.dataHandlers = [...this.dataHandlers, handler];
    return () => {
      this.dataHandlers = this.dataHandlers.filter((other) => other !== handler);
    };
  }

  notifyDataChanged(data: PlainObject): void {
    this.setWidgetData(data);
    for (const handle of this.dataHandlers) handle(data);
    this.emitToApplet(AppletEvents.DATA_CHANGED, data);
  }

  /** Places the widget's data in a page that has just loaded. */
  syncData(): void {
    this.injectData(this.widgetData);
  }

  /** Places other data there, which the widget doesn't keep. */
  injectData(data: PlainObject): void {
    this.run(dataScript(data));
  }

  /** Tells the page what is in its bag, as each change does. */
  emitInitialBag(): Promise<void> {
    return tellOfBag(this.scope);
  }

  private get scope(): PageScope {
    const { services, instanceId, widgetId, widget, widgetData, hasBag, asker, context, layout, view } = this;
    return {
      services,
      instanceId,
      widgetId,
      widgetKey: widget.key,
      appletKey: widget.appletKey,
      widgetParam: widget.param,
      widgetData,
      hasBag,
      asker,
      context,
      layout,
      view,
      isOpen: () => this.isOpen,
      tell: (name, data) => this.emitToApplet(name, data),
      showBadge: (badge) => this.onBadge?.(badge),
      close: () => this.close(),
    };
  }

  private async answer(request: PageRequest): Promise<PageAnswer> {
    if (this.waiting >= MOST_REQUESTS) return failure(ACTION.ACTION_FAILED, new Error('Too many requests'), request);
    this.waiting += 1;
    try {
      const name = request.action.toLowerCase();
      if (!isBridgeAction(name)) {
        const result = await runPageCommand(request, this.scope);
        if (!this.isOpen) this.endLoading();
        if (result.success) this.tellUsage(name);
        return result;
      }
      return { success: true, data: await BRIDGE_ANSWERS[name](request.params, this.scope) };
    } catch (cause) {
      log.error(`processAction error: ${request.action}`, { widgetId: this.widgetId }, cause);
      return failure(ACTION.ACTION_FAILED, cause, request);
    } finally {
      this.waiting -= 1;
    }
  }

  /** What a page lays over the whole app goes with the page. */
  private endLoading(): void {
    this.services.eventEmitter.emit(Events.UI_LOADING_HIDE, { page: this.speaker.page }, EMITTER);
  }

  /** Once for each visit: some pages ask for the same thing every second. */
  private tellUsage(name: string): void {
    if (this.used.has(name) || !this.isOpen) return;
    this.used.add(name);
    this.services.eventEmitter.emit(Events.APPLET_USAGE, { widgetId: this.widgetId, name }, EMITTER);
  }

  /** From one page to all that are open for the card. */
  private passOn(message: PlainObject): void {
    const signal = readSignal(message);
    if (!signal) return;
    this.services.eventEmitter.emit(Events.APPLET_CUSTOM, { ...signal, cardId: this.context?.cardId }, EMITTER);
  }

  /** Whoever sets the context hears of a new place at the same moment, and may come later. */
  private readonly refreshContext = async (): Promise<void> => {
    const { context } = this;
    const fresh = context && (await buildAppletContext(context.cardId, { fresh: true }));
    if (fresh && this.context) {
      const { spot, shift, place } = fresh;
      this.context = { ...this.context, spot, shift, place };
    }
  };

  private send(message: object): void {
    this.run(deliveryScript(message));
  }

  private run(code: string): void {
    try {
      this.view?.runScript(code);
    } catch (cause) {
      log.warn('injectIfReady.failed', { widgetId: this.widgetId }, cause);
    }
  }
}
