import { links } from '@/platform/links';

const PAGE_IN_STORE = 'market://details?id=';
const PAGE_ON_THE_WEB = 'https://play.google.com/store/apps/details?id=';
const OWN_PACKAGE = 'me.orvik';

/** An app's page in the store, or its page on the web on a phone without a store. Answers what it opened. */
export async function openStoreListing(appId = OWN_PACKAGE): Promise<string> {
  const page = PAGE_IN_STORE + appId;
  try {
    await links.open(page);
    return page;
  } catch {
    await links.open(PAGE_ON_THE_WEB + appId);
    return PAGE_ON_THE_WEB + appId;
  }
}
