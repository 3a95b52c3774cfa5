/**
 * The live widgets of one card that is on screen.
 *
 * One pass at a time brings them in step with what the card master, the card and the person's
 * whereabouts say. Whoever asks during a pass gets the answer of the next one, with the latest context.
 * Once the card is given up, a pass under way ends with nothing alive.
 */
import { messageOr } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { clock } from '@/platform/clock';
import type { BaseWidget } from '../baseWidget';
import { findDefinitions } from '../definitions/cardDefinitions';
import type { WidgetContext, WidgetDefinition } from '../types';
import type { WidgetKind } from '../vocabulary';
import type { WidgetFactory } from './widgetFactory';
import type { WidgetRegistry } from './widgetRegistry';

const EMITTER = 'WidgetService';
const log = logger('CardWidgets');

/** Sessions of check-ins and shifts don't expire while a widget shows them. */
export interface SessionHolds {
  acquireSession(sessionId: string): void;
  releaseSession(sessionId: string): void;
}

/** For whoever wants to know what takes a card's widgets so long, or to show each as soon as it is there. */
export interface WidgetProgress {
  /** How many there may be in the grid, and how many in the toolbar. */
  readonly onDefinitionsProcessed?: (topCount: number, bottomCount: number) => void;
  readonly onWidgetTiming?: (key: string, kind: WidgetKind, milliseconds: number, isBuilt: boolean) => void;
  readonly onWidgetReady?: (widget: BaseWidget) => void;
  /** Also for those that have no place on the card. */
  readonly onWidgetProcessed?: (widget: BaseWidget | null, order: number) => void;
}

interface Wanted {
  readonly context: WidgetContext;
  readonly progress: WidgetProgress;
}

type Phase = 'initialization' | 'qualification' | 'activation' | 'deactivation' | 'destruction';

export class CardWidgets {
  live: readonly BaseWidget[] = [];
  /** What each was made from: one whose definition has changed is made anew. */
  private readonly origins = new WeakMap<BaseWidget, string>();
  /** Those that did not qualify: they are tried again only when something has changed that counts. */
  private readonly unqualified = new Set<string>();
  private heldSessions: readonly string[] = [];
  private wanted: Wanted | null = null;
  private pass: Promise<readonly BaseWidget[]> | null = null;
  private isOver = false;

  constructor(
    private readonly factory: WidgetFactory,
    private readonly registry: WidgetRegistry,
    private readonly sessions: SessionHolds,
    private readonly bus: Pick<EventBus, 'emit'>,
  ) {}

  refresh(context: WidgetContext, clearFailed: boolean, progress: WidgetProgress = {}): Promise<readonly BaseWidget[]> {
    if (clearFailed) this.unqualified.clear();
    this.wanted = { context: { ...context, getSiblingWidget: this.getSiblingWidget }, progress };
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
    if (!this.isActive) this.hold([]);
    await this.release(widget);
  }

  /** The widget stays on the card, and holds no check-in any more. */
  async deactivate(widgetId: string): Promise<void> {
    const widget = this.live.find(({ id }) => id === widgetId);
    if (!widget) return;
    await this.attempt('deactivation', widget, () => widget.deactivate());
    if (!this.isActive) this.hold([]);
  }

  private readonly getSiblingWidget = (kind: WidgetKind): BaseWidget | undefined =>
    this.live.find((widget) => widget.kind === kind);

  /** Ends one that the card has shown. */
  private readonly release = async (widget: BaseWidget): Promise<void> => {
    await this.destroy(widget);
    const { id, kind, key } = widget;
    this.bus.emit(Events.WIDGET_DESTROYED, { id, kind, key }, EMITTER);
  };

  private async run(): Promise<readonly BaseWidget[]> {
    try {
      while (this.wanted) {
        const { context, progress } = this.wanted;
        this.wanted = null;
        await this.follow(context, progress);
      }
      return this.live;
    } finally {
      this.pass = null;
    }
  }

