/**
 * Tells whether the phone is in one of the brand's networks, and signs the person in where a network asks
 * for it: a phone that is connected without reaching the internet stands before such a page.
 */
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { renderTemplate } from '@/core/util/templates';
import type { Permission } from '@/data/records/device/permission';
import { readAddress } from '@/platform/address';
import { links } from '@/platform/links';
import type { NetworkState } from '@/platform/network/types';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { requestSSO } from '@/shared/signOn/requestSSO';
import { renderScript } from '@/shared/signOn/scriptText';
import { hostOf, isHostWarm } from '@/shared/signOn/warmHosts';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast, showSuccessToast } from '@/shared/ui/overlays/toasts';
import { BaseWidget } from '../baseWidget';
import type { WidgetServices } from '../services';

const log = logger('WifiWidget');
const TIMEOUT_MS = 10_000;
const ANY = '*';
const READABLE: readonly string[] = [PermissionStatus.ALLOWED, PermissionStatus.LIMITED];

interface Services extends WidgetServices {
  permissionRepository: WidgetServices['permissionRepository'] & {
    checkPermission(feature: PermissionFeature): Promise<Pick<Permission, 'status'>>;
  };
}

/** What the widget's sign shows. */
export interface WifiConnection {
  readonly isOnline: boolean;
  readonly isConnected: boolean;
}

export class WifiWidget extends BaseWidget<Services> {
  private ssid = '';
  private isOnline = false;
  private isConnected = false;
  /** The network of the brand's that others have heard of, once for each stay. */
  private toldOf = '';
  private signingOn: Promise<void> | null = null;
  /** Android tells the name of a network only to who may know where the phone is. */
  private mayReadName = true;
  private isNameHidden = false;

  get connection(): WifiConnection {
    const { isOnline, isConnected } = this;
    return { isOnline, isConnected };
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    this.follow(Events.NETWORK_CHANGED, () => this.followNetwork());
    this.follow(Events.APP_RESUME, () => {
      this.isConnected = false;
      return this.look();
    });
    this.follow(Events.PERMISSION_STATUS_CHANGED, ({ feature }) => {
      if (feature === PermissionFeature.LOCATION) return this.look();
    });
  }

  override async activate(): Promise<void> {
    await super.activate();
    await this.look();
    if (!this.isNameHidden || this.isOnline) return;
    this.emit(Events.UI_HAPTIC_FEEDBACK, { type: 'call', reason: 'wifi_permission_missing' });
  }

  protected async open(): Promise<void> {
    await this.look();
    if (this.isNameHidden) await this.askForName();
    const [named] = this.networks.map(({ ssid }) => ssid).filter((ssid) => ssid && ssid !== ANY);
    if (this.isConnected) await showSuccessToast(translate('widgets.wifiConnectedTo', { ssid: this.ssid }));
    else if (this.isNameHidden) await this.askForLocation();
    else if (this.ssid && this.portal) await this.signOnVisibly();
    else if (typeof named === 'string') {
      await this.leadToSettings(this.label, translate('widgets.wifiSettingsMessage', { ssid: named }));
    }
    this.onDone();
  }

  private async signOnVisibly(): Promise<void> {
    this.emit(Events.UI_LOADING_SHOW, {});
    await this.signOn();
    this.emit(Events.UI_LOADING_HIDE, {});
    // After a sign-out the failure is nobody's business any more.
    if (!this.isConnected && !this.isDestroyed) await showErrorToast(translate('widgets.wifiSignInFailed'));
  }

  /** The system's own question first; a person who has refused it for good is led to the settings. */
  private async askForName(): Promise<void> {
    if (!(await this.services.permissionRepository.requestPermission(PermissionFeature.LOCATION))) return;
    await NetworkMonitor.refreshNetworkState();
    await this.look();
  }

  private get networks(): readonly PlainObject[] {
    return objectsIn(this.definition.param.config);
  }

  private findNetwork(): PlainObject | undefined {
    return this.networks.find(({ ssid }) => ssid === this.ssid || ssid === ANY);
  }

