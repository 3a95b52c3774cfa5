/**
 * The bags of each card. A card's bags are one record, so whoever changes one reads and stores them all:
 * changes to a card go one after the other, each from its reading to its storing. What runs inside a
 * change works on the bag that it was given and never asks for another change: that would wait for itself.
 */
import { AppError } from '@/core/errors/appError';
import { COMMERCE, REPOSITORY, VALIDATION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { getText, isObject, objectsIn, type PlainObject, without } from '@/core/util/objects';
import { Turns } from '@/core/util/turns';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import { Bag } from '../bag';
import type { BagData, BagFulfillment, BagPersistence } from '../bagRecord';
import { bagConfigOf } from '../programs';
import { FulfillmentType } from '../vocabulary';
import { transformItem } from './newItem';
import { findStoredBag, isExpired } from './storedBags';

const log = logger('BagDataService');

export interface BagDataSources {
  readonly personService: { getPerson(): { readonly id: string } | null };
  readonly cardRepository: { findById(id: string): Promise<Pick<Card, 'id' | 'masterId'> | null | undefined> };
  readonly cardMasterRepository: {
    findById(id: string): Promise<Pick<CardMaster, 'payments' | 'commerce'> | null | undefined>;
  };
}

type Edit = (bag: Bag) => unknown;

const refuse = (code: string, message: string): AppError => new AppError({ code, message });
const bagMissing = (name: string) => refuse(COMMERCE.BAG_NOT_FOUND, `Bag '${name}' not found`);

/** What it lacks. A place without a name, from an older version or another device, leads nobody anywhere. */
function lackOf({ type, price, destination, location }: BagFulfillment): string | undefined {
  if (!type) return 'a type';
  if (price == null) return 'a price';
  const { name, formatted, street } = destination ?? {};
  const isSomewhere = name || formatted || street || location?.name || location?.address;
  return type === FulfillmentType.DIGITAL || isSomewhere ? undefined : 'location or destination data';
}

const isValidFulfillment = (fulfillment: BagFulfillment): boolean => lackOf(fulfillment) === undefined;

export function validateFulfillment(fulfillment: BagFulfillment): void {
  const lack = lackOf(fulfillment);
  if (lack) throw refuse(VALIDATION.VALIDATION_REQUIRED, `Fulfillment must have ${lack}`);
}

/** What was known of the stock when the bag was stored says nothing about now. */
function forgetStock(item: PlainObject): PlainObject {
  const bundles = Array.isArray(item.bundles)
    ? objectsIn(item.bundles).map((group) => ({
        ...group,
        values: objectsIn(group.values).map((value) => without(value, 'inventory')),
      }))
    : item.bundles;
  const status = isObject(item.status) ? without(item.status, 'soldout', 'inventory') : {};
  return { ...without(item, 'status'), bundles, ...(Object.keys(status).length > 0 && { status }) };
}

const contentOf = (record: object): string => JSON.stringify({ ...record, modifiedAt: undefined });

export class BagDataService {
  private readonly turns = new Turns();

  constructor(
    private readonly persistence: BagPersistence,
    private readonly sources: BagDataSources,
  ) {}

  /** Without a name the card's current one. Null when there is none, its time is over or nobody is signed in. */
  async find(cardId: string, bagName?: string): Promise<Bag | null> {
    if (!this.sources.personService.getPerson()) return null;
    try {
      const data = await this.persistence.load(cardId);
      const record = data && findStoredBag(data, bagName ?? data.current);
      return record && !isExpired(record) ? await this.open(cardId, record) : null;
    } catch (cause) {
      log.warn('A card’s bags can’t be read', { cardId, bagName }, cause);
      return null;
    }
  }

  /** Names of the card's bags, whether or not anything is in them. */
  async list(cardId: string): Promise<readonly string[]> {
    const { bags = [] } = (await this.persistence.load(cardId)) ?? {};
    return bags.flatMap((bag) => getText(bag, 'name') ?? []);
  }

  /** Makes the bag the current one, unless the phone has worked the change out by itself. */
  change(cardId: string, bagName: string, edit: Edit, { isWorkedOut = false } = {}): Promise<Bag> {
    return this.inTurn(cardId, async (personId) => {
      const data = await this.persistence.load(cardId);
      if (!data) throw refuse(COMMERCE.BAG_NOT_FOUND, 'Bag not found');
      const record = findStoredBag(data, bagName);
      if (!record) throw bagMissing(bagName);
      const bag = await this.open(cardId, { id: Bag.generateId(), ...record });
      await edit(bag);
      const isSame = contentOf(record) === contentOf(bag.toJSON()) && !isExpired(record);
      if (isSame && (isWorkedOut || data.current === bagName)) return bag;
      await this.store(bag, isWorkedOut ? data : { ...data, current: bagName }, personId, isWorkedOut);
      return bag;
    });
  }

  /** As `change`, in a new bag when the card has none of the name or the time of that one is over. */
  changeOrCreate(cardId: string, bagName: string, edit: Edit): Promise<{ bag: Bag; isNew: boolean }> {
    return this.inTurn(cardId, async (personId) => {
      const data = await this.persistence.load(cardId);
      const record = data && findStoredBag(data, bagName);
      const isNew = !record || isExpired(record);
      const bag = isNew
        ? await this.newBag(cardId, bagName)
        : await this.open(cardId, { id: Bag.generateId(), ...record });
      await edit(bag);
      await this.store(bag, { bags: data?.bags ?? [], current: bagName }, personId);
      return { bag, isNew };
    });
  }

  /** Takes the place of a bag of the name. */
  createBag(cardId: string, bagName: string, tenant?: string): Promise<Bag> {
    return this.inTurn(cardId, async (personId) => {
      const bag = await this.newBag(cardId, bagName, { tenant });
      const data = await this.persistence.load(cardId);
      await this.store(bag, { bags: data?.bags ?? [], current: bagName }, personId);
      return bag;
    });
  }

  /** The card needs no bag of the name yet. */
  switchCurrentBag(cardId: string, bagName: string): Promise<void> {
    return this.inTurn(cardId, async (personId) => {
      const { bags = [], current: before } = (await this.persistence.load(cardId)) ?? {};
      const isKnown = findStoredBag({ bags }, bagName);
      // Screens ask for it whenever they open a bag, which must not send it: it may have been paid on another phone.
      if (isKnown && before === bagName) return;
      const data = { current: bagName, bags: isKnown ? bags : [...bags, { name: bagName }] };
      await this.persistence.save(cardId, data, personId);
    });
  }

  /** A bag that is kept nowhere; nobody needs to be signed in for it. */
  async buildTransientBag(
    cardId: string,
    items: readonly PlainObject[],
    { name = DEFAULT_BAG, ...given }: { name?: string; tenant?: string; currency?: string } = {},
  ): Promise<Bag> {
    const bag = await this.newBag(cardId, name, given);
    for (const item of items) bag.addItem(transformItem(item));
    return bag;
  }

  private async inTurn<Answer>(cardId: string, work: (personId: string) => Promise<Answer>): Promise<Answer> {
    const personId = this.sources.personService.getPerson()?.id;
    if (!personId) throw refuse(REPOSITORY.REPOSITORY_OPERATION_FAILED, 'No authenticated person');
    return this.turns.take(cardId, () => work(personId));
  }

  private async store(bag: Bag, { current, bags }: BagData, personId: string, isWorkedOut = false): Promise<void> {
    if (this.sources.personService.getPerson()?.id !== personId) {
      throw refuse(REPOSITORY.REPOSITORY_OPERATION_FAILED, 'The person has left');
    }
    const record = bag.toJSON();
    const isKnown = findStoredBag({ bags }, bag.name);
    const changed = isKnown ? bags.map((held) => (held === isKnown ? record : held)) : [...bags, record];
    await this.persistence.save(bag.cardId ?? '', { current, bags: changed }, personId, { isWorkedOut });
  }

  /** With the money and the taxes that its program has now. */
  private async open(cardId: string, record: PlainObject): Promise<Bag> {
    const card = await this.sources.cardRepository.findById(cardId);
    const master = card && (await this.sources.cardMasterRepository.findById(card.masterId));
    const { currency, ...taxes } = master ? bagConfigOf(master) : { currency: null };
    const program = { ...(card && { masterId: card.masterId }), ...(currency && { currency, ...taxes }) };
    const bag = new Bag({ ...record, items: objectsIn(record.items).map(forgetStock), cardId, ...program });
    if (bag.fulfillment && !isValidFulfillment(bag.fulfillment)) bag.fulfillment = undefined;
    // What is in it may come from several phones, and none of them has added that up.
    bag.calculateTotals();
    return bag;
  }

  private async newBag(cardId: string, name: string, given: { tenant?: string; currency?: string } = {}): Promise<Bag> {
    if (!cardId) throw refuse(VALIDATION.VALIDATION_REQUIRED, 'Card ID is required');
    const card = await this.sources.cardRepository.findById(cardId);
    if (!card) throw refuse(REPOSITORY.REPOSITORY_NOT_FOUND, 'Card not found');
    const { masterId } = card;
    const master = await this.sources.cardMasterRepository.findById(masterId);
    const config = bagConfigOf(master ?? { payments: null, commerce: null });
    const currency = given.currency ? { code: given.currency } : config.currency;
    if (!currency) {
      log.error('CardMaster currency not configured', { masterId, cardId });
      throw refuse(VALIDATION.VALIDATION_CONFIG, 'CardMaster currency not configured');
    }
    return new Bag({ id: Bag.generateId(), name, cardId, masterId, tenant: given.tenant, ...config, currency });
  }
}
