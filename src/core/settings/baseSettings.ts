/**
 * The settings that the app ships with. The settings service lays the server's over them; what
 * must not change at run time is read from here.
 */
import { APP_SETTINGS } from './app';
import { APP_SCHEME } from './appAddresses';
import { buildSettings } from './buildSettings';
import { DISCOVER_CATEGORIES } from './discover';
import { ENDPOINTS } from './endpoints';

/** Whose programs the product's own are; a brand's belong to its own tenant. */
export const DEFAULT_TENANT = 'orvik';

const { domain, socketHost } = buildSettings;

const APIs = {
  ...ENDPOINTS,
  host: {
    orvik: buildSettings.apiHost,
    orvikFallbacks: buildSettings.apiFallbacks,
    crm: buildSettings.crmHost,
    crmFallbacks: buildSettings.crmFallbacks,
    staff: buildSettings.staffHost,
    staffFallbacks: buildSettings.staffFallbacks,
  },
  websocket: { sales: `${socketHost}/sales`, membership: `${socketHost}/membership` },
};

const stripe = { provider: 'stripe' };
const own = { provider: 'raderuro' };

/** How to read the link that brings somebody back from another app: "orvik://grabpay/success/stripe/<payment>". */
const redirectSchema = {
  correlationTemplate: 'provider-paymentId',
  successIndicator: { type: 'field', field: 'status', value: ['success', 'succeeded'] },
  failureIndicator: { type: 'field', field: 'status', value: ['failed', 'declined', 'cancelled', 'canceled'] },
};

export const BASE_SETTINGS = {
  APIs,
  App: APP_SETTINGS,
  /** Buckets in the secure store take precedence over those of the same name here. */
  Credentials: {
    payments: { stripe: { publishableKey: buildSettings.stripeKey } },
    orvik: {
      orvikcode: { key: buildSettings.ownCodeKey },
      installation: { key: buildSettings.installationKey },
    },
  },
  Payments: {
    config: {
      card: [stripe],
      applepay: [stripe],
      googlepay: [stripe],
      alipay: [stripe],
      grabpay: [{ ...stripe, countries: ['SG', 'MY'] }],
      paynow: [{ ...stripe, countries: ['SG'] }],
      storedvalue: [own],
      voucher: [own],
    },
    /** Those of other payment companies come from the server. */
    intentTemplates: {
      alipay: { returnURL: 'orvik://safepay/', redirectSchema },
      grabpay: { returnURL: 'orvik://grabpay/', redirectSchema },
      paynow: { returnURL: 'orvik://paynow/', redirectSchema },
    },
  },
  Discover: { enableCustom: true, categories: DISCOVER_CATEGORIES },
  timeout: 30_000,
};

export type BaseSettings = typeof BASE_SETTINGS;

export const getAPIs = (): BaseSettings['APIs'] => BASE_SETTINGS.APIs;

export const getAPI = <Name extends keyof BaseSettings['APIs']>(name: Name): BaseSettings['APIs'][Name] =>
  BASE_SETTINGS.APIs[name];

export const getSyncConfig = (): BaseSettings['App']['sync'] => BASE_SETTINGS.App.sync;

/** The app section without its secret, for those who hand it on. */
export function getAppConfig(): BaseSettings['App'] {
  const { App } = BASE_SETTINGS;
  return { ...App, app: { ...App.app, secret: '' } };
}

export function getDeepLinkConfig(): { customScheme: string; httpsDomains: string[] } {
  const hosts = ['app.', 'menu.', 'card.', 'receipt.', 'code.', ''].map((name) => `https://${name}${domain}`);
  return { customScheme: `${APP_SCHEME}//`, httpsDomains: hosts };
}

export function getSettings() {
  return { APIs: getAPIs(), deepLinks: getDeepLinkConfig(), timeout: BASE_SETTINGS.timeout };
}

export const getPermissionCooldownHours = (): number => BASE_SETTINGS.App.app.permissionCooldownHours;
