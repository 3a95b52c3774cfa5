/**
 * Whose cards a brand's page may touch: those of its own program, and of others of the same merchant. It
 * may send the person to another brand, but learns nothing of the card there. The product's own pages
 * may touch all.
 */
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { Asker } from '../asker';
import type { CommandResult } from '../types';
import { isDeferred } from './results';
import type { CommandServices } from './services';

type Services = Pick<CommandServices, 'cardRepository' | 'cardMasterService'>;

export async function mayTouch(
  { masterId }: Pick<Card, 'masterId'>,
  { page }: Asker = {},
  { cardMasterService }: Pick<Services, 'cardMasterService'>,
): Promise<boolean> {
  if (page === undefined || page === masterId || isOrvikID(page)) return true;
  const merchantId = page && (await cardMasterService.findById(page))?.merchantId;
  return Boolean(merchantId) && (await cardMasterService.findById(masterId))?.merchantId === merchantId;
}

/** A record is a card, or it belongs to one: an offer, a bag, an order. */
type Owner = { readonly cardId: string } | { readonly masterId: string };

function ownerOf({ id, cardId, masterId, personId }: PlainObject): Owner | null {
  if (typeof id !== 'string') return null;
  if (typeof cardId === 'string') return { cardId };
  return typeof masterId === 'string' && typeof personId === 'string' ? { masterId } : null;
}

const keyOf = (owner: Owner): string => ('cardId' in owner ? `card ${owner.cardId}` : `program ${owner.masterId}`);

function collectOwners(value: unknown, owners: Map<string, Owner>): void {
  if (Array.isArray(value)) for (const item of value) collectOwners(item, owners);
  if (!isObject(value)) return;
  const owner = ownerOf(value);
  if (owner) owners.set(keyOf(owner), owner);
  for (const member of Object.values(value)) collectOwners(member, owners);
}

function withoutStrangers(value: unknown, strangers: ReadonlySet<string>): unknown {
  if (Array.isArray(value)) return value.map((item) => withoutStrangers(item, strangers));
  if (!isObject(value)) return value;
  const owner = ownerOf(value);
  if (owner && strangers.has(keyOf(owner))) return { id: value.id };
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, withoutStrangers(member, strangers)]));
}

/** What a page may read of an answer to it: another brand's card by its id only. */
export async function answerForPage(
  result: CommandResult,
  card: Card | undefined,
  asker: Asker | undefined,
  services: Services,
): Promise<CommandResult> {
  if (asker?.page === undefined || isDeferred(result)) return result;
  const { value, data, ...rest } = result;
  // Nor whether there is such a card: see `hideDeferral`.
  if (card && !(await mayTouch(card, asker, services))) return { ...rest, data: {} };

  const answer = [data, value];
  const owners = new Map<string, Owner>();
  collectOwners(answer, owners);
  const strangers = new Set<string>();
  for (const [key, owner] of owners) {
    const found = 'cardId' in owner ? await services.cardRepository.findById(owner.cardId) : owner;
    if (found && !(await mayTouch(found, asker, services))) strangers.add(key);
  }
  if (strangers.size === 0) return result;
  const [shownData, shownValue] = answer.map((part) => withoutStrangers(part, strangers));
  return { ...rest, data: shownData, ...('value' in result && { value: shownValue }) };
}

/**
 * A command that waits for another brand's card tells its page as much as one that has found the card. What runs the
 * command has to see that it waits, so only the last answer leaves it out.
 */
export async function hideDeferral(
  result: CommandResult,
  asker: Asker | undefined,
  services: Pick<Services, 'cardMasterService'>,
): Promise<CommandResult> {
  const masterId = getText(result.data, 'masterId') ?? '';
  return isDeferred(result) && !(await mayTouch({ masterId }, asker, services)) ? { ...result, data: {} } : result;
}
