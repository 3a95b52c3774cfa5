/** Which of the apps that the settings ask about are on the phone. */

import { getCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { type AppListConfig, applyAppLimit, getAppIdsForCountry, getAppListConfig } from '../service/appList';

export const WHATSAPP_APP = { uriScheme: 'whatsapp://', packageName: 'com.whatsapp' } as const;

interface KnownApp {
  id: string;
  /** Asked for in their order. Each must also stand in the build's list of links that the app may ask about. */
  urlSchemes: readonly string[];
  displayName: string;
}

export const KNOWN_APPS: readonly KnownApp[] = [
  { id: 'facebook', urlSchemes: ['fb://'], displayName: 'Facebook' },
  { id: 'fb-messenger', urlSchemes: ['fb-messenger://', 'fb-messenger-public://'], displayName: 'Messenger' },
  { id: 'instagram', urlSchemes: ['instagram://'], displayName: 'Instagram' },
  { id: 'whatsapp', urlSchemes: [WHATSAPP_APP.uriScheme], displayName: 'WhatsApp' },
  { id: 'line', urlSchemes: ['line://'], displayName: 'LINE' },
  { id: 'telegram', urlSchemes: ['telegram://', 'tg://'], displayName: 'Telegram' },
  { id: 'twitter', urlSchemes: ['twitter://'], displayName: 'X' },
  { id: 'paypal', urlSchemes: ['paypal://'], displayName: 'PayPal' },
  { id: 'alipay', urlSchemes: ['alipay://'], displayName: 'Alipay' },
  { id: 'wechat', urlSchemes: ['wechat://'], displayName: 'WeChat' },
  { id: 'tng', urlSchemes: ['tngdwallet://'], displayName: "Touch 'n Go" },
  { id: 'googlemaps', urlSchemes: ['googlemaps://'], displayName: 'Google Maps' },
  { id: 'uber', urlSchemes: ['uber://'], displayName: 'Uber' },
  { id: 'grab', urlSchemes: ['grab://'], displayName: 'Grab' },
  { id: 'gojek', urlSchemes: ['gojek://'], displayName: 'Gojek' },
  { id: 'foodpanda', urlSchemes: ['foodpanda://'], displayName: 'foodpanda' },
  { id: 'shopee', urlSchemes: ['shopee://'], displayName: 'Shopee' },
  { id: 'lazada', urlSchemes: ['lazada://'], displayName: 'Lazada' },
  { id: 'amazon', urlSchemes: ['amazon://'], displayName: 'Amazon' },
];

const log = logger('Installation');

async function isInstalled({ urlSchemes }: KnownApp): Promise<boolean> {
  for (const scheme of urlSchemes) {
    // A question that fails is a no.
    if (await links.canOpen(addressOf(scheme)).catch(() => false)) return true;
  }
  return false;
}

/** Sorted ids. Never fails. */
export async function getInstalledAppList(country = getCountry(), config?: AppListConfig): Promise<string[]> {
  try {
    const wanted = applyAppLimit(getAppIdsForCountry(config ?? getAppListConfig(), country));
    const apps = KNOWN_APPS.filter(({ id }) => wanted.includes(id));
    const installed = await Promise.all(apps.map(isInstalled));
    return apps
      .filter((_, index) => installed[index])
      .map(({ id }) => id)
      .sort();
  } catch (cause) {
    log.error('App list detection failed', cause);
    return [];
  }
}
