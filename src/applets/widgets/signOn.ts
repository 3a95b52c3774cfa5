/** Signs the person in at a brand's site before its page opens: by the site's own login page, or by a signed token. */

import { detachCard } from '@/actions/detach';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getField, getText, getValue, isFilled, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { maySignOnAt } from '@/data/repositories/brandHosts';
import { type Address, addressOf } from '@/platform/address';
import { sendHttp } from '@/platform/http';
import { encodeJWT } from '@/remote/api/request/signing';
import { requestSSO } from '@/shared/signOn/requestSSO';
import { escapeForScript } from '@/shared/signOn/scriptText';
import { setCookie } from '@/shared/signOn/setCookie';
import { hostOf, isHostWarm, recordSSOSuccess } from '@/shared/signOn/warmHosts';
import type { WidgetContext } from '@/widgets/types';

const TIMEOUT_MS = 10_000;
const TOKEN_SITE_MS = 1_800_000;
/** Browsers hide `set-cookie` from scripts; there the brands' stand-ins send it under this name, too. */
const COOKIE_HEADERS = ['x-played-set-cookie', 'set-cookie'];

interface SignOn {
  readonly widgetId: string;
  readonly sso: PlainObject;
  /** The page that the person wants to see. */
  readonly address: string;
  readonly context: WidgetContext;
  readonly bus: EventBus;
}

const successAddress = ({ sso, address }: Pick<SignOn, 'sso' | 'address'>): string =>
  getText(sso, 'successUri') || address;

export const isSignedOn = (signOn: Pick<SignOn, 'sso' | 'address'>): boolean =>
  isHostWarm(hostOf(successAddress(signOn)));

/** The site knows the person no longer, whatever it had promised. */
export const forgetSignOn = (signOn: Pick<SignOn, 'sso' | 'address'>): boolean =>
  recordSSOSuccess(hostOf(successAddress(signOn)), 0);

function profileOf({ card, person, personId, cardId }: WidgetContext): PlainObject {
  const form: unknown = Reflect.get(card, 'formData');
  const [email, phone] = [getText(person, 'emailList.0.address'), getText(person, 'phoneList.0.fullNumber')];
  return { ...(isObject(form) && form), personId, cardId, email, phone };
}

/** The brand's own values, and who the person is; nothing else that they have entered takes the place of one. */
function loginValues({ secret: _, ...credentials }: PlainObject, context: WidgetContext): PlainObject {
  const { email, phone, givenName, familyName } = profileOf(context);
  const person = Object.entries({ email, phone, givenName, familyName }).filter(([, value]) => isFilled(value));
  return { ...credentials, ...Object.fromEntries(person) };
}

function fillIn(script: string, values: PlainObject): string {
  return script.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    return ['string', 'number', 'boolean'].includes(typeof value) ? escapeForScript(String(value)) : placeholder;
  });
}

/** What the token says of the person: what the brand asks for, or who they are. */
function claimsOf(payload: unknown, context: WidgetContext): PlainObject {
  const profile = profileOf(context);
  const timestamp = Date.now();
  const wanted = objectsIn(payload);
  if (wanted.length === 0) {
    const { personId, cardId, email } = profile;
    return { cardId, masterId: context.cardMaster.id, personId, email, timestamp };
  }
  const facts = { card: detachCard(context.card), profile };
  const claims = wanted.flatMap(Object.entries).map(([name, path]) => [name, getValue(facts, String(path))]);
  return { timestamp, ...Object.fromEntries(claims) };
}

/** A site may let in whomever a signed address belongs to, and people can type anybody's. */
function withoutUnverified(claims: PlainObject, { person }: WidgetContext): PlainObject {
  const verified = [...(person?.emailList ?? [])].flatMap(({ address, valid }) => (valid ? [address] : []));
  const isUnverified = (value: unknown) =>
    typeof value === 'string' && /\S@\S/.test(value) && !verified.includes(value);
  return JSON.parse(JSON.stringify(claims, (_name, value) => (isUnverified(value) ? undefined : value)));
}

function siteAt(written: string, { address, context }: SignOn): Address {
  const site = addressOf(written);
  if (!maySignOnAt(site, context.cardMaster, address)) throw new Error('The site to sign on at is another brand’s');
  return site;
}

async function byToken(secret: string, signOn: SignOn): Promise<void> {
  const { sso, address, context, widgetId, bus } = signOn;
  const written = getText(sso, 'endpoint');
  if (!written) return;
  const endpoint = siteAt(written, signOn);
  const claims = withoutUnverified(claimsOf(sso.payload, context), context);
  const reply = await sendHttp({
    method: 'POST',
    url: endpoint,
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${encodeJWT(claims, secret)}` },
    body: JSON.stringify({ goto: address }),
    timeout: getField(sso, 'options.timeout', 'number') ?? TIMEOUT_MS,
  });
  if (reply.status >= 400) throw new Error(`The site refused the sign-on: ${reply.status}`);
  const cookie = COOKIE_HEADERS.map((name) => reply.headers[name]).find(Boolean);
  if (!cookie) return;
  await setCookie(endpoint, cookie);
  for (const site of [endpoint, address]) recordSSOSuccess(hostOf(site), TOKEN_SITE_MS);
  bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId });
}

export async function signOnAtSite(signOn: SignOn): Promise<void> {
  const { sso, address, context, widgetId, bus } = signOn;
  if (isSignedOn(signOn)) return;
  const script = getText(sso, 'script.login');
  const credentials = getField(sso, 'credentials', 'object') ?? {};
  const secret = getText(credentials, 'secret');
  if (!script) {
    if (!secret)
      throw new Error(`Invalid SSO configuration for ${widgetId}: requires script.login or credentials.secret`);
    return byToken(secret, signOn);
  }
  await requestSSO(widgetId, bus, {
    uri: siteAt(getText(sso, 'uri') || getText(sso, 'endpoint') || address, signOn),
    injectJS: fillIn(script, loginValues(credentials, context)),
    successUri: siteAt(successAddress(signOn), signOn),
    incognito: getField(sso, 'options.incognito', 'flag') ?? true,
    timeout: getField(sso, 'options.timeout', 'number') ?? TIMEOUT_MS,
    ttl: getField(sso, 'options.ttl', 'number'),
  });
}
