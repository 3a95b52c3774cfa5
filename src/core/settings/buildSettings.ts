/**
 * What a build brings with it: where it talks to, and the keys it was given. Everything comes
 * from the environment of the build, so the source holds no key. Expo writes a variable into
 * the bundle only where it is spelled out like this.
 */

const DEVELOPMENT_BACKEND = 'http://127.0.0.1:4600';

const environment = process.env.EXPO_PUBLIC_ENV || 'prod';
const domain = process.env.EXPO_PUBLIC_DOMAIN || 'orvik.example';
const ownBackend = process.env.NODE_ENV === 'production' ? `https://api.${domain}` : DEVELOPMENT_BACKEND;
const apiHost = process.env.EXPO_PUBLIC_API_HOST || ownBackend;
/** The development backend takes any key, and has this one on its own codes; a released app must bring those of its backend. */
const developmentKey = process.env.NODE_ENV === 'production' ? '' : 'local';

/** Addresses as one text with commas between them. */
const hosts = (list = ''): string[] =>
  list
    .split(',')
    .map((host) => host.trim())
    .filter(Boolean);

export const buildSettings = {
  environment,
  isProduction: environment === 'prod',
  /** Package id of the test app; an app whose id contains it is a test build. */
  testPackageId: process.env.EXPO_PUBLIC_TEST_PACKAGE_ID || 'app.orvik.test',
  /** The number of the app's page in Apple's store. */
  appStoreId: process.env.EXPO_PUBLIC_APP_STORE_ID || '',
  domain,
  /** Short links, which people type or read out, lead into the app like those of the domain. */
  shortLinkHost: process.env.EXPO_PUBLIC_SHORT_LINK_HOST || `go.${domain}`,
  /** Only the backend of development does without HTTPS, and it has the legal pages, too. */
  legalOrigin: apiHost.startsWith('http:') ? apiHost : `https://${domain}`,

  apiHost,
  apiFallbacks: hosts(process.env.EXPO_PUBLIC_API_FALLBACK_HOSTS),
  crmHost: process.env.EXPO_PUBLIC_CRM_HOST || apiHost,
  crmFallbacks: hosts(process.env.EXPO_PUBLIC_CRM_FALLBACK_HOSTS),
  staffHost: process.env.EXPO_PUBLIC_STAFF_HOST || apiHost,
  staffFallbacks: hosts(process.env.EXPO_PUBLIC_STAFF_FALLBACK_HOSTS),
  socketHost: process.env.EXPO_PUBLIC_SOCKET_HOST || apiHost.replace(/^http/, 'ws'),

  appSecret: process.env.EXPO_PUBLIC_APP_SECRET || '',
  /** Signs what requests say about the installation. */
  installationKey: process.env.EXPO_PUBLIC_INSTALLATION_KEY || developmentKey,
  ownCodeKey: process.env.EXPO_PUBLIC_OWN_CODE_KEY || developmentKey,
  crashReportingKey: process.env.EXPO_PUBLIC_CRASH_REPORTING_KEY || '',
  stripeKey: process.env.EXPO_PUBLIC_STRIPE_KEY || '',
  googleMapsKey: process.env.EXPO_PUBLIC_GOOGLE_MAPS_KEY || '',
  hereMapsKey: process.env.EXPO_PUBLIC_HERE_MAPS_KEY || '',
  gaodeMapsKey: process.env.EXPO_PUBLIC_GAODE_MAPS_KEY || '',
};
