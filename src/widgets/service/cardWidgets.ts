/**
 * The live widgets of one card that is on screen.
 *
 * One pass at a time brings them in step with what the card master, the card and the person's
 * whereabouts say. Whoever asks during a pass gets the answer of the next one, with the latest context.
 * Once the card is given up, a pass under way ends with nothing alive.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { BaseWidget } from '../baseWidget';
import { findDefinitions } from '../definitions/cardDefinitions';
import type { WidgetContext, WidgetDefinition } from '../types';

const EMITTER = 'WidgetService';
const log = logger('CardWidgets');

export type CreateWidget = (definition: WidgetDefinition, context: WidgetContext) => BaseWidget;

/** Sessions of check-ins and shifts don't expire while a widget shows them. */
export interface SessionHolds {
  acquireSession(sessionId: string): void;
  releaseSession(sessionId: string): void;
}

export class CardWidgets {
  live: readonly BaseWidget[] = [];
  /** What each was made from: one whose definition has changed is made anew. */
  private readonly origins = new WeakMap<BaseWidget, string>();
  /** Those that did not qualify: they are tried again only when something has changed that counts. */
  private readonly unqualified = new Set<string>();
  private heldSessions: readonly string[] = [];
  private wanted: WidgetContext | null = null;
  private pass: Promise<readonly BaseWidget[]> | null = null;
  private isOver = false;

  constructor(
    private readonly create: CreateWidget,
    private readonly sessions: SessionHolds,
    private readonly bus: Pick<EventBus, 'emit'>,
  ) {}

  refresh(context: WidgetContext, clearFailed: boolean): Promise<readonly BaseWidget[]> {
    if (clearFailed) this.unqualified.clear();
    this.wanted = context;
    this.pass ??= this.run();
    return this.pass;
  }

  async end(): Promise<void> {
    this.isOver = true;
    this.wanted = null;
    const { live } = this;
    this.live = [];
    this.hold([]);
    await Promise.all(live.map(this.release));
  }

  /** Until the next refresh, which finds it missing. */
  async drop(widgetId: string): Promise<void> {
    // A pass under way would bring it back.
    await this.pass;
    const widget = this.live.find(({ id }) => id === widgetId);
    if (!widget) return;
    this.live = this.live.filter((other) => other !== widget);
    if (this.live.length === 0) this.hold([]);
    await this.release(widget);
  }

  /** Ends one that the card has shown. */
  private readonly release = async (widget: BaseWidget): Promise<void> => {
    await destroy(widget);
    const { id, kind, key } = widget;
    this.bus.emit(Events.WIDGET_DESTROYED, { id, kind, key }, EMITTER);
  };

  private async run(): Promise<readonly BaseWidget[]> {
    try {
      while (this.wanted) {
        const context = this.wanted;
        this.wanted = null;
        await this.follow(context);
      }
      return this.live;
    } finally {
      this.pass = null;
    }
  }

  private async follow(context: WidgetContext): Promise<void> {
    const definitions = findDefinitions(context);
    const known = new Map(this.live.map((widget) => [widget.id, widget]));
    const widgets = await Promise.all(
      definitions.map((definition) => {
        const widget = known.get(definition.id);
        const isSame = widget && this.origins.get(widget) === JSON.stringify(definition);
        return isSame ? this.keep(widget, context) : this.build(definition, context);
      }),
    );
    const next = widgets.filter((widget) => widget !== null);
    const gone = this.live.filter((widget) => !next.includes(widget));
    await Promise.all((this.isOver ? next : gone).map(this.release));
    if (this.isOver) return;
    this.live = next;
    const { spot, shift } = context;
    this.hold(next.length > 0 ? [spot, shift].flatMap((session) => session?.sessionId ?? []) : []);
  }

  /** Null when its place on the card is gone. */
  private async keep(widget: BaseWidget, context: WidgetContext): Promise<BaseWidget | null> {
    try {
      await widget.mergeContext(context);
      return (await widget.qualify()) ? widget : null;
    } catch (cause) {
      log.warn('A widget could not follow its card', { key: widget.key, kind: widget.kind }, cause);
      return null;
    }
  }

  private async build(definition: WidgetDefinition, context: WidgetContext): Promise<BaseWidget | null> {
    if (this.unqualified.has(definition.id)) return null;
    let widget: BaseWidget | null = null;
    try {
      widget = this.create(definition, context);
      this.origins.set(widget, JSON.stringify(definition));
      await widget.initialize();
      await widget.mergeContext(context);
      await widget.prepare();
      await widget.preload();
      if (await widget.qualify()) {
        await widget.activate();
        return widget;
      }
      this.unqualified.add(definition.id);
    } catch (cause) {
      log.warn('A widget could not be built', { key: definition.key, kind: definition.kind }, cause);
    }
    // It may follow events already.
    if (widget) await destroy(widget);
    return null;
  }

  private hold(sessionIds: readonly string[]): void {
    const before = this.heldSessions;
    this.heldSessions = sessionIds;
    for (const id of sessionIds) if (!before.includes(id)) this.sessions.acquireSession(id);
    for (const id of before) if (!sessionIds.includes(id)) this.sessions.releaseSession(id);
  }
}

async function destroy(widget: BaseWidget): Promise<void> {
  try {
    await widget.destroy();
  } catch (cause) {
    log.warn('A widget did not end in order', { key: widget.key, kind: widget.kind }, cause);
  }
}
