import { IS_IOS } from '@/core/device/deviceFacts';
import { buildSettings } from '@/core/settings/buildSettings';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';

const [PAGE_IN_STORE, PAGE_ON_THE_WEB, OWN_ID] = IS_IOS
  ? ['itms-apps://apps.apple.com/app/id', 'https://apps.apple.com/app/id', buildSettings.appStoreId]
  : ['market://details?id=', 'https://play.google.com/store/apps/details?id=', 'me.orvik'];

/** An app's page in the store, or its page on the web on a phone without a store. Answers what it opened. */
export async function openStoreListing(appId = OWN_ID): Promise<string> {
  const page = PAGE_IN_STORE + appId;
  try {
    await links.open(addressOf(page));
    return page;
  } catch {
    await links.open(addressOf(PAGE_ON_THE_WEB + appId));
    return PAGE_ON_THE_WEB + appId;
  }
}