  private async follow(context: WidgetContext, progress: WidgetProgress): Promise<void> {
    const definitions = findDefinitions(context);
    for (const definition of definitions) this.registry.register(definition);
    const topCount = definitions.filter(({ order }) => order >= 0).length;
    progress.onDefinitionsProcessed?.(topCount, definitions.length - topCount);
    const widgets = await Promise.all(
      definitions.map(async (definition) => {
        const startedAt = clock.monotonic();
        const known = this.live.find(({ id }) => id === definition.id);
        const isSame = known && this.origins.get(known) === JSON.stringify(definition);
        const widget = await (isSame ? this.keep(known, context) : this.build(definition, context));
        const { key, kind, order } = definition;
        progress.onWidgetTiming?.(key, kind, Math.round(clock.monotonic() - startedAt), widget !== null);
        if (widget) progress.onWidgetReady?.(widget);
        progress.onWidgetProcessed?.(widget, order);
        return widget;
      }),
    );
    const next = widgets.filter((widget) => widget !== null);
    const gone = this.live.filter((widget) => !next.includes(widget));
    await Promise.all((this.isOver ? next : gone).map(this.release));
    if (this.isOver) return;
    this.live = next;
    const { spot, shift } = context;
    this.hold(this.isActive ? [spot, shift].flatMap((session) => session?.sessionId ?? []) : []);
  }

  /** Null when its place on the card is gone. */
  private async keep(widget: BaseWidget, context: WidgetContext): Promise<BaseWidget | null> {
    const qualifies = await this.attempt('qualification', widget, async () => {
      await widget.mergeContext(context);
      return widget.qualify();
    });
    return qualifies ? widget : null;
  }

  private async build(definition: WidgetDefinition, context: WidgetContext): Promise<BaseWidget | null> {
    if (this.unqualified.has(definition.id)) return null;
    const widget = this.make(definition, context);
    if (!widget) return null;
    this.origins.set(widget, JSON.stringify(definition));
    const isReady = await this.attempt('initialization', widget, async () => {
      await widget.initialize();
      await widget.mergeContext(context);
      await widget.prepare();
      await widget.preload();
      return true;
    });
    const qualifies = isReady && (await this.attempt('qualification', widget, () => widget.qualify()));
    if (qualifies === false) this.unqualified.add(definition.id);
    const isActive =
      qualifies &&
      (await this.attempt('activation', widget, async () => {
        await widget.activate();
        return true;
      }));
    if (isActive) return widget;
    // It may follow events already.
    await this.destroy(widget);
    return null;
  }

  private make(definition: WidgetDefinition, context: WidgetContext): BaseWidget | null {
    try {
      return this.factory.createWidget(definition, context);
    } catch (cause) {
      log.warn('A widget could not be built', { key: definition.key, kind: definition.kind }, cause);
      return null;
    }
  }

  /** Undefined when the widget has failed, which harms no other one. */
  private async attempt<T>(phase: Phase, widget: BaseWidget, work: () => Promise<T>): Promise<T | undefined> {
    const startedAt = clock.monotonic();
    try {
      return await work();
    } catch (cause) {
      const { id, kind, key } = widget;
      log.warn('A widget failed', { key, kind, phase }, cause);
      const duration = Math.round(clock.monotonic() - startedAt);
      const metadata = { phase, duration, error: messageOr(cause, 'Unknown error') };
      this.bus.emit(Events.WIDGET_ERROR, { id, kind, key, metadata }, EMITTER);
      return undefined;
    }
  }

  private readonly destroy = (widget: BaseWidget): Promise<void> =>
    this.attempt('destruction', widget, () => widget.destroy());

  private get isActive(): boolean {
    return this.live.some(({ isActive }) => isActive);
  }

  private hold(sessionIds: readonly string[]): void {
    const before = this.heldSessions;
    this.heldSessions = sessionIds;
    for (const id of sessionIds) if (!before.includes(id)) this.sessions.acquireSession(id);
    for (const id of before) if (!sessionIds.includes(id)) this.sessions.releaseSession(id);
  }
}
