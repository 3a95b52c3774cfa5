/**
 * The person's cards, and those that were sent to the person.
 *
 * A card can be gone in two ways: deleted, or only hidden, in which case it can come back. Unless
 * they say otherwise, queries leave out both.
 */

import { isCodabar } from '@/core/barcodes/barcodeTypes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isAhead } from '@/core/time/period';
import { DatabaseManager } from '@/data/database/manager';
import { toPlainObject } from '@/data/records/base/stringified';
import type { StoredValue } from '@/data/records/cards/brand';
import { type Card, CardModel, CardQuery, CardState, isBeingGiven, isCardOffered } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel, CUSTOM_CARD, isOrvikID, ORVIK_ID } from '@/data/records/cards/cardMaster';
import { type CustomImage, CustomImageModel } from '@/data/records/person/sharing';
import type { OperationContext, Values } from '@/data/repositoryBase/modelRepository';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { Database, Results, Stored } from '@/platform/database/types';
import { cardNeedsRegistration } from '../flow/steps';
import { CardOperations } from './cardOperations';
import { CARD_CONSTANTS, CardError } from './cardRules';
import { moveCredentials } from './credentials';
import { type CardEngagement, describeEngagement } from './engagement';

const { DEFAULTS, ERRORS } = CARD_CONSTANTS;

const IMMUTABLE = ['id', 'personId', 'createdAt'];

export interface CardOptions {
  personId?: string | null;
  masterId?: string | null;
  isActive?: boolean;
  visible?: boolean;
  state?: CardState | null;
  limit?: number;
  offset?: number;
}

type ImageLinks = Partial<Record<'front' | 'raw' | 'thumbnail' | 'original', string>>;

const newestFirst = (cards: Results<Card>): Stored<Card>[] => [...cards.sorted('createdAt', true)];

export const comparableNumber = (number: string): string => number.replace(/\s/g, '').toUpperCase();
const comparableCode = (code: string): string => code.trim().toLowerCase();
/** Cards may keep a Codabar code with or without the characters that frame it. */
const withoutFrame = (code: string): string => code.replace(/^[a-dtne*]|[a-dtne*]$/g, '');

