/** Shows a brand's page for its card, where needed after the person has been signed in there. */

import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { isRemoteUrl } from '@/core/util/url';
import { mayOpenFor } from '@/data/repositories/brandHosts';
import { type Address, addressOf, readAddress } from '@/platform/address';
import { links } from '@/platform/links';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { warmRemoteSource } from '@/shared/signOn/warmRemoteSource';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { deliveryScript } from '../bridge/protocol';
import { sanitizeForInjection } from './pageData';
import { forgetSignOn, isSignedOn, signOnAtSite } from './signOn';
import { withQuery, withVariant } from './webAddress';
import { withDefaultLooks } from './webLooks';

const log = logger('WebWidget');

export class WebWidget<Services extends WidgetServices = WidgetServices> extends BaseWidget<Services> {
  private signingOn: Promise<void> | null = null;
  private hasSignedOnAnew = false;
  /** The one page of the site that a link has named. */
  private named: string | undefined;

  constructor(definition: WidgetDefinition, context: WidgetContext, services: Services) {
    super(withDefaultLooks(definition), context, services);
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    this.follow(Events.WIDGET_SSO_LAPSED, ({ widgetId }) => {
      if (widgetId === this.id) this.signOnAnew();
    });
    if (this.definition.param.injectedJS === undefined) return;
    // Only the app names another widget here: what a page says stands in the message.
    this.follow(Events.WIDGET_MESSAGE, ({ targetWidgetId, payload }) => {
      if (targetWidgetId === this.id) this.injectJavaScript(payload);
    });
  }

  sendMessage(data: unknown): void {
    this.injectJavaScript(data);
  }

  /** Tells the widget's page something while that is open in a mini app's view. No code gets there. */
  injectJavaScript(data: unknown): void {
    const code = deliveryScript(sanitizeForInjection(data));
    this.emit(Events.WIDGET_INJECT_JAVASCRIPT, { id: this.id, code });
  }

  protected get pageParam(): PlainObject {
    return withVariant(this.param, this.context);
  }

  /** Anybody can write a link, and the page speaks for the widget. */
  override setNavParam(navParam: object | undefined): void {
    const uri = readAddress(getText(navParam, 'uri') ?? '');
    this.named = uri && mayOpenFor(this.context.cardMaster, uri, this.home) ? uri : undefined;
  }

  protected override forgetNavParam(): void {
    this.named = undefined;
  }

  get address(): string {
    if (this.named) return this.named;
    const { qs, options } = this.pageParam;
    return withQuery(this.home, qs, getField(options, 'encode', 'flag') !== false);
  }

  /** As the brand has written it: the query can put another slash behind it. */
  private get home(): string {
    const { uri, url } = this.pageParam;
    const page = [uri, url].find((given) => typeof given === 'string' && given.trim());
    return typeof page === 'string' ? page.trim() : '';
  }

  override async preload(): Promise<void> {
    await super.preload();
    this.startSignOn();
    if (getField(this.pageParam, 'options.preWarm', 'flag')) warmRemoteSource(this.address);
  }

  override async qualify(): Promise<boolean> {
    return this.hasPage && super.qualify();
  }

  protected get hasPage(): boolean {
    return isRemoteUrl(this.address);
  }

  /** Whether the page opens before its sign-on has ended, and has to be loaded once more then. */
  protected get needsSignOn(): boolean {
    const { address } = this;
    const { sso, injectedJS } = this.param;
    return isObject(sso) && injectedJS !== undefined && !isSignedOn({ sso, address });
  }

  /** One at a time; after a failed one the page opens all the same. */
  protected startSignOn(): void {
    const { sso } = this.definition.param;
    if (!this.needsSignOn || this.signingOn || !isObject(sso)) return;
    const { id: widgetId } = this;
    this.signingOn = this.signOn(sso)
      .catch((cause: unknown) => log.warn('The person could not be signed in at a site', { widgetId }, cause))
      .finally(() => {
        this.signingOn = null;
      });
  }

  protected signOn(sso: PlainObject): Promise<void> {
    const { address, context, id: widgetId } = this;
    return signOnAtSite({ widgetId, sso, address, context, bus: this.services.eventEmitter });
  }

  /** Once: a page that then still leads elsewhere does so for everybody. */
  private signOnAnew(): void {
    const { sso } = this.definition.param;
    if (!isObject(sso) || this.hasSignedOnAnew) return;
    this.hasSignedOnAnew = true;
    forgetSignOn({ sso, address: this.address });
    this.startSignOn();
  }

  protected requireNetwork(): boolean {
    if (requireNetwork(this.services.eventEmitter)) return true;
    this.onDone();
    return false;
  }

  protected async open(): Promise<void> {
    if (!this.requireNetwork()) return;
    const { address: url, label: title, cardId, key: widgetKey } = this;
    const { uriMode, style, options } = this.pageParam;
    if (uriMode === 'browser' || uriMode === 'native') return this.openOutside(addressOf(url), uriMode);
    const recoverFromFreshSSO = this.needsSignOn;
    this.startSignOn();
    const screen = { presentation: 'modal', ...(isObject(options) && options) };
    const params = { url, title, style, cardId, widgetKey, widgetId: this.id, recoverFromFreshSSO, options: screen };
    this.navigate({ route: 'BrowserScreen', params });
  }

  /** A browser over the app where the brand wants it and the phone has one, else the phone's own. */
  private async openOutside(url: Address, uriMode: 'browser' | 'native'): Promise<void> {
    const { key } = this;
    const openTab = (): Promise<boolean> =>
      links.openTab(url).then(
        () => true,
        (cause: unknown) => {
          log.warn('A page did not open in a tab over the app', { key }, cause);
          return false;
        },
      );
    if (uriMode === 'browser' || !(await openTab())) {
      await links.open(url);
      this.emit(Events.WIDGET_BROWSER_OPENED, { url });
    }
    this.onDone();
  }
}
