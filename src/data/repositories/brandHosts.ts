/** Who is behind a host: its brand, as far as a card program or its merchant names it. */
import { isObject, parseJson } from '@/core/util/objects';
import { type Address, hostOf, isOnWeb, isPrivate, readAddress } from '@/platform/address';
import { getRealmInstance } from '../database/handle';
import { toPlainObject } from '../records/base/stringified';
import type { CardMaster } from '../records/cards/cardMaster';
import type { Merchant } from '../records/places/merchant';

/** An address in the middle of other words, such as a link in an article, is not the brand's own. */
function addressesIn(value: unknown): Address[] {
  if (typeof value === 'string') {
    const address = /^(?:http|ws)s?:/i.test(value) ? readAddress(value) : undefined;
    if (address) return [address];
    // What has many members is stored as text.
    return /^[[{]/.test(value) ? addressesIn(parseJson(value)) : [];
  }
  if (Array.isArray(value)) return value.flatMap(addressesIn);
  return isObject(value) ? Object.values(value).flatMap(addressesIn) : [];
}

const isSafe = (address: Address): boolean => /^(?:https|wss):/.test(address);

/** The site itself, or what lies below it. */
const isWithin = (address: Address, site: Address): boolean =>
  `.${hostOf(address)}`.endsWith(`.${hostOf(site).replace(/^www\./, '')}`) && (isSafe(address) || !isSafe(site));

type Program = Pick<CardMaster, 'id' | 'merchantId'>;

const ownerOf = ({ id, merchantId }: Program): string => merchantId || id;

/** The merchants that name its host, with the addresses by which they do. */
function ownersOf(address: Address): ReadonlyMap<string, readonly Address[]> {
  const database = getRealmInstance();
  const owners = new Map<string, readonly Address[]>();
  const look = (record: object, owner: string) => {
    const sites = addressesIn(toPlainObject(record)).filter((site) => isWithin(address, site));
    if (sites.length > 0) owners.set(owner, [...(owners.get(owner) ?? []), ...sites]);
  };
  for (const program of database.objects<CardMaster>('CardMaster')) look(program, ownerOf(program));
  for (const merchant of database.objects<Merchant>('Merchant')) look(merchant, merchant.id);
  return owners;
}

/** A host that several brands share is nobody's, and so is what stands in somebody's home. */
export function isOfBrand(address: Address, cardMaster: Program | undefined): boolean {
  if (!cardMaster || !isOnWeb(address) || isPrivate(address)) return false;
  const owners = ownersOf(address);
  return owners.size === 1 && owners.has(ownerOf(cardMaster));
}

const partsOf = (address: Address): string[] => new URL(address).pathname.split('/').filter(Boolean);

/** Of how many parts of its path the two are one. */
function sharedBy(page: Address, site: Address): number {
  const [parts, others] = [partsOf(page), partsOf(site)];
  const end = parts.findIndex((part, index) => part !== others[index]);
  return end < 0 ? parts.length : end;
}

const isBelow = (page: Address, site: Address): boolean => sharedBy(page, site) === partsOf(site).length;

interface Sites {
  readonly own: readonly Address[];
  readonly others: readonly Address[];
}

/** What the brand and others name on the page's host, or where nobody names that, on the one above it. */
function sitesAround(page: Address, cardMaster: Program | undefined): Sites {
  const named = [...ownersOf(page)].flatMap(([owner, sites]) => sites.map((site) => ({ owner, site })));
  const depthOf = (site: Address): number => hostOf(site).replace(/^www\./, '').length;
  const depth = Math.max(...named.map(({ site }) => depthOf(site)));
  const sitesBy = (isOwn: boolean): Address[] =>
    named.flatMap(({ owner, site }) =>
      depthOf(site) === depth && (owner === (cardMaster && ownerOf(cardMaster))) === isOwn ? [site] : [],
    );
  return { own: sitesBy(true), others: sitesBy(false) };
}

/** Servers may read them as what they stand for, and leave the folder that the path begins with. */
const hasHiddenSteps = (page: Address): boolean => /%(?:2[ef]|5c)/i.test(new URL(page).pathname);

const nearest = (page: Address, sites: readonly Address[]): number =>
  Math.max(-1, ...sites.map((site) => sharedBy(page, site)));

/**
 * Whether the page is another brand's where several have theirs on one host: it belongs to the one that names the nearest
 * address, and must have that many parts of its path in common with one. Anybody can name anything: an address that the
 * brand names as well makes nothing theirs.
 */
function isNearerToOthers(page: Address, { own, others }: Sites, least: number): boolean {
  const isKnown = (site: Address) => own.some((known) => isBelow(known, site) && isBelow(site, known));
  const theirs = nearest(
    page,
    others.filter((site) => !isKnown(site)),
  );
  if (theirs < least) return false;
  const mine = nearest(page, own);
  // The host alone says little of what lies on it: many name the one of their platform.
  const isNamed = own.some((site) => isBelow(page, site)) && (mine > 0 || partsOf(page).length === 0);
  return hasHiddenSteps(page) || mine < theirs || (mine === theirs && !isNamed);
}

/** Shops can share their pages, and be told apart by a word of the query: "?shop=tea". */
function isAskedOfOthers(page: Address, { own, others }: Sites): boolean {
  const wordsOf = (sites: readonly Address[]) => sites.flatMap((site) => [...new URL(site).searchParams]);
  return wordsOf([page]).some(([name, word]) => {
    const wordsBy = (sites: readonly Address[]) =>
      wordsOf(sites).flatMap(([key, value]) => (key === name ? [value] : []));
    const usual = wordsBy(own);
    const isOurs = usual.length === 0 || usual.some((value) => value === word || value.includes('{{'));
    return !isOurs && wordsBy(others).includes(word);
  });
}

/**
 * There what is nobody's may be anybody's. A card says whose the page is meant to be that it has `opened`: what lies below
 * is as much its brand's as that page itself, whoever else names it.
 */
export function isBesideBrand(page: Address, cardMaster: Program, opened = page): boolean {
  const sites = sitesAround(page, cardMaster);
  const isInside = hostOf(page) === hostOf(opened) && isBelow(page, opened) && !hasHiddenSteps(page);
  return isAskedOfOthers(page, sites) || isNearerToOthers(isInside ? opened : page, sites, 0);
}

/** Brands have pages on the product's hosts, too. What lies in no folder of theirs is the product's. */
export const isOfOtherBrand = (page: Address, cardMaster: Program | undefined): boolean =>
  isOnWeb(page) && isNearerToOthers(page, sitesAround(page, cardMaster), 1);

/** Whether any brand stands for the page: one that has the host for itself, or has named its folder there. */
export const isOfSomeBrand = (page: Address): boolean =>
  isOnWeb(page) && (ownersOf(page).size === 1 || isNearerToOthers(page, sitesAround(page, undefined), 1));
