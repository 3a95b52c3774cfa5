/**
 * What the person does with cards: adds them, answers those that were sent, joins brands, changes
 * and deletes them. Screens, actions and the queue of deferred operations all come here.
 */

import { isHidden, restoreCard } from '@/actions/command/heldCards';
import { AppError } from '@/core/errors/appError';
import { NETWORK, Service, SYSTEM, VALIDATION } from '@/core/errors/codes';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isDue } from '@/core/time/period';
import { getField, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { isDoneWithin } from '@/core/util/timing';
import { decodeJWT } from '@/data/auth/jwt';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Card, CardState, isCardEffective, isCardOffered, isCardUsable } from '@/data/records/cards/card';
import type { Values } from '@/data/repositoryBase/modelRepository';
import { CredentialKind } from '@/data/secure/appCredentials';
import type { SpotSessionManager } from '@/location/spots/sessions';
import type { SpotData, SpotSession } from '@/location/spots/types';
import type { Stored } from '@/platform/database/types';
import { shouldAutoDefer } from '@/remote/api/retry';
import type { RemoteService } from '@/remote/service';
import { deferOperation } from '@/settings/deferredOperations';
import { NEW_CARD_NAME } from '../cardNames';
import { CARD_UI_THRESHOLDS, type CardCategory, CardUIMode, getCardUIMode } from '../categories/categories';
import { organizeCards } from '../categories/clustering';
import { sortCategoriesByUsage } from '../categories/usage';
import type { CardMasterRepositoryService } from '../records/cardMasterRepository';
import type { CardOptions, CardRepositoryService } from '../records/cardRepository';
import type { CardEngagement } from '../records/engagement';
import { CardActivation } from './activation';
import { BaseService } from './baseService';
import type { CardMasterService } from './cardMasterService';
import { getAppCredentials, getCardCredentials, getCardMasterCredentials, mergeCredentials } from './credentials';
import { type CardPresentation, presentCard } from './engagement';
import { cardMissing, invalid, orCardFailure } from './failures';
import {
  type AcceptResult,
  type AnswerOptions,
  CardInvitations,
  type DeclineResult,
  TRIES_TO_TELL,
} from './invitations';
import { type CardPhoto, CardPhotos, type UploadedPhoto } from './photos';
import type { Qualification } from './qualification';
import { CardRegistration, LOOK_BACK_MS, type RegistrationSync } from './registration';
import { syncNow } from './syncNow';

const EMITTER = 'CardService';
const BEARER = 'Bearer ';
const NOT_QUALIFIED = 'User does not meet qualification requirements';
const ALREADY_HELD = 'User already owns this card';

interface CardOrganization {
  readonly mode: CardUIMode;
  readonly cardCount: number;
  /** Of a large wallet, those first in which a card was used last. */
  readonly categories?: readonly CardCategory[];
  readonly thresholds: typeof CARD_UI_THRESHOLDS;
}

export class CardService extends BaseService {
  private readonly session = new AbortController();
  private readonly additions = new SharedRuns<Stored<Card>>();
  private readonly invitations: CardInvitations;
  private readonly registration: CardRegistration;
  private readonly activation: CardActivation;
  private readonly photos: CardPhotos;

  constructor(
    private readonly cardRepository: CardRepositoryService,
    private readonly cardMasterRepository: CardMasterRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
    private readonly spotSessionManager: SpotSessionManager,
    private readonly personId: string,
    private readonly cardMasterService: CardMasterService,
  ) {
    super();
    const { signal } = this.session;
    this.invitations = new CardInvitations(cardRepository, eventEmitter, remoteService, signal);
    this.registration = new CardRegistration(cardRepository, eventEmitter, remoteService, signal);
    this.activation = new CardActivation(cardRepository, eventEmitter, remoteService, signal);
    this.photos = new CardPhotos(cardRepository, remoteService, signal);
  }

  /** With the end of the session nothing that still waits for an answer goes on. */
  dispose(): void {
    this.session.abort();
  }

  // Getting cards

