/**
 * What every widget of a card has in common: its looks, its life, and what a tap has to pass before it
 * opens anything.
 *
 * The widget service gives a widget its life: `initialize`, `mergeContext`, `prepare`, `preload`, then
 * `qualify`, and `activate` or `destroy`. Later contexts come through `mergeContext`, each followed by
 * `qualify`. A class that overrides one of these runs the base's as part of its own.
 */
import { messageOr } from '@/core/errors/caught';
import { type EventHandler, EventSource, type Published } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PERMISSION_FEATURES, type PermissionFeature } from '@/core/permissions/vocabulary';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import { renderObject, renderText } from '@/core/util/templates';
import { appIsBelowMaxVersion, appMeetsMinVersion } from '@/core/version/compareVersions';
import { release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { requireNetwork } from '@/remote/network/requireNetwork';
import type { ScreenAhead } from '@/shared/ui/navigation/screenAhead';
import { getLocalizedLabel } from './definitions/labels';
import type { WidgetServices } from './services';
import type { WidgetBadge, WidgetContext, WidgetDefinition, WidgetIcon } from './types';

const EMITTER = 'Widget';
const DATA_EVENTS = [Events.WIDGET_DATA_CREATED, Events.WIDGET_DATA_UPDATED, Events.WIDGET_DATA_DELETED];
const log = logger(EMITTER);

export abstract class BaseWidget<Services extends WidgetServices = WidgetServices> {
  badge: WidgetBadge | null = null;
  label = '';
  visible: boolean;
  iconConfig: WidgetIcon | undefined;
  /** From the moment that it has its place on the card. */
  isActive = false;
  /** The definition's own, with its placeholders filled from the context. */
  param: PlainObject = {};

  /** Still with its placeholders, so that each new context fills them anew. */
  private labelTemplate: string;
  /** What they may name beside the context. */
  private labelFacts: PlainObject = {};
  private stops: ReadonlyArray<() => void> = [];
  private isOpening = false;
  /** Who waits for the widget while it is locked; nobody has locked it without a list. */
  private waiting: ReadonlyArray<() => void> | null = null;
  protected isDestroyed = false;

  constructor(
    readonly definition: WidgetDefinition,
    protected context: WidgetContext,
    protected readonly services: Services,
  ) {
    this.visible = definition.visible;
    this.iconConfig = definition.icon;
    this.labelTemplate = getLocalizedLabel(definition, context.language);
    this.refreshTemplates();
  }

  get id(): string {
    return this.definition.id;
  }
  get key(): string {
    return this.definition.key;
  }
  get kind(): string {
    return this.definition.kind;
  }
  get order(): number {
    return this.definition.order;
  }
  get duoIconConfig(): WidgetIcon | undefined {
    return this.definition.duoIcon;
  }
  get cardId(): string {
    return this.context.cardId;
  }

  /** The figure or the text that some icons show. */
  get value(): number | string | undefined {
    const path = this.iconConfig?.props.widgetDataKey;
    const value = path ? getValue(this.getIconDataSource(), path) : undefined;
    return typeof value === 'number' || typeof value === 'string' ? value : undefined;
  }

  /** What a tap does. A link or a notification may name the one thing in the widget that it is about. */
  protected abstract open(entityId?: string): Promise<void> | void;

  protected getIconDataSource(): unknown {
    return undefined;
  }

  // --- life

  async initialize(): Promise<void> {
    this.validateDefinition();
  }

  /** One that somebody has put together without `readDefinition` can lack what every widget needs. */
  validateDefinition(): void {
    const { id, ...definition } = this.definition;
    const missing = (['key', 'kind'] as const).find((name) => !definition[name]);
    if (missing) throw new Error(`Widget definition missing required '${missing}' property: ${id}`);
  }

  async mergeContext(context: WidgetContext): Promise<void> {
    this.context = context;
    this.refreshTemplates();
  }

  /** For whoever knows of one thing that is new; the rest stays as it was. */
  update(news: Partial<WidgetContext>): Promise<void> {
    return this.mergeContext({ ...this.context, ...news });
  }

  async prepare(): Promise<void> {}
  async preload(): Promise<void> {}

  /** Whether the widget has its place on the card now. */
  async qualify(): Promise<boolean> {
    const { maxAppVersion, requires } = this.definition;
    if (maxAppVersion && !appIsBelowMaxVersion(maxAppVersion)) return false;
    const { cardMasterIds } = requires;
    return cardMasterIds.length === 0 || this.services.cardService.hasMembership(cardMasterIds, this.context.personId);
  }

  async activate(): Promise<void> {
    this.setActive(true);
  }

  /** It stays on its card, and can be activated again. */
  async deactivate(): Promise<void> {
    this.setActive(false);
  }

  setActive(isActive: boolean): void {
    this.isActive = isActive;
  }

  async destroy(): Promise<void> {
    this.isDestroyed = true;
    this.setActive(false);
    for (const stop of this.stops) stop();
    this.stops = [];
  }

  /** Until the widget is destroyed. */
  protected follow<Event extends string>(event: Event, handler: EventHandler<Event>): void {
    this.stops = [...this.stops, this.services.eventEmitter.on(event, handler, EMITTER)];
  }

  /** For what the widget keeps on its card, whoever has changed it. */
  protected followData(handler: () => unknown): void {
    for (const event of DATA_EVENTS) {
      this.follow<string>(event, (news: unknown) => {
        if (getText(news, 'widgetKey') === this.key && getText(news, 'cardId') === this.cardId) return handler();
      });
    }
    // What a synchronisation writes is announced for all records together.
    this.follow(Events.SYNC_MODEL_COMPLETED, ({ models }) => models.includes('WidgetData') && handler());
  }

  // --- looks

  private refreshTemplates(): void {
    this.updateLabel(this.labelTemplate, this.labelFacts);
    this.param = { ...(renderObject(this.definition.param, this.context) as PlainObject) };
  }

  /** Shown until the next one; placeholders are filled from the context and the facts. */
  updateLabel(template: string, facts: PlainObject = {}): void {
    this.labelTemplate = template;
    this.labelFacts = facts;
    this.label = renderText(template, { ...this.context, ...facts });
  }

  updateBadge(badge: WidgetBadge | null): void {
    this.badge = badge;
    this.announce();
  }

  updateIcon(icon: WidgetIcon | undefined): void {
    this.iconConfig = icon;
    this.announce();
  }

  /** The icon is drawn anew. */
  protected announce(): void {
    this.emit(Events.WIDGET_STATE_CHANGED, { widgetId: this.id, cardId: this.cardId });
  }

  protected setVisible(visible: boolean): void {
    if (visible === this.visible) return;
    this.visible = visible;
    this.emit(Events.WIDGET_VISIBILITY_CHANGED, { widgetId: this.id, cardId: this.cardId });
  }

  // --- taps

  onPress(entityId?: string): Promise<void> {
    return this.answer(() => this.open(entityId));
  }

  /** What a widget offers beside its tap. Those that offer nothing take no long presses. */
  protected openOptions?(): Promise<void> | void;

  /** Whether a long press brings up something else than a tap. */
  get hasOptions(): boolean {
    return this.openOptions !== undefined;
  }

  async onLongPress(): Promise<void> {
    if (!this.openOptions) return;
    await this.answer(() => {
      this.emit(Events.UI_HAPTIC_FEEDBACK, { type: 'impactMedium', reason: 'widget_options' });
      return this.openOptions?.();
    });
  }

  /** Never fails. A tap during the last one's work doesn't count. */
  private async answer(open: () => Promise<void> | void): Promise<void> {
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      if (this.isLocked || this.isDestroyed) return;
      if ((await this.isAccessible()) && (await this.qualify()) && !this.isDestroyed) {
        this.markAsViewing();
        await open();
      } else {
        this.onDone();
      }
    } catch (cause) {
      log.warn('A widget did not open', { key: this.key, kind: this.kind }, cause);
      this.onDone();
    } finally {
      this.isOpening = false;
      this.forgetNavParam();
    }
  }

  /** What a link hands to the widget, for the press that follows. Most take nothing. */
  setNavParam(_navParam: object | undefined): void {}
  /** Whoever taps the widget afterwards has come by themselves. */
  protected forgetNavParam(): void {}

  get isLocked(): boolean {
    return this.waiting !== null;
  }

  /** Until `unlock` taps don't count. Whoever finds the widget locked waits until then, and has not locked it. */
  async lock(): Promise<void> {
    const { waiting } = this;
    if (waiting) await new Promise<void>((go) => (this.waiting = [...waiting, go]));
    else this.waiting = [];
  }

  unlock(): void {
    const { waiting } = this;
    this.waiting = null;
    for (const go of waiting ?? []) go();
  }

  /** What the widget opened is over: whatever waited for the person may come now. */
  protected onDone(): void {
    const dndContext = `widget:${this.key}`;
    store.dispatch(release(dndContext));
    this.emit(Events.DND_RELEASED, { dndContext });
    this.unlock();
    this.emit(Events.WIDGET_CLOSED, { ...this.asSource(), cardId: this.cardId, name: this.key, kind: this.kind });
  }

  /** Tells the person what is missing. */
  private async isAccessible(): Promise<boolean> {
    const { minAppVersion, requires } = this.definition;
    if (minAppVersion && !appMeetsMinVersion(minAppVersion)) {
      this.emit(Events.UI_UPDATE_REQUIRED, { minVersion: minAppVersion });
      return false;
    }
    if (requires.network && !requireNetwork(this.services.eventEmitter)) return false;
    for (const name of requires.permissions) {
      const feature = PERMISSION_FEATURES.find((known) => known === name);
      if (!feature || !(await this.isPermitted(feature))) return false;
    }
    return true;
  }

  /** Whoever refused before sees no prompt of the phone any more: the dialog knows the way to its settings. */
  private async isPermitted(feature: PermissionFeature): Promise<boolean> {
    if (await this.services.permissionRepository.requestPermission(feature)) return true;
    return new Promise((answer) =>
      this.emit(Events.UI_MODAL_SHOW, {
        modalType: 'permission',
        feature,
        mode: 'recovery',
        onResult: ({ granted }) => answer(granted),
      }),
    );
  }

  private markAsViewing(): void {
    const { cardId, key, kind } = this;
    const source = EventSource.USER;
    this.emit(Events.WIDGET_PRESSED, { cardId, name: key, kind, source });
    this.emit(Events.WIDGET_VIEW, { cardId, key, kind, source });
  }

  /** Where it leads to, if that takes so long to draw that it is better done while the person looks at the card. */
  get screenAhead(): ScreenAhead | undefined {
    return undefined;
  }

  // --- telling others

  protected emit<Event extends string>(event: Event, data: Published<Event>): void {
    this.services.eventEmitter.emit(event, data, EMITTER);
  }

  /** For what goes wrong where nobody waits for an answer. */
  protected emitError(operation: string, cause: unknown): void {
    const { id, kind, key } = this;
    log.warn(`${operation} failed`, { key, kind }, cause);
    this.emit(Events.WIDGET_ERROR, { id, kind, key, operation, error: messageOr(cause) });
  }

  /** To a screen, which learns who sent the person there. */
  protected navigate(request: { readonly route: string; readonly params: PlainObject } & PlainObject): void {
    this.emit(Events.NAVIGATION_REQUESTED, { ...this.asSource(), ...request });
  }

  protected asSource() {
    const { id, kind, key, cardId } = this;
    return { sourceWidgetId: id, sourceWidgetKind: kind, key, widgetContext: { cardId } };
  }
}
