/**
 * The brands' own sites, with pages for those whom they know. Somebody signs in by a form or by a
 * token that the app signs, and is then known by a cookie, on all of these sites at once: they
 * share one host. A browser's stand-in of a web view sends and gets its cookies in other headers.
 */
import { createHmac } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { isObject, type PlainObject } from '@/core/util/objects';
import { COOKIE_HEADER, SET_COOKIE_HEADER } from '@/platform/webData/played';
import { printCode } from '@/scanning/testing/paper';
import type { Peer } from '../call';
import { signOnKey } from '../cardTokens';
import { mobileKey } from '../codes';
import { findBooks, suggestBooks } from '../web/books';
import { webPage } from '../web/webPage';
import { BRANDS } from '../world/brands';
import { masterId } from '../world/cardMasters';
import { codes } from '../world/codes';
import { picture } from '../world/pictures';
import { readBody } from './body';
import { withOwnAddress } from './exchange';
import { ApiFailure } from './failure';
import { depart, type Faults, meet } from './faults';

const COOKIE = 'member';
const HOUR = 3600;
const TICKET_SECONDS = 60;

/** Each site's page for members. */
const HOMES = { aerolune: 'trips', pagewright: 'shelf' } as const;

interface Reply {
  page?: string;
  /** For scripts and apps. */
  data?: unknown;
  /** Where to go instead, on the same site. */
  goTo?: string;
  /** Whom the visitor turned out to be; null for nobody any more. */
  member?: string | null;
}

interface Visit {
  url: URL;
  fields: PlainObject;
  request: IncomingMessage;
  peer: Peer;
}

function memberOf({ request, url, peer }: Visit): string | null {
  const cookies = String(request.headers[COOKIE_HEADER] ?? request.headers.cookie ?? '');
  const sealed = cookies
    .split('; ')
    .find((cookie) => cookie.startsWith(`${COOKIE}=`))
    ?.slice(COOKIE.length + 1);
  return peer.sessions.open(url.searchParams.get('ticket') ?? '') ?? peer.sessions.open(sealed ?? '');
}

const nameOf = (peer: Peer, personId: string): string => String(peer.records.find('person', personId)?.row.givenName);

const includes = (list: unknown, name: string, value: string): boolean =>
  Array.isArray(list) && list.some((entry) => isObject(entry) && entry[name] === value);

function findMember(peer: Peer, { email, phone }: PlainObject): string | null {
  const known = peer.records
    .all('person')
    .find(
      ({ row }) =>
        includes(row.emailList, 'address', String(email)) &&
        includes(row.phoneList, 'fullNumber', mobileKey(String(phone))),
    );
  return known?.row.id ?? null;
}

/**
 * Who holds the card whose key has signed the app's token. What the token says of people, anybody could have written who has
 * a card.
 */
function readToken({ request, peer }: Visit): string {
  const token = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
  const [head, payload = '', signature] = token.split('.');
  const isSigner = (cardId: string): boolean =>
    createHmac('sha256', signOnKey(cardId)).update(`${head}.${payload}`).digest('base64url') === signature;
  const signer = peer.records
    .all('card')
    .find(({ row }) => row.masterId === masterId('aerolune') && !row.deletedAt && isSigner(row.id));
  const { exp } = signer ? JSON.parse(Buffer.from(payload, 'base64url').toString()) : {};
  if (!signer?.owner || !(exp * 1000 > Date.now())) throw new ApiFailure(401, 'request_unauthorized');
  return signer.owner;
}

function memberSite(brand: keyof typeof HOMES, page: string, visit: Visit): Reply | null {
  const { request, fields, peer } = visit;
  const home = HOMES[brand];
  const login = (news: string): Reply => {
    const { name, color } = BRANDS[brand];
    return { page: webPage('login', { brand: name, color, news, logo: picture(`${brand}-logo`) }) };
  };
  if (request.method === 'POST') {
    if (page === 'session') return { member: readToken(visit) };
    if (page === 'logout') return { member: null, goTo: 'login' };
    if (page !== 'login') return null;
    const member = findMember(peer, fields);
    // The cookie comes with the page that follows: what a redirection sets, a stand-in cannot see.
    return member
      ? { goTo: `${home}?ticket=${peer.sessions.issue(member, TICKET_SECONDS)}` }
      : login('Nobody has this address and number.');
  }
  const member = memberOf(visit);
  if (page === 'login') return member ? { goTo: home } : login(`${BRANDS[brand].programme} is for members.`);
  if (page !== home) return null;
  return member ? { page: webPage(home, { name: nameOf(peer, member) }), member } : { goTo: 'login' };
}

/** Anybody may look for a book. */
function bookshop(page: string, { url }: Visit): Reply | null {
  const query = url.searchParams.get('q') ?? '';
  if (page === 'suggest.json') return { data: suggestBooks(query) };
  if (page !== 'books') return null;
  const books = findBooks(query);
  const titles =
    books.map(({ title, price }) => `${title}, ${price}`).join('\n') || 'Nothing yet. Ask us, we like to look.';
  return { page: webPage('books', { query, titles, count: books.length }) };
}

/** For those who want to try the scanner. */
async function codesPage(): Promise<Reply> {
  const printed = Object.values(codes()).map(async (code) => ({ ...code, picture: await printCode(code) }));
  return { page: webPage('codes', { codes: JSON.stringify(await Promise.all(printed)) }) };
}

function find(visit: Visit): Reply | null | Promise<Reply> {
  const [, , brand = '', page = ''] = visit.url.pathname.split('/');
  const found = brand === 'pagewright' ? bookshop(page, visit) : null;
  if (found) return found;
  if (brand === 'aerolune' || brand === 'pagewright') return memberSite(brand, page, visit);
  if (visit.request.method !== 'GET') return null;
  const path = `${brand}/${page}`;
  if (path === 'orvik/codes') return codesPage();
  if (path === 'bank/pay') return { page: webPage('bank', Object.fromEntries(visit.url.searchParams)) };
  if (path === 'umaroku/queue') return { page: webPage('queue', { tea: masterId('kettlewren') }) };
  return path === 'fennmark/recipes' ? { page: webPage('recipes', Object.fromEntries(visit.url.searchParams)) } : null;
}

/** Sends the page of a brand's site, and says whether there was one. */
export async function sendSite(
  url: URL,
  peer: Peer,
  faults: Faults,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  if (!url.pathname.startsWith('/sites/')) return false;
  const met = faults.take(`File${url.pathname}`);
  await meet(met, response);
  const fields = request.method === 'POST' ? (await readBody(request)).fields : {};
  const reply = await find({ url, fields, request, peer });
  if (!reply) return false;
  await depart(met);
  const { page, data = {}, goTo, member } = reply;
  if (member !== undefined) {
    const value = member === null ? '; Max-Age=0' : peer.sessions.issue(member, HOUR);
    const cookie = `${COOKIE}=${value}; Path=/; HttpOnly`;
    response.setHeader('Set-Cookie', cookie);
    response.setHeader(SET_COOKIE_HEADER, cookie);
  }
  if (goTo) response.writeHead(303, { Location: goTo }).end();
  else if (page === undefined)
    response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(data));
  else {
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' });
    response.end(withOwnAddress(page, request));
  }
  return true;
}
