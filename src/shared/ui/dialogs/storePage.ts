import { links } from '@/platform/links';

const STORE_PAGE = 'market://details?id=';
const OWN_PACKAGE = 'me.orvik';

/** Fails on a phone without a store. */
export const openStorePage = (packageName = OWN_PACKAGE): Promise<void> => links.open(STORE_PAGE + packageName);