  private async look(): Promise<void> {
    try {
      const { status } = await this.services.permissionRepository.checkPermission(PermissionFeature.LOCATION);
      this.mayReadName = READABLE.includes(status);
    } catch (cause) {
      log.warn('The permission for the location is unknown', {}, cause);
    }
    const state = NetworkMonitor.getCurrentState();
    if (state && !this.isDestroyed) this.read(state);
  }

  private async followNetwork(): Promise<void> {
    const state = NetworkMonitor.getCurrentState();
    if (!state) return;
    this.read(state);
    if (state.isConnected && this.ssid && this.findNetwork() && !this.isConnected) await this.signOn();
  }

  private read({ isConnected, isInternetReachable, type, details }: NetworkState): void {
    this.ssid = details?.ssid ?? '';
    this.isOnline = isInternetReachable ?? isConnected;
    this.isNameHidden = type === 'wifi' && !this.ssid && !this.mayReadName;
    const isKnown = this.isOnline && this.ssid !== '' && this.networks.some(({ ssid }) => ssid === this.ssid);
    const { id, key, kind, cardId, ssid } = this;
    if (isKnown && ssid !== this.toldOf) this.emit(Events.WIDGET_CONNECT_WIFI, { id, key, kind, cardId, ssid });
    this.toldOf = isKnown ? ssid : '';
    this.connect(isKnown);
  }

  private connect(isConnected: boolean, isHeard = true): void {
    if (isConnected && !this.isConnected && isHeard) this.emit(Events.UI_PLAY_SOUND, { sound: 'wifion' });
    this.isConnected = isConnected;
    this.updateLabel(translate(this.words));
    this.announce();
  }

  private get words(): TranslationKey {
    if (this.isConnected) return 'widgets.wifiConnected';
    return this.ssid && this.findNetwork() ? 'widgets.wifiSignIn' : 'widgets.wifi';
  }

  private signOn(): Promise<void> {
    this.signingOn ??= this.signOnAtPortal().finally(() => {
      this.signingOn = null;
    });
    return this.signingOn;
  }

  /**
   * Where the network wants people to sign in. Anybody can give theirs the same name, and answer there for an address
   * without HTTPS: iPhones open those of a local network.
   */
  private get portal() {
    const sso = getField(this.findNetwork(), 'sso', 'object');
    const context = { ...this.context, ...getField(sso, 'credentials', 'object'), now: Date.now() };
    const [uri = '', successUri] = [getText(sso, 'uri'), getText(sso, 'successUri')].map(
      (address) => address && renderTemplate(address, context, true),
    );
    return sso && readAddress(uri)?.startsWith('https:') ? { sso, context, uri, successUri } : undefined;
  }

  /** At the network's own page, by its login script. */
  private async signOnAtPortal(): Promise<void> {
    const { portal } = this;
    if (!portal) return;
    const { sso, context, uri, successUri } = portal;
    try {
      const isSignedOn = isHostWarm(hostOf(successUri || uri));
      if (!isSignedOn) {
        await requestSSO(this.id, this.services.eventEmitter, {
          uri,
          successUri,
          injectJS: renderScript(getText(sso, 'script.login') ?? '', context),
          incognito: getField(sso, 'options.incognito', 'flag') ?? false,
          timeout: getField(sso, 'options.timeout', 'number') ?? TIMEOUT_MS,
          ttl: getField(sso, 'options.ttl', 'number'),
        });
      }
      if (!this.isDestroyed) this.connect(true, !isSignedOn);
    } catch (cause) {
      log.warn('The person could not be signed in to a network', { widgetId: this.id }, cause);
    }
  }

  private askForLocation(): Promise<void> {
    const feature = translate('permissions.features.location');
    const title = translate('permissions.required', { feature });
    return this.leadToSettings(title, translate('permissions.generalRequiredMessage'));
  }

  private async leadToSettings(title: string, message: string): Promise<void> {
    const chosen = await showSystemDialog({
      title,
      message,
      buttons: [
        { title: translate('buttons.cancel'), style: 'cancel' },
        { title: translate('permissions.openSettings') },
      ],
    });
    if (chosen !== 1) return;
    await links.openAppSettings().catch((cause: unknown) => log.info('The settings did not open', {}, cause));
  }
}
