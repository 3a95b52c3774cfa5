/** Takes links of the app apart: its own scheme, and the product's web addresses, which say the same. */
import { APP_SCHEME, isOwnHost } from '@/core/settings/appAddresses';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { decodeEscapes, parseURL } from '@/core/util/url';
import { isOrvikCode } from '@/scanning/ownCodes';

export interface AppLink {
  /** In the app's own scheme, whatever it was before. */
  readonly url: string;
  /** An empty one keeps its place: links of payments count them. */
  readonly segments: readonly string[];
  readonly query: Readonly<Record<string, string>>;
}

const SCHEME = `${APP_SCHEME}//`;
const LONGEST = 2048;

/** Null for what is none of ours, or too long to be. */
export function readAppLink(url: string): AppLink | null {
  const [, scheme = '', host = '', rest = ''] = /^([a-z][a-z\d+.-]*):\/\/([^/?#]*)\/?(.*)$/is.exec(url) ?? [];
  const isOurPage = isOwnHost(host) && /^https?$/i.test(scheme);
  const isOurs = isOurPage || `${scheme.toLowerCase()}://` === SCHEME;
  if (!isOurs) return null;
  const own = isOurPage ? `${SCHEME}${rest}` : `${SCHEME}${url.slice(SCHEME.length)}`;
  if (own.length > LONGEST) return null;
  const path = own.slice(SCHEME.length).replace(/[?#].*$/s, '');
  // The host is the first word, so one has to be there.
  const query = parseURL(own)?.params ?? {};
  return { url: own, segments: path.split('/').map(decodeEscapes), query };
}

/** The short words of invitations that people send each other: https://<app host>/<6 letters>. */
const INVITATION = /^[a-z\d]{6}$/i;

/** The code behind an invitation, which a browser may show as an address of the app. */
export function invitationOf({ segments: [code = '', ...more] }: AppLink): string | null {
  const link = `${BASE_SETTINGS.App.installLink.baseUrl}/${code}`;
  return INVITATION.test(code) && more.every((segment) => !segment) && isOrvikCode(link) ? link : null;
}
