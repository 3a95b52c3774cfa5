/**
 * Gives cards, offers and tickets to other people, and takes them back. The server does both; what has come of
 * it stands in the record that its reply brings, so that nothing is locked here that nobody has got.
 */
import { getBrandName, getCardDisplayName, getMasterName, getShortBrandName } from '@/cards/cardNames';
import { AppError, Source } from '@/core/errors/appError';
import { type ErrorCode, isValidErrorCode, REPOSITORY, SHARING } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { generateId } from '@/core/util/ids';
import { getField, isObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { offerName } from '@/offers/offerNames';
import type { RemoteService } from '@/remote/service';
import { knownModes, limitOf, recipientRefusal, refusalOf } from './rules';

const EMITTER = 'SharingService';

/** A card, an offer or a ticket. */
export interface GivenThing {
  readonly type: EntityType;
  readonly id: string;
}

export interface Gift extends GivenThing {
  readonly name: string;
  /** Whose invitation goes with it. */
  readonly cardMasterId: string;
  /** The ways in which it may be given. */
  readonly modes: readonly ShareMode[];
}

export interface Recipient {
  readonly name: string;
  readonly mobile: string;
}

export interface Receipt extends Recipient {
  /** Why this one did not get it. */
  readonly refusal?: ErrorCode;
}

interface Found {
  readonly record: Card | Offer;
  readonly master: CardMaster | null;
  readonly isCard: boolean;
}

const isCardType = ({ type }: GivenThing): boolean => type === EntityType.CARD;

export class SharingService {
  private readonly log = logger(EMITTER);
  private readonly session = new AbortController();

  constructor(
    private readonly cardRepository: PartyServices['cardRepository'],
    private readonly cardMasterRepository: PartyServices['cardMasterRepository'],
    private readonly offerRepository: PartyServices['offerRepository'],
    private readonly personService: Pick<PartyServices['personService'], 'getPerson'>,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
  ) {}

  /** The person has signed out: whatever still waits has nobody to tell. */
  get isOver(): boolean {
    return this.session.signal.aborted;
  }

  dispose(): void {
    this.session.abort();
  }

  /** Null when it is gone. */
  async findGift(thing: GivenThing): Promise<Gift | null> {
    const found = await this.find(thing);
    if (!found) return null;
    const { record, master, isCard } = found;
    const own = knownModes([...record.shareModes]).filter((mode) => mode !== ShareMode.SUBOBJECT || usesOf(record) > 1);
    const usual = isCard ? knownModes((master?.sharePolicies ?? []).map(({ mode }) => mode)) : [];
    const name = isCard
      ? cardNameOf(record as Card, master)
      : withBrand((record as Offer).brand ?? '', offerName(record as Offer));
    return { ...thing, name, cardMasterId: master?.id ?? record.masterId, modes: own.length > 0 ? own : usual };
  }

  /** Why it can't be given to anybody. */
  async findRefusal(thing: GivenThing, mode: ShareMode): Promise<ErrorCode | undefined> {
    const found = await this.find(thing);
    if (!found) return REPOSITORY.REPOSITORY_NOT_FOUND;
    const policy = found.isCard ? found.master?.sharePolicies?.find((one) => one.mode === mode) : undefined;
    return refusalOf(found.record, this.personService.getPerson()?.id ?? '', policy);
  }

  /**
   * Says of each recipient whether they have got it. Fails when nobody can, and when no answer came: then
   * nothing has changed here, and the next synchronisation shows whether it was given.
   */
  async share(thing: GivenThing, mode: ShareMode, recipients: readonly Recipient[]): Promise<Receipt[]> {
    const refusal = await this.findRefusal(thing, mode);
    const isTooMany = recipients.length > limitOf(!isCardType(thing), mode);
    if (refusal || isTooMany) throw failure(refusal ?? SHARING.SHARING_FAILED, thing);
    const person = this.personService.getPerson();
    const receipts: Receipt[] = recipients.map((recipient) => ({
      ...recipient,
      refusal: recipientRefusal(recipient.mobile, person),
    }));
    const passed = receipts.filter((receipt) => !receipt.refusal);
    if (passed.length === 0) return receipts;
    const answers = await this.send(thing, mode, passed);
    const settled = receipts.map((receipt) =>
      receipt.refusal ? receipt : { ...receipt, refusal: answers[passed.indexOf(receipt)] },
    );
    for (const { refusal: reason } of settled) if (!reason) this.announce(thing, mode);
    return settled;
  }

  /** False when it could not be taken back, because it was accepted, say. */
  async takeBack(thing: GivenThing, sharingId: string): Promise<boolean> {
    const { id, type } = thing;
    const options = { personId: this.personService.getPerson()?.id, signal: this.session.signal };
    try {
      await this.remoteService.call(isCardType(thing) ? 'Cards' : 'Offer', 'shareCancel', { id, sharingId }, options);
    } catch (cause) {
      this.log.warn('take_back.failed', { id, sharingId }, cause);
      this.synchronise(thing);
      return false;
    }
    if (isCardType(thing)) this.eventEmitter.emit(Events.CARD_SHARE_CANCELLED, { cardId: id, sharingId }, EMITTER);
    else this.eventEmitter.emit(Events.OFFER_SHARE_CANCELLED, { offerId: id, sharingId }, EMITTER);
    this.eventEmitter.emit(Events.SHARING_CANCELLED, { sourceType: type, sharingId }, EMITTER);
    return true;
  }

  /** What the server refuses each of them for; nothing for those who have got it. */
  private async send(
    thing: GivenThing,
    mode: ShareMode,
    recipients: readonly Recipient[],
  ): Promise<(ErrorCode | undefined)[]> {
    const body = {
      id: thing.id,
      mode,
      recipients: recipients.map(({ mobile, name }) => ({ mobile, name })),
      options: {},
    };
    // A repeated request has the same key: three tries are one gift.
    const options = {
      idempotencyKey: generateId(),
      personId: this.personService.getPerson()?.id,
      signal: this.session.signal,
    };
    try {
      const reply = await this.remoteService.call(isCardType(thing) ? 'Cards' : 'Offer', 'shareToMany', body, options);
      const answers = getField(reply, 'recipients', 'list') ?? [];
      return recipients.map((_, place) => refusalIn(answers[place]));
    } catch (cause) {
      this.synchronise(thing);
      throw cause;
    }
  }

  private announce({ id, type }: GivenThing, mode: ShareMode): void {
    if (type === EntityType.CARD) this.eventEmitter.emit(Events.CARD_SHARE, { cardId: id, mode }, EMITTER);
    else this.eventEmitter.emit(Events.OFFER_SHARED, { offerId: id, mode }, EMITTER);
  }

  /** The server may know more than its answer could tell. */
  private synchronise(thing: GivenThing): void {
    if (this.isOver) return;
    this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: isCardType(thing) ? 'Card' : 'Offer' }, EMITTER);
  }

  private async find(thing: GivenThing): Promise<Found | null> {
    const isCard = isCardType(thing);
    const record = await (isCard ? this.cardRepository : this.offerRepository).findById(thing.id);
    if (!record) return null;
    const cardId = isCard ? null : (record as Offer).cardId;
    const card = cardId ? await this.cardRepository.findById(cardId) : null;
    const masterId = isCard ? record.masterId : card?.masterId;
    const master = masterId ? await this.cardMasterRepository.findById(masterId) : null;
    return { record, master, isCard };
  }
}

/** How often it can still be used. The last use is the whole of it. */
const usesOf = (record: Card | Offer): number => ('redemption' in record && record.redemption?.remain) || 0;

const failure = (code: ErrorCode, { type, id }: GivenThing): AppError =>
  new AppError({ code, source: Source.VALIDATION, details: { type, id } });

/** A name that begins with its brand needs no other. */
const withBrand = (brand: string, name: string): string =>
  name.toLowerCase().startsWith(brand.toLowerCase()) ? name : [brand, name].filter(Boolean).join(' ');

function cardNameOf(card: Card, master: CardMaster | null): string {
  if (!master) return card.displayName ?? '';
  if (isCustomCard(master.id)) return getCardDisplayName(card, master) || getBrandName(master);
  return withBrand(getShortBrandName(master), getMasterName(master));
}

function refusalIn(answer: unknown): ErrorCode | undefined {
  if (isObject(answer) && answer.shared === true) return undefined;
  const code = getField(answer, 'reason.code', 'text');
  return isValidErrorCode(code) ? code : SHARING.SHARING_FAILED;
}

declare module '@/core/services' {
  interface PartyServices {
    sharingService: SharingService;
  }
}