export class CardRepositoryService extends CardOperations {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, CardModel, 'CardRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.CARD_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.CARD_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.CARD_DELETED;
  }

  protected override buildEventContext({ id, personId, masterId, state }: Card): Values {
    return { cardId: id, personId, masterId, state };
  }

  /** All cards that the person ever had. */
  findByPersonId(personId: string): Promise<Stored<Card>[]> {
    return this.safeExecute(() => {
      this.validateId(personId);
      return newestFirst(this.records(true).filtered('personId == $0', personId));
    }, 'findByPersonId');
  }

  findByMasterId(masterId: string, includeAll = false): Promise<Stored<Card>[]> {
    return this.findByMasterIds([masterId], includeAll);
  }

  /** With `includeAll` also deleted and hidden ones. */
  findByMasterIds(masterIds: readonly string[], includeAll = false): Promise<Stored<Card>[]> {
    return this.safeExecute(() => {
      for (const id of masterIds) this.validateId(id);
      const cards = this.records(true).filtered('masterId IN $0', masterIds);
      return newestFirst(includeAll ? cards : cards.filtered(CardQuery.held));
    }, 'findByMasterIds');
  }

  findByBarcode(barcode: string, personId: string, masterId?: string): Promise<Stored<Card> | null> {
    const code = comparableCode(barcode);
    return this.findHeld('findByBarcode', barcode, personId, masterId, (card) => {
      const own = comparableCode(card.barcode ?? '');
      const isSame = isCodabar(card.barcodeType) ? withoutFrame(own) === withoutFrame(code) : own === code;
      return own !== '' && isSame;
    });
  }

  findByNumber(number: string, personId: string, masterId?: string): Promise<Stored<Card> | null> {
    const wanted = comparableNumber(number);
    return this.findHeld('findByNumber', number, personId, masterId, (card) => {
      return card.number !== null && comparableNumber(card.number) === wanted;
    });
  }

  /** Cards that can be used today. The wallet shows more than these. */
  findEffectiveCards(masterIds: readonly string[], personId?: string): Promise<Stored<Card>[]> {
    return this.safeExecute(() => {
      const cards = this.records(true).filtered(CardQuery.usable, new Date()).filtered('masterId IN $0', masterIds);
      return newestFirst(personId ? cards.filtered('personId == $0', personId) : cards);
    }, 'findEffectiveCards');
  }

  /** Looks only at the merchant's most important program. */
  findEffectiveCardByMerchantId(merchantId: string): Promise<Stored<Card> | null> {
    return this.safeExecute(async () => {
      this.validateId(merchantId);
      const masters = this.masters().filtered('merchantId == $0', merchantId).sorted('priority', true);
      const [card] = masters[0] ? await this.findEffectiveCards([masters[0].id]) : [];
      return card ?? null;
    }, 'findEffectiveCardByMerchantId');
  }

  /** Whether a brand can have something to tell: for the app's own card and those that people make up there is none. */
  hasCardOfBrand(): Promise<boolean> {
    return this.safeExecute(
      () =>
        this.records(true).filtered(`${CardQuery.effective} && NOT masterId IN $0`, [ORVIK_ID, CUSTOM_CARD]).length > 0,
      'hasCardOfBrand',
    );
  }

  /** The card if bags, offers, rewards and payments may use it. */
  findOneActiveById(cardId: string): Promise<Stored<Card> | null> {
    return this.safeExecute(() => {
      const [card] = this.toArray(this.records(true).filtered(`${CardQuery.active} && id == $1`, new Date(), cardId));
      const master = card && this.masterOf(card);
      return master && isReady(card, master) ? card : null;
    }, 'findOneActiveById');
  }

  /** The latest card of which the person has to be told; "*" stands for any. Those that were tried are passed over. */
  nextEngage(cardId?: string, attempted: readonly string[] = []): Promise<CardEngagement | undefined> {
    return this.safeExecute(() => {
      const cards = this.records(true).filtered(CardQuery.unannounced, new Date());
      const isAny = cardId === undefined || cardId === '*';
      const wanted = isAny ? cards.sorted('when.issued', true) : cards.filtered('id == $0', cardId);
      for (const card of this.toArray(wanted)) {
        // A card can come before its program, and then keeps no other back.
        const master = attempted.includes(card.id) ? null : this.masterOf(card);
        if (!master) continue;
        this.logger.info('engagement.discovery.success', { cardId: card.id, masterId: card.masterId });
        return describeEngagement(card, master);
      }
      return undefined;
    }, 'nextEngage');
  }

  /** Hidden cards are among them. */
  override async findWithOptions(options: CardOptions = {}): Promise<Stored<Card>[]> {
    const { personId, masterId, isActive, visible, state } = options;
    const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = options;
    try {
      let cards = this.records();
      if (personId) cards = cards.filtered('personId == $0', personId);
      if (masterId) cards = cards.filtered('masterId == $0', masterId);
      if (isActive !== undefined) cards = cards.filtered(`state ${isActive ? '==' : '!='} $0`, CardState.ACTIVE);
      if (visible !== undefined) cards = cards.filtered('visible == $0', visible);
      if (state) cards = cards.filtered('state == $0', state);
      return this.toArray(cards.sorted('createdAt', true)).slice(offset, offset + limit);
    } catch (cause) {
      throw new CardError('Failed to query cards', ERRORS.NOT_FOUND, cause);
    }
  }

  updateStoredValue(id: string, storedValue: Partial<StoredValue>): void {
    this.validateId(id);
    this.realm.write(() => {
      const card = this.realm.objectForPrimaryKey<Card>(this.schemaName, id);
      if (card) this.model.update(this.realm, card, { storedValue });
    });
    this.emitEvent(Events.CARD_UPDATED, { id, cardId: id, changes: { storedValue } });
  }

  /** Orders the wallet of this phone, so nobody else learns of it. */
  markUsed(id: string, usedAt = new Date()): void {
    this.realm.write(() => {
      const card = this.realm.objectForPrimaryKey<Card>(this.schemaName, id);
      if (card) this.model.mark(card, { _lastUsed: usedAt });
    });
  }

  /** For whoever has told both the person and the server: nothing is uploaded or announced, and a first time stays. */
  markCardsAsNotified(ids: readonly string[], notified = new Date()): Promise<void> {
    return this.safeExecute(() => {
      if (ids.length === 0) return;
      this.realm.write(() => {
        for (const card of [...this.records().filtered('id IN $0', ids)]) {
          if (card.when && !card.when.notified)
            this.model.mark(card, { when: { ...toPlainObject(card.when), notified } });
        }
      });
      this.logger.info('cards.notified', { count: ids.length });
    }, 'markCardsAsNotified');
  }

  /** New links to the same picture are no change of the card. */
  updateImagePresignedUrls(imageId: string, urls: ImageLinks): Promise<void> {
    return this.safeExecute(() => {
      this.validateId(imageId);
      const image = this.realm.objectForPrimaryKey<CustomImage>(CustomImageModel.className, imageId);
      if (!image) return;
      this.realm.write(() => {
        CustomImageModel.mark(image, Object.fromEntries(Object.entries(urls).filter(([, url]) => url)));
        for (const card of [...this.records().filtered('image.id == $0', imageId)]) {
          this.model.mark(card, { modifiedAt: new Date() });
        }
      });
    }, 'updateImagePresignedUrls');
  }

  protected override async beforeCreate(data: Values, context: OperationContext): Promise<Values> {
    if (data.masterId && typeof data.masterId !== 'string') {
      throw new CardError('Invalid master ID', ERRORS.INVALID_DATA);
    }
    if (!data.personId) throw new CardError('personId is required for card creation', ERRORS.INVALID_DATA);
    const id = String(data.id ?? this.generateId());
    const prepared = await this.withoutCredentials(id, data);
    return super.beforeCreate({ ...prepared, id, _lastUsed: new Date() }, context);
  }

  protected override validateForUpdate(_id: string, changes: Values) {
    const errors = IMMUTABLE.filter((field) => field in changes).map((field) => ({
      message: `Cannot update immutable field: ${field}`,
    }));
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  protected override async beforeUpdate(id: string, changes: Values, context: OperationContext): Promise<Values> {
    return super.beforeUpdate(id, await this.withoutCredentials(id, changes), context);
  }

  private withoutCredentials(id: string, data: Values): Promise<Values> {
    return moveCredentials(data, (kind, value) => SecureStorageService.setCardCredential(id, kind, value));
  }

  /** Numbers and codes are compared here: people write them in many ways. */
  private findHeld(
    operation: string,
    wanted: string,
    personId: string,
    masterId: string | undefined,
    matches: (card: Card) => boolean,
  ): Promise<Stored<Card> | null> {
    return this.safeExecute(() => {
      if (!wanted.trim() || !personId) return null;
      this.validateId(personId);
      const cards = this.records(true).filtered(`${CardQuery.held} && personId == $0`, personId);
      return (masterId ? cards.filtered('masterId == $0', masterId) : cards).find(matches) ?? null;
    }, operation);
  }

  private masters(): Results<CardMaster> {
    return this.realm.objects<CardMaster>(CardMasterModel.className);
  }

  private masterOf({ masterId }: Card): Stored<CardMaster> | undefined {
    const [master] = this.masters().filtered('id == $0', masterId);
    if (master) CardMasterModel.setupStringifyObjectsWrappers(master);
    return master;
  }
}

/** A friend's card once it is accepted, a brand's own once it is registered; any other once the person knows of it. */
function isReady(card: Card, master: CardMaster): boolean {
  if (isCardOffered(card)) return false;
  const { issued, notified, registered } = card.when ?? {};
  const isExempt = isBeingGiven(card) || isOrvikID(master.id);
  if (master.features?.managed === true) {
    return Boolean(issued) && !isAhead(card.activeTime) && (isExempt || !cardNeedsRegistration(card, master));
  }
  return master.features?.managed === false && Boolean(!issued || notified || registered);
}

export const createCardRepositoryService = (eventEmitter: EventBus): CardRepositoryService =>
  new CardRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    cardRepository: CardRepositoryService;
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_UPDATED]: { cardId: string; changes: Values; id?: string };
    [Events.CARD_DELETED]: { cardId: string; personId: string; masterId: string };
  }
}
