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

/** Servers may read them as what they stand for, and leave the folder that the path begins with. */
const HIDDEN_STEPS = /%(?:2[ef]|5c)/i;

/**
 * Whether the page is another brand's where several have theirs on one host: it belongs to the one that names the nearest
 * address, and must have that many parts of its path in common with one.
 */
function isNearerToOthers(page: Address, cardMaster: Program | undefined, least: number): boolean {
  const named = [...ownersOf(page)];
  const mine = cardMaster && ownerOf(cardMaster);
  const nearest = (isMine: boolean) =>
    Math.max(
      -1,
      ...named
        .filter(([owner]) => (owner === mine) === isMine)
        .flatMap(([, sites]) => sites)
        .map((site) => sharedBy(page, site)),
    );
  const others = nearest(false);
  return others >= least && (HIDDEN_STEPS.test(page.replace(/[?#].*/s, '')) || nearest(true) <= others);
}

/** There what is nobody's may be anybody's. */
export const isBesideBrand = (page: Address, cardMaster: Program): boolean => isNearerToOthers(page, cardMaster, 0);

/** Brands have pages on the product's hosts, too. What lies in no folder of theirs is the product's. */
export const isOfOtherBrand = (page: Address, cardMaster: Program | undefined): boolean =>
  isOnWeb(page) && isNearerToOthers(page, cardMaster, 1);

/** Whether any brand stands for the page: one that has the host for itself, or has named its folder there. */
export const isOfSomeBrand = (page: Address): boolean =>
  isOnWeb(page) && (ownersOf(page).size === 1 || isNearerToOthers(page, undefined, 1));