  /** Only on the phone at first; the card goes up with the next synchronisation. */
  createCard(data: Partial<Card> | Values, { deferSync }: { deferSync?: boolean } = {}): Promise<Stored<Card>> {
    const { masterId, personId, displayName, state, visible, preIssued }: Partial<Card> = data;
    return orCardFailure({}, async () => {
      if (!masterId || !personId) {
        throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingFields: ['masterId', 'personId'] });
      }
      const card = await this.cardRepository.create({
        ...data,
        displayName: displayName ?? NEW_CARD_NAME,
        state: state ?? CardState.PENDING,
        visible: visible ?? true,
        preIssued: preIssued === true,
      });
      const news = { cardId: card.id, masterId, personId, state: card.state, source: EventSource.USER };
      this.eventEmitter.emit(Events.CARD_REGISTER, news, EMITTER);
      if (deferSync !== true) void syncNow('Card');
      return card;
    });
  }

  /** A hidden card of the program comes back in place of a new one, and the call fails with its id. */
  async addCard(masterId: string, options: PlainObject = {}): Promise<Stored<Card>> {
    const { personId } = this;
    if (!masterId) throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingField: 'masterId' });
    if (!personId) throw invalid(Service.CARD.CARD_IS_REQUIRED, { reason: 'personId_required' });
    return this.additions.run(masterId, async () => {
      await this.restoreHidden(masterId);
      const { existing, qualified, reasons, related } = await this.cardMasterService.getQualified(masterId, personId);
      const { CARD_MAXIMUM_LIMIT, CARD_NOT_QUALIFY } = Service.CARD;
      if (existing.cardIds.length > 0) throw invalid(CARD_MAXIMUM_LIMIT, existing, ALREADY_HELD);
      if (!qualified) throw invalid(CARD_NOT_QUALIFY, { reasons }, NOT_QUALIFIED);
      if (related) {
        const details = { relatedCards: related.cards };
        throw invalid(CARD_MAXIMUM_LIMIT, details, 'Cannot add card due to related card restrictions');
      }
      return this.createCard({ masterId, personId, options });
    });
  }

  private async restoreHidden(masterId: string): Promise<void> {
    const cards = await this.cardRepository.findByMasterId(masterId, true);
    const hidden = cards.find((card) => card.personId === this.personId && isHidden(card));
    if (!hidden) return;
    const { cardRepository, eventEmitter } = this;
    await restoreCard(hidden, { cardRepository, eventEmitter });
    const message = 'Hidden card restored instead of creating duplicate';
    throw invalid(Service.CARD.CARD_MAXIMUM_LIMIT, { cardId: hidden.id, restored: true }, message);
  }

  /** Asks the server whether the person may have a card of the program. */
  requestCard(masterId: string, personId: string): Promise<Qualification> {
    const work = async (): Promise<Qualification> => {
      await this.requestQualification(masterId, personId);
      const qualification = await this.cardMasterService.getQualified(masterId, personId);
      const { qualified, reasons, existing } = qualification;
      const [cardId] = existing.cardIds;
      if (!qualified) throw invalid(Service.CARD.CARD_NOT_QUALIFY, { reasons }, NOT_QUALIFIED);
      if (cardId) throw invalid(Service.CARD.CARD_MAXIMUM_LIMIT, { cardId }, ALREADY_HELD);
      const news = { masterId, personId, qualified: qualification, timestamp: new Date().toISOString() };
      this.eventEmitter.emit(Events.CARD_REQUEST_QUALIFIED, news, EMITTER);
      return qualification;
    };
    return orCardFailure({ masterId, personId }, work, NETWORK.REQUEST_SERVER_ERROR);
  }

  /** The server's word alone; it fails for whoever may not. */
  requestQualification(masterId: string, personId: string): Promise<void> {
    const work = async (): Promise<void> => {
      const missingFields = Object.entries({ masterId, personId }).flatMap(([name, id]) => (id ? [] : name));
      if (missingFields.length > 0) throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingFields });
      try {
        await this.remoteService.call('Cards', 'request', { masterId, personId });
      } catch (cause) {
        // The person may have joined at the till or on another phone.
        if (AppError.is(cause, Service.CARD.CARD_MAXIMUM_LIMIT)) await isDoneWithin(LOOK_BACK_MS, syncNow('Card'));
        throw cause;
      }
      const about = { masterId, personId, timestamp: new Date().toISOString() };
      this.eventEmitter.emit(Events.CARD_QUALIFICATION_REQUESTED, about, EMITTER);
    };
    return orCardFailure({ masterId, personId }, work, NETWORK.REQUEST_SERVER_ERROR);
  }

  registerCard(
    masterId: string,
    personId: string,
    formData: PlainObject,
    options: PlainObject = {},
    sync: RegistrationSync = {},
  ): Promise<Stored<Card>> {
    return this.registration.register(masterId, personId, formData, options, sync);
  }

  registerIssuedCard(
    id: string,
    profile: PlainObject,
    options: PlainObject = {},
    sync: RegistrationSync = {},
  ): Promise<Stored<Card>> {
    return this.registration.registerIssued(id, profile, options, sync);
  }

  /** Sends a code to the holder's phone. */
  requestActivation(id: string, mobile: string, locale: string): Promise<void> {
    return this.activation.request(id, mobile, locale);
  }

  activateCardWithCode(id: string, code: string, mobile: string, name: string): Promise<void> {
    return this.activation.activate(id, code, mobile, name);
  }

  /** Tells the server that these cards have arrived, and brings them up to date. */
  async fetchCards(ids: readonly string[]): Promise<void> {
    const work = () => this.remoteService.call('Cards', 'fetch', { ids });
    await orCardFailure({ count: ids.length }, work, NETWORK.REQUEST_SERVER_ERROR);
    await syncNow('Card');
  }

  // Cards that were sent to the person

  acceptCard(cardId: string, at = new Date(), options?: AnswerOptions): Promise<AcceptResult> {
    return this.invitations.accept(cardId, at, options);
  }

  declineCard(cardId: string, at = new Date(), options?: AnswerOptions): Promise<DeclineResult> {
    return this.invitations.decline(cardId, at, options);
  }

  /** Says what has become of a card that the server refuses with this code, and leads to the others. */
  showShareTerminalDialog(code: string): void {
    this.invitations.showTerminalDialog(code);
  }

  navigateToCardsListAfterTerminal(): void {
    this.invitations.leaveForCards();
  }

  /** The wallet shows a card that was sent once the person has been told of it. */
  async markNotified(idList: readonly string[], at = new Date(), { deferOnFailure = true }: AnswerOptions = {}) {
    await orCardFailure({ cardCount: idList.length }, async () => {
      try {
        // Tried again only in the queue: until this is settled, the wallet lacks the card.
        await this.remoteService.call('Cards', 'notified', { idList, at: at.getTime() }, { retry: false });
      } catch (cause) {
        const isUnheard = cause instanceof AppError && shouldAutoDefer(cause);
        if (!isUnheard || !deferOnFailure || this.session.signal.aborted) throw cause;
        // The person knows all the same, so the phone goes on and the server hears of it later.
        if (!deferOperation('cards_notified', { idList, at: at.getTime() }, { maxRetries: TRIES_TO_TELL })) throw cause;
      }
      await this.markCardsAsNotified(idList, at);
    });
  }

  /**
   * On the phone alone. No change of its own: the server knows already, and an upload of `when` could undo what it
   * added.
   */
  markCardsAsNotified(idList: readonly string[], notified: Date): Promise<void> {
    return orCardFailure({ cardCount: idList.length }, async () => {
      await this.cardRepository.markCardsAsNotified(idList, notified);
      for (const { id } of await this.cardRepository.findByIds(idList)) {
        this.eventEmitter.emit(Events.CARD_NOTIFIED, { cardId: id, notifiedAt: notified.toISOString() }, EMITTER);
      }
    });
  }

  // The person's cards

  getCard(cardId: string, options?: { includeSoftDeleted?: boolean }): Promise<Stored<Card> | null> {
    return orCardFailure({ cardId }, () => this.cardRepository.findById(cardId, options), Service.CARD.CARD_NOT_FOUND);
  }

  getCards(options?: CardOptions): Promise<Stored<Card>[]> {
    return orCardFailure({}, () => this.cardRepository.findWithOptions(options), NETWORK.REQUEST_SERVER_ERROR);
  }

  /** Of several cards of the program one that can be used today, if there is one. */
  getCardByMasterId(masterId: string): Promise<Stored<Card> | null> {
    const find = async (): Promise<Stored<Card> | null> => {
      const cards = await this.cardRepository.findByMasterId(masterId);
      return cards.find((card) => isCardUsable(card)) ?? cards[0] ?? null;
    };
    return orCardFailure({ masterId }, find, NETWORK.REQUEST_SERVER_ERROR);
  }

  /** Those that are good for something today; none when they can't be read. */
  async getActiveCards(personId: string, limit?: number): Promise<Stored<Card>[]> {
    const cards = await this.cardRepository.findByPersonId(personId).catch(() => []);
    return cards.filter((card) => isCardUsable(card)).slice(0, limit);
  }

  /** Whether the person has a card that can be used of one of these programs; nobody needs one of none. */
  async hasMembership(masterIds: readonly string[], personId: string): Promise<boolean> {
    return masterIds.length === 0 || (await this.cardRepository.findEffectiveCards(masterIds, personId)).length > 0;
  }

  /** How much order a wallet of so many cards needs. */
  readonly getCardUIMode = getCardUIMode;

  /** Of the cards that the wallet shows. */
  async getCardOrganization(personId: string): Promise<CardOrganization> {
    const cards = (await this.cardRepository.findByPersonId(personId)).filter(isCardEffective);
    const organization = { mode: getCardUIMode(cards.length), cardCount: cards.length, thresholds: CARD_UI_THRESHOLDS };
    if (organization.mode === CardUIMode.SIMPLE) return organization;
    const masters = await this.cardMasterRepository.findByIds([...new Set(cards.map(({ masterId }) => masterId))]);
    const { categories, assignment } = organizeCards(cards, masters, (slugs) =>
      this.cardMasterRepository.findByCategorySlugs(slugs),
    );
    return { ...organization, categories: sortCategoriesByUsage(categories, cards, assignment) };
  }

  /** `skipSync`: the caller asks for a synchronisation when all of its changes are made. */
  updateCard(
    cardId: string,
    changes: Partial<Card> | Values,
    { skipSync }: { skipSync?: boolean } = {},
  ): Promise<Stored<Card>> {
    return orCardFailure({ cardId }, async () => {
      await this.requireCard(cardId);
      const card = await this.cardRepository.update(cardId, changes);
      const { credentials: _secret, ...told }: Values = { ...changes };
      this.eventEmitter.emit(Events.CARD_UPDATE, { cardId, changes: told }, EMITTER);
      if (!skipSync) this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Card' }, EMITTER);
      return card;
    });
  }

  /** The server hears of it at once: until then other phones would pay with the card, and for it. */
  deleteCard(cardId: string): Promise<void> {
    return orCardFailure({ cardId }, async () => {
      const card = await this.requireCard(cardId);
      const { personId, masterId } = card;
      if (isCardOffered(card)) await this.turnDown(cardId);
      if (await this.cardRepository.exists(cardId)) await this.cardRepository.delete(cardId);
      this.eventEmitter.emit(Events.CARD_DELETE, { cardId, personId, masterId }, EMITTER);
      void syncNow('Card');
    });
  }

  /** Whoever has sent the card hears that it isn't wanted; without a network the phone goes on. */
  private async turnDown(cardId: string): Promise<void> {
    try {
      const { outcome } = await this.declineCard(cardId);
      if (outcome === 'taken') throw new AppError({ code: NETWORK.REQUEST_CONFLICT, message: 'The card was accepted' });
    } catch (cause) {
      if (!(cause instanceof AppError && shouldAutoDefer(cause))) throw cause;
    }
  }

  /** Lets cards begin and go whose time has come. */
  async refreshState(): Promise<void> {
    const work = async (): Promise<void> => {
      const now = new Date();
      const cards = await this.cardRepository.find();
      const past = cards.filter(({ purgeTime }) => isDue(purgeTime, now)).map(({ id }) => id);
      const begun = cards.filter(
        ({ purgeTime, state, activeTime }) => !purgeTime && state === CardState.PENDING && isDue(activeTime, now),
      );
      for (const id of past) await this.cardRepository.delete(id, { hard: true });
      for (const { id, masterId, personId, when, activeTime } of begun) {
        const changes = { state: CardState.ACTIVE, when: { ...toPlainObject(when), issued: activeTime } };
        await this.cardRepository.update(id, changes);
        const news = { cardId: id, masterId, personId, activatedAt: activeTime, source: EventSource.SYSTEM };
        this.eventEmitter.emit(Events.CARD_ACTIVATED, news, EMITTER);
      }
    };
    await orCardFailure({}, work, NETWORK.REQUEST_SERVER_ERROR);
  }

  /** Gives the server the person's own picture for a card, which stays as it is. */
  uploadCustomCardImage(cardId: string, photo: CardPhoto): Promise<UploadedPhoto> {
    return this.photos.upload(cardId, photo);
  }

  uploadAndUpdateCardImage(cardId: string, photo: CardPhoto): Promise<void> {
    return orCardFailure({ cardId }, () => this.photos.uploadAndUpdate(cardId, photo));
  }

  /** What the pop-up shows of a card that was sent. */
  async prepareEngage({ data }: CardEngagement): Promise<CardPresentation> {
    const [cardId = ''] = data.ids;
    const card = await this.cardRepository.findById(cardId);
    if (!card) throw cardMissing({ cardId, reason: 'not_found_for_engagement' });
    return { ...data, ...presentCard(card, await this.cardMasterRepository.findById(card.masterId)) };
  }

  // What a card opens

  readonly getAppCredentials = getAppCredentials;
  readonly getCardMasterCredentials = getCardMasterCredentials;
  readonly getCardCredentials = getCardCredentials;

  /** The card's own win over those of its program, and these over the app's. Empty when there are none. */
  async getCredentials(cardId: string, kind: CredentialKind, provider?: string): Promise<PlainObject> {
    const card = cardId && kind ? await this.cardRepository.findById(cardId).catch(() => null) : null;
    if (!card) return {};
    const credentials = await mergeCredentials(
      getAppCredentials(kind, provider),
      getCardMasterCredentials(card.masterId, kind, provider),
      getCardCredentials(cardId, kind, provider),
    );
    this.eventEmitter.emit(Events.CARD_CREDENTIALS_LOADED, { cardId, kind, provider }, EMITTER);
    return credentials;
  }

  /** The widgets that the card's token lets its holder use, by their keys. */
  async getCardACL(cardId: string): Promise<string[]> {
    const credential = await getCardCredentials(cardId, CredentialKind.REMOTE, 'orvik');
    const authorization = getField(credential, 'Authorization', 'text');
    if (!authorization?.startsWith(BEARER)) return [];
    const widgets = getField(decodeJWT(authorization.slice(BEARER.length)), 'user.widgets', 'list') ?? [];
    return widgets.filter((key) => typeof key === 'string');
  }

  // Shifts of a store's staff

  async clockIn(
    spot: SpotData,
    { cardId, cardMasterId }: { cardId?: string; cardMasterId?: string },
  ): Promise<SpotSession> {
    if (!cardId) throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingField: 'cardId' });
    return this.spotSessionManager.clockIn(cardId, spot, undefined, cardMasterId);
  }

  async clockOut({ cardId }: { cardId?: string }): Promise<SpotSession> {
    if (!cardId) throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingField: 'cardId' });
    const shift = this.spotSessionManager.clockOut(cardId);
    if (!shift) throw invalid(SYSTEM.SYSTEM_CARD_ERROR, { cardId, reason: 'not_clocked_in' });
    return shift;
  }

  async getShiftSession(cardId: string): Promise<SpotSession | null> {
    return cardId ? this.spotSessionManager.getShiftSession(cardId) : null;
  }

  private async requireCard(cardId: string): Promise<Stored<Card>> {
    const card = await this.cardRepository.findById(cardId);
    if (!card) throw cardMissing({ cardId });
    return card;
  }
}

export const createCardService = (...collaborators: ConstructorParameters<typeof CardService>): CardService =>
  new CardService(...collaborators);

declare module '@/core/services' {
  interface PartyServices {
    cardService: CardService;
  }
}
