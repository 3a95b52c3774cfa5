/** Who is behind a host: its brand, as far as a card program or its merchant names it. */
import { isOwnHost } from '@/core/settings/appAddresses';
import { parseJson } from '@/core/util/objects';
import { type Address, hostOf, isOnWeb, isPrivate, readAddress } from '@/platform/address';
import type { Database } from '@/platform/database/types';
import { getRealmInstance } from '../database/handle';
import type { CardMaster } from '../records/cards/cardMaster';
import type { Merchant } from '../records/places/merchant';

const NONE: Address[] = [];

/** An address in the middle of other words, such as a link in an article, is not the brand's own. */
function addressesIn(value: unknown, except?: string): Address[] {
  if (typeof value === 'string') {
    if (!/(?:http|ws)s?:/i.test(value)) return NONE;
    // What has many members is stored as text.
    if (/^[[{]/.test(value)) return addressesIn(parseJson(value), except);
    const address = /^(?:http|ws)/i.test(value) ? readAddress(value) : undefined;
    return address ? [address] : NONE;
  }
  if (typeof value !== 'object' || value === null) return NONE;
  const found: Address[] = [];
  // Also what a stored record inherits. To copy it first takes much longer.
  for (const name in value) if (name !== except) found.push(...addressesIn(Reflect.get(value, name), except));
  return found;
}

interface Site {
  /** Without "www.", which is never somebody else's. */
  readonly host: string;
  readonly isSafe: boolean;
}

const siteOf = (address: Address): Site => ({
  host: hostOf(address).replace(/^www\./, ''),
  isSafe: /^(?:https|wss):/.test(address),
});

/** The site itself, or what lies below it. */
const isWithin = (page: Site, { host, isSafe }: Site): boolean =>
  `.${page.host}`.endsWith(`.${host}`) && (page.isSafe || !isSafe);

type Program = Pick<CardMaster, 'id' | 'merchantId'>;

const ownerOf = ({ id, merchantId }: Program): string => merchantId || id;

interface Named extends Site {
  readonly owner: string;
}

/** To read hundreds of programs takes long, and it is asked of each address. */
const named = new WeakMap<Database, readonly Named[]>();

function sitesIn(database: Database): readonly Named[] {
  const known = named.get(database);
  if (known) return known;
  const read = <T>(type: string, ownerOf: (record: T) => string): Named[] =>
    [...database.objects<T>(type)].flatMap((record) =>
      addressesIn(record).map((address) => ({ owner: ownerOf(record), ...siteOf(address) })),
    );
  const sites = [...read<CardMaster>('CardMaster', ownerOf), ...read<Merchant>('Merchant', ({ id }) => id)];
  named.set(database, sites);
  const forget = (types: ReadonlySet<string>): void => {
    if (!types.has('CardMaster') && !types.has('Merchant')) return;
    named.delete(database);
    database.removeChangeListener(forget);
  };
  database.addChangeListener(forget);
  return sites;
}

/** The brands that name its host. */
function ownersOf(address: Address): ReadonlySet<string> {
  const site = siteOf(address);
  const naming = isOnWeb(address) ? sitesIn(getRealmInstance()).filter((known) => isWithin(site, known)) : [];
  return new Set(naming.map(({ owner }) => owner));
}

/** A host that several brands share is nobody's, and so are the product's, and what stands in somebody's home. */
export function isOfBrand(address: Address, cardMaster: Program | undefined): boolean {
  if (!cardMaster || isPrivate(address) || isOwnHost(hostOf(address))) return false;
  const owners = ownersOf(address);
  return owners.size === 1 && owners.has(ownerOf(cardMaster));
}

export const isOfSomeBrand = (page: Address): boolean => ownersOf(page).size > 0;

const isOfOthers = (address: Address, cardMaster: Program | undefined): boolean =>
  [...ownersOf(address)].some((owner) => !cardMaster || owner !== ownerOf(cardMaster));

/** The pages that the program names for its widgets, and the `usual` one of a widget that has it from its card. */
const pagesOf = (cardMaster: CardMaster | undefined, usual: string): Address[] => [
  ...addressesIn(cardMaster?.widgets, 'sso'),
  ...addressesIn(usual),
];

/** Those on the page's site, which may have sent the person there from another one: to HTTPS, or to or from its "www.". */
function pagesBeside(page: Address, cardMaster: CardMaster | undefined, usual: string): Address[] {
  const site = siteOf(page);
  const isBeside = (own: Site): boolean => own.host === site.host && isWithin(site, own);
  return isOnWeb(page) ? pagesOf(cardMaster, usual).filter((own) => isBeside(siteOf(own))) : [];
}

/** On the site of one of them, or on a site below. */
const isWithinOwn = (page: Address, cardMaster: CardMaster | undefined, usual: string): boolean =>
  pagesOf(cardMaster, usual).some((own) => isWithin(siteOf(page), siteOf(own)));

/**
 * Whether a page lies on the site of one of them, and so speaks for the program's card. Brands also send people on to a
 * site below, such as "order." or "m.", which is theirs as long as no other brand names a host there.
 */
export function isOnOwnSite(page: string, cardMaster: CardMaster | undefined, usual = ''): boolean {
  const address = readAddress(page);
  if (address === undefined) return false;
  if (pagesBeside(address, cardMaster, usual).length > 0) return true;
  return isWithinOwn(address, cardMaster, usual) && isOfBrand(address, cardMaster);
}

const pathOf = (address: Address): string => new URL(address).pathname.replace(/\/+$/, '');

/** Some servers take these for steps, too, and would lead out of the folder. */
const HIDDEN_STEPS = /%2[ef]|%5c|\.\.;/i;

const isBelow = (page: Address, own: Address): boolean =>
  pathOf(page) === pathOf(own) ||
  (pathOf(own) !== '' && pathOf(page).startsWith(`${pathOf(own)}/`) && !HIDDEN_STEPS.test(pathOf(page)));

/**
 * Whether a page that anybody can have named opens for the program, and so speaks for its card. Where other brands have
 * pages on the host, too, it lies below one of the program's own: once it is open, it could give itself any path.
 */
export function mayOpenFor(cardMaster: CardMaster | undefined, page: Address, usual = ''): boolean {
  // The product's hosts have pages of brands that this phone has never heard of.
  const isShared = isOwnHost(hostOf(page)) || isOfOthers(page, cardMaster);
  if (!isShared) return isOnOwnSite(page, cardMaster, usual);
  return pagesBeside(page, cardMaster, usual).some((own) => isBelow(page, own));
}

/** Not where only other brands are at home: the widget's script would run in pages that know the person by those. */
export const maySignOnAt = (address: Address, cardMaster: CardMaster | undefined, usual: string): boolean =>
  !isOfOthers(address, cardMaster) || isWithinOwn(address, cardMaster, usual);
