/**
 * A brand's mini-app on its card. Its page comes from the files that the phone keeps, or lives on the
 * brand's site; it opens on a screen or in a sheet, and talks to the app through the widget's bridge.
 */
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import { getField, getText, isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { BAG_CHANGES } from '@/shared/bag/bagService';
import { countBag } from '@/shared/bag/countBag';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { WidgetKind } from '@/widgets/vocabulary';
import { type AppletEnvelope, appletEnvelopeFromDefinition, appletOfWidget } from '../appletEnvelope';
import { bagNameOf, guestOf, readPageBag } from '../bag/pageBag';
import { AppBridge } from '../bridge/appBridge';
import { registerAppBridge, unregisterAppBridge } from '../bridge/registry';
import type { BridgeServices } from '../bridge/services';
import type { AppletResourceService } from '../files/appletResources';
import { getAppletHtmlPath, getProgramFolder } from '../files/paths';
import type { AppletSource } from '../page/AppletWebView';
import { registerLaunch } from '../page/launches';
import { WebWidget } from './webWidget';

const log = logger('AppletWidget');
const PATIENCE_MS = 3000;

export interface AppletWidgetServices extends WidgetServices, BridgeServices {
  widgetDataRepository: BridgeServices['widgetDataRepository'] & { save(data: PlainObject): Promise<unknown> };
  appletResourceService: Pick<AppletResourceService, 'fetchResources' | 'findPage' | 'hasCompleteSlice' | 'hasScripts'>;
  settingsService: { getAppSettings(key: 'webview'): unknown };
}

/** The page's address counts as the widget's, and the widget's own settings over the applet's. */
function withPage(definition: WidgetDefinition): WidgetDefinition {
  const applet = appletEnvelopeFromDefinition(definition.applet);
  const uri = applet?.body.html ?? applet?.body.uri ?? getText(definition.param, 'uri');
  const param = { ...mergeObject(getField(definition.applet, 'body.param', 'object'), definition.param), uri };
  return { ...definition, param };
}

export class AppletWidget extends WebWidget<AppletWidgetServices> {
  private readonly bridge: AppBridge;
  private data: PlainObject = {};
  private lastCount = 0;

  constructor(definition: WidgetDefinition, context: WidgetContext, services: AppletWidgetServices) {
    super(withPage(definition), context, services);
    this.bridge = new AppBridge(this.id, services);
    this.bridge.onBadge = (badge) => {
      if (!this.hasOwnBag) this.showBadge(badge);
    };
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    registerAppBridge(this.bridge);
    this.prepareBridge();
    this.followData(() => this.readData());
    for (const event of this.hasOwnBag ? BAG_CHANGES : []) {
      this.follow<string>(event, (news: unknown) => {
        if (getText(news, 'cardId') === this.cardId && getText(news, 'bagName') === this.bagName)
          return this.countBag();
      });
    }
    this.follow(Events.APPLET_USAGE, ({ widgetId, name, data }) => {
      const { id, key, kind, cardId } = this;
      if (widgetId === id) this.emit(Events.WIDGET_USAGE, { id, key, kind, cardId, name: `applet.${name}`, data });
    });
  }

  override async mergeContext(context: WidgetContext): Promise<void> {
    await super.mergeContext(context);
    this.prepareBridge();
  }

  override async preload(): Promise<void> {
    await super.preload();
    await this.readData();
  }

  override async destroy(): Promise<void> {
    unregisterAppBridge(this.bridge);
    await super.destroy();
  }

  protected override getIconDataSource(): unknown {
    return this.data;
  }

  /** What its page has stored, or the brand's server. */
  getAppletData(): PlainObject {
    return { ...this.data };
  }

  /** In place of what was stored, for the page, too. */
  async setAppletData(data: PlainObject): Promise<void> {
    const { key, cardId, context } = this;
    // As text it takes the place of the stored one; an object would be merged into that.
    const stored = { key, cardId, personId: context.personId, data: JSON.stringify(data) };
    await this.services.widgetDataRepository.save(stored);
    this.data = { ...data };
    this.bridge.setWidgetData(data);
  }

  /** As it is now; null for a page without a bag. */
  async getBag(): Promise<PlainObject | null> {
    const { cardId, bagName, services } = this;
    return this.param.bag ? readPageBag(services.bagService, { cardId, bagName }) : null;
  }

  /** How the page opens: what the brand sets for its screen or its sheet. */
  getContainerOptions(): PlainObject {
    const { options, home, search, display, injectedJS, dimension, props } = this.pageParam;
    const given = { homeUrl: home, searchConfig: search, display, injectedJS, dimension, webviewProps: props };
    const named = Object.entries(given).filter(([, value]) => value !== undefined);
    const container = { ...(isObject(options) && options), ...Object.fromEntries(named) };
    if (Object.keys(container).length > 0) return container;
    const { hideStatusBar, edgeToEdgeTop, headless } = this.definition.config ?? {};
    return { hideStatusBar, edgeToEdgeTop, headless };
  }

  protected get bagName(): string {
    return bagNameOf(this.param);
  }

  /** Who shops here without an account does so in the card's bag, too. */
  private get guest(): boolean | undefined {
    return guestOf(this.pageParam, this.context.getSiblingWidget?.(WidgetKind.BAG)?.param ?? {});
  }

  /** Then its badge tells how much is in there, and nothing else. */
  private get hasOwnBag(): boolean {
    return isObject(this.param.bag);
  }

  private async countBag(): Promise<void> {
    const count = ++this.lastCount;
    try {
      const unread = countBag(await this.getBag());
      if (!this.isDestroyed && count === this.lastCount) this.showBadge(unread > 0 ? { unread } : null);
    } catch (cause) {
      log.warn('The bag of an applet could not be counted', { key: this.key }, cause);
    }
  }

  private prepareBridge(): void {
    const appletKey = getText(this.definition.applet, 'key');
    this.bridge.setContext(this.context);
    this.bridge.setWidget({ key: this.key, appletKey, param: { ...this.param, guest: this.guest } });
    this.bridge.configure({ hasBag: Boolean(this.param.bag) });
  }

  private showBadge(badge: unknown): void {
    const unread = getField(badge, 'unread', 'number');
    const valid = getField(badge, 'valid', 'number');
    this.updateBadge(unread === undefined && valid === undefined ? null : { unread, valid });
  }

  /** What the page, or the brand's server, has stored for the card: it may name, mark, show and hide the widget. */
  private async readData(): Promise<void> {
    try {
      const record = await this.services.widgetDataRepository.findByKeyAndCardId(this.key, this.cardId);
      if (this.isDestroyed) return;
      const data = isObject(record?.data) ? record.data : {};
      const hasChanged = JSON.stringify(data) !== JSON.stringify(this.data);
      this.data = data;
      if (record && hasChanged) this.bridge.notifyDataChanged(data);
      else this.bridge.setWidgetData(data);
      const label = getText(data, 'label');
      if (label) this.updateLabel(label);
      if (this.param.display === 'data') this.setVisible(Object.keys(data).length > 0 && data.visible !== false);
      if (this.hasOwnBag) await this.countBag();
      else this.showBadge(record?.badge);
    } catch (cause) {
      log.warn('The data of an applet could not be read', { key: this.key }, cause);
    }
  }

  private async clearUnread(): Promise<void> {
    const { badge, key, cardId } = this;
    if (this.hasOwnBag || badge?.unread === undefined || badge.unread === null) return;
    const { personId } = this.context;
    await this.services.widgetDataRepository.save({ key, cardId, personId, badge: { ...badge, unread: null } });
  }

  /** As the brand has it now: a widget lives on while its card master is renewed. */
  private async findApplet(): Promise<AppletEnvelope | null> {
    const { id } = this.context.cardMaster;
    const master = await this.services.cardMasterRepository.findById(id);
    const widget = [...(master?.widgets ?? [])].find(({ key }) => key === this.key);
    return (widget && appletOfWidget(widget, id)) ?? appletOfWidget(this.definition, id);
  }

  private async findSource(applet: AppletEnvelope | null, uri = this.address): Promise<AppletSource | null> {
    if (!applet?.body.html) return { uri };
    const { appletResourceService } = this.services;
    const language = globalI18nManager.getCurrentLanguage();
    const page = await appletResourceService.findPage(applet, language);
    if (!page) return null;
    // The page of the version before has all of its own.
    const isWhole =
      page !== getAppletHtmlPath(applet, language) || (await appletResourceService.hasCompleteSlice(applet, language));
    const lacksFilesOf = isWhole ? undefined : applet.key;
    return { uri: `file://${page}`, readsFilesIn: `file://${getProgramFolder(page)}`, lacksFilesOf };
  }

  /** Also after a failure: then the page says so, and offers another try. */
  private async renew(address: string): Promise<AppletSource> {
    const applet = await this.findApplet();
    if (applet?.body.html) await this.services.appletResourceService.fetchResources([{ key: this.key, applet }]);
    const expected = applet && getAppletHtmlPath(applet, globalI18nManager.getCurrentLanguage());
    return (await this.findSource(applet, address)) ?? { uri: expected ? `file://${expected}` : 'about:blank' };
  }

  /** Shown while the person waits for it. */
  private async whileLoading<T>(work: Promise<T>): Promise<T> {
    this.emit(Events.UI_LOADING_SHOW, {});
    try {
      return await work;
    } finally {
      this.emit(Events.UI_LOADING_HIDE, {});
    }
  }

  private async opensOffline(applet: AppletEnvelope | null, page: AppletSource | null): Promise<boolean> {
    const language = globalI18nManager.getCurrentLanguage();
    if (!page || !applet?.body.html) return false;
    return this.services.appletResourceService.hasScripts(applet, language);
  }

  /** What a page lacks, and an update that came only in part, gets another chance; without it the page opens, too. */
  private async complete(applet: AppletEnvelope, page: AppletSource): Promise<AppletSource> {
    const { appletResourceService } = this.services;
    if (!NetworkMonitor.isNetworkAvailable()) return page;
    if (await appletResourceService.hasCompleteSlice(applet, globalI18nManager.getCurrentLanguage())) return page;
    const rest = appletResourceService.fetchResources([{ key: this.key, applet }]);
    await this.whileLoading(isDoneWithin(PATIENCE_MS, rest));
    // An update that is complete has taken the place of the files before it.
    return (await this.findSource(applet)) ?? page;
  }

  protected override async open(): Promise<void> {
    const { address: url } = this;
    // The card's other widgets may have come after this one.
    this.prepareBridge();
    const renew = () => this.renew(url);
    const applet = await this.findApplet();
    const here = await this.findSource(applet);
    if (!(await this.opensOffline(applet, here)) && !this.requireNetwork()) return;
    const recoverFromFreshSSO = this.needsSignOn;
    this.startSignOn();
    const isKept = here && applet?.body.html;
    const source = isKept ? await this.complete(applet, here) : (here ?? (await this.whileLoading(renew())));
    // The person may have left the card while its files came.
    if (this.isDestroyed) return;
    this.clearUnread().catch((cause: unknown) => log.warn('The badge stays', { key: this.key }, cause));

    const { id: widgetId, key, cardId, label: title } = this;
    const { style, bag, appletHost } = this.pageParam;
    const own = this.getContainerOptions();
    // What holds for all pages lies under what the brand says of this one.
    const forAll = this.services.settingsService.getAppSettings('webview');
    const webviewProps = { ...(isObject(forAll) && forAll), ...(isObject(own.webviewProps) && own.webviewProps) };
    const container = { ...own, webviewProps, onBagPress: Boolean(bag), style };
    if (appletHost === 'bottomModal') {
      const page = { id: key, uri: url, param: { title } };
      const request = { applet: page, appletSource: source, onRetry: renew, options: container, cardId, widgetId };
      const { id: masterId } = this.context.cardMaster;
      // A screen tells by itself that it has closed.
      this.emit(Events.UI_MODAL_SHOW, { modalType: 'bottom', ...request, masterId, onResult: () => this.onDone() });
      return;
    }
    const launchId = registerLaunch({ widgetId, source, renew });
    const { bagName, guest } = this;
    const params = { url, title, style, cardId, widgetKey: key, bagName, guest, recoverFromFreshSSO, launchId };
    this.navigate({ route: 'AppletScreen', params: { ...params, options: container } });
  }
}
