/**
 * Gives cards, offers and tickets to other people, and takes them back. The server does both; what has come of
 * it stands in the record that its reply brings, so that nothing is locked here that nobody has got.
 */
import { getBrandName, getCardDisplayName, getMasterName, getShortBrandName } from '@/cards/cardNames';
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { type ErrorCode, isValidErrorCode, OFFER, REPOSITORY, Service, SHARING } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { areMobileNumbersEqual } from '@/core/phone/digits';
import type { PartyServices } from '@/core/services';
import { copyMobileNumber } from '@/core/util/clipboard';
import { getField, isObject, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { EntityType, ShareMode, type Sharing, type SharingRecipient } from '@/data/records/person/sharing';
import { offerName } from '@/offers/offerNames';
import { inviteByMessage } from './invitation';
import { type Giver, isSelfShare, isShareable, knownModes, limitOf, recipientRefusal, refusalOf } from './rules';

const EMITTER = 'SharingService';

/** A card, an offer or a ticket. */
export interface GivenThing {
  readonly type: EntityType;
  readonly id: string;
}

export interface Gift extends GivenThing {
  readonly name: string;
  /** The program to which the message with the gift invites. */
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
  /** It was sent to them before, and they have yet to accept it. */
  readonly isWaiting?: boolean;
}

interface Wish {
  readonly mode: ShareMode;
  readonly options: PlainObject;
  /** The `outlineOf` earlier gifts that the person saw. */
  readonly seen: string;
}

interface Found {
  readonly record: Card | Offer;
  readonly master: CardMaster | null;
  readonly isCard: boolean;
}

const SETTLED = {
  accepted: Events.SHARING_ACCEPTED,
  declined: Events.SHARING_DECLINED,
  cancelled: Events.SHARING_CANCELLED,
} as const;

const NOT_FOUND: ShareResult = { success: false, code: SHARING.SHARING_NOT_FOUND };

const isCardType = ({ type }: GivenThing): boolean => type === EntityType.CARD;

/** Which gifts of a thing the phone knows, and which of them came back. */
export const outlineOf = (sharings: readonly Sharing[]): string =>
  sharings
    .flatMap(({ id, when, deletedAt }) => (deletedAt ? [] : `${id} ${Boolean(when?.cancelled || when?.declined)}`))
    .sort()
    .join();

/** What a check has found; `message` is for people. */
interface Finding {
  readonly field: string;
  readonly code: ErrorCode;
  readonly message: string;
}
interface Verdict {
  readonly isValid: boolean;
  readonly errors: readonly Finding[];
  readonly warnings: readonly Finding[];
}

interface ShareResult {
  readonly success: boolean;
  readonly sharingId?: string;
  readonly sharing?: Sharing;
  readonly code?: ErrorCode;
}

type Services = Pick<
  PartyServices,
  'cardRepository' | 'cardMasterRepository' | 'offerRepository' | 'sharingRepository' | 'eventEmitter' | 'remoteService'
> & { readonly personService: Pick<PartyServices['personService'], 'getPerson'> };

export class SharingService {
  private readonly log = logger(EMITTER);
  private readonly session = new AbortController();

  constructor(private readonly services: Services) {}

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
    return refusalOf(found.record, this.giver?.id ?? '', policy);
  }

  async canShare(thing: GivenThing): Promise<{ canShare: boolean; reason?: string }> {
    const found = await this.find(thing);
    const gift = found && (await this.findGift(thing));
    if (!found || !gift) return { canShare: false, reason: errMessage(REPOSITORY.REPOSITORY_NOT_FOUND) };
    const canShare = isShareable({ state: found.record.state, shareModes: [...gift.modes] });
    return canShare ? { canShare } : { canShare, reason: errMessage(SHARING.SHARING_FAILED) };
  }

  /** All that speaks against it, and what the giver may want to know first. */
  async validateSharePolicy(
    thing: GivenThing,
    mode?: ShareMode,
    recipient?: Partial<SharingRecipient>,
  ): Promise<Verdict & { readonly allowedModes: readonly ShareMode[]; readonly maxRecipients: number }> {
    const found = await this.find(thing);
    const allowedModes = (await this.findGift(thing))?.modes ?? [];
    const way = mode ?? allowedModes[0] ?? ShareMode.INVITE;
    const errors = [
      await this.findRefusal(thing, way),
      allowedModes.includes(way) ? undefined : Service.SHARE.SHARE_MODE_INVALID,
      recipient && recipientRefusal(recipient, this.giver),
    ];
    const isUsed = found !== null && 'redemption' in found.record && Boolean(found.record.when?.redeemed);
    return {
      ...verdict(thing.type, errors, [isUsed ? OFFER.OFFER_WAS_REDEEMED : undefined]),
      allowedModes,
      maxRecipients: limitOf(!isCardType(thing), way),
    };
  }

  /** What can be said before the thing itself is looked at. */
  async validateShareRequest({ id }: GivenThing, mode: ShareMode, recipient: Partial<SharingRecipient>) {
    const isGivenAlready = mode === ShareMode.TRANSFER && (await this.getSharingsForEntity(id)).length > 0;
    const errors = [recipientRefusal(recipient, this.giver)];
    return verdict('request', errors, [isGivenAlready ? Service.SHARE.SHARE_MAXIMUM_LIMIT : undefined]);
  }

  isSelfShare(recipient: Partial<SharingRecipient>): boolean {
    return isSelfShare(recipient, this.giver);
  }

  /** To one person, and opens the words that go with it. */
  async share(thing: GivenThing, mode: ShareMode, recipient: Recipient, options: PlainObject = {}): Promise<Receipt> {
    const [receipt = { ...recipient }]: readonly Receipt[] = await this.shareToMany(thing, mode, [recipient], options);
    const gift = receipt.refusal ? null : await this.findGift(thing);
    if (gift) {
      // For the messenger that is chosen next.
      await copyMobileNumber(recipient.mobile);
      await inviteByMessage({ ...gift, mode, mobile: recipient.mobile });
    }
    return receipt;
  }

  /**
   * Says of each recipient whether they have got it. Fails when nobody can, and when no answer came: then
   * nothing has changed here, and the next synchronisation shows whether it was given. Whoever tries once more and has
   * `seen` no other gifts than before gives it only once.
   */
  async shareToMany(
    thing: GivenThing,
    mode: ShareMode,
    recipients: readonly Recipient[],
    options: PlainObject = {},
    seen?: string,
  ): Promise<Receipt[]> {
    const refusal = await this.findRefusal(thing, mode);
    const isTooMany = recipients.length > limitOf(!isCardType(thing), mode);
    const isGiven = Boolean(refusal) && mode === ShareMode.TRANSFER && (await this.isGivenTo(thing, recipients));
    if ((refusal && !isGiven) || isTooMany) throw failure(refusal ?? SHARING.SHARING_FAILED, thing);
    const receipts: Receipt[] = recipients.map((recipient) => ({
      ...recipient,
      refusal: recipientRefusal(recipient, this.giver),
    }));
    const passed = receipts.filter((receipt) => !receipt.refusal);
    if (passed.length === 0) return receipts;
    const wish = { mode, options, seen: seen ?? outlineOf(await this.getSharingsForEntity(thing.id)) };
    const answers = isGiven ? [] : await this.send(thing, passed, wish);
    const settled = receipts.map((receipt) =>
      receipt.refusal ? receipt : { ...receipt, refusal: answers[passed.indexOf(receipt)] },
    );
    const receivers = settled.filter((receipt) => !receipt.refusal);
    await this.announce(thing, mode, receivers).catch((cause: unknown) => {
      this.log.warn('share.not_announced', { id: thing.id }, cause);
    });
    return settled;
  }

  // What is shared already. The records come with the server's answers.

  getSharing(id: string): Promise<Sharing | null> {
    return this.services.sharingRepository.findById(id);
  }

  getSharingsForPerson(personId: string): Promise<Sharing[]> {
    return this.services.sharingRepository.findByPersonId(personId);
  }

  /** The latest first. */
  getSharingsForEntity(entityId: string): Promise<Sharing[]> {
    return this.services.sharingRepository.findByOriginId(entityId);
  }

  /** With somebody who has not had to give it back. */
  async isShared(entityId: string): Promise<boolean> {
    const sharings = await this.getSharingsForEntity(entityId);
    return sharings.some(({ when, deletedAt }) => !when?.cancelled && !deletedAt);
  }

  /** Which they can still take, or have taken and not begun to use. */
  async getExistingSharesForRecipient(entityId: string, recipient: Partial<SharingRecipient>): Promise<Sharing[]> {
    const { personId, mobile } = recipient;
    const sharings = await this.getSharingsForEntity(entityId);
    return sharings.filter(
      ({ when, deletedAt, recipient: known }) =>
        !(when?.cancelled || when?.declined || when?.activated || deletedAt) &&
        ((personId && known?.personId === personId) || areMobileNumbersEqual(known?.mobile, mobile)),
    );
  }

  /**
   * Notes here that a friend has taken it, for whoever heard that from the server. Who takes something themselves does so
   * by `cardService.acceptCard`, as the screens do: that tells the server.
   */
  async acceptSharing(sharingId: string, personId: string): Promise<ShareResult> {
    const result = await this.settle(sharingId, personId, 'accepted');
    const { sourceType: type, sourceId: id, mode, recipient } = result.sharing ?? {};
    if (type && id && mode === ShareMode.TRANSFER) {
      // Whom it was sent to, and who has taken it.
      const news = { sharingId, fromPersonId: recipient?.personId, toPersonId: personId };
      this.tellTransferred({ type, id }, news);
    }
    return result;
  }

  declineSharing(sharingId: string, personId: string): Promise<ShareResult> {
    return this.settle(sharingId, personId, 'declined');
  }

  /** Takes it back, unless it was accepted meanwhile, say. The server decides, and its answer brings the record. */
  async cancelSharing(sharingId: string, personId = this.giver?.id ?? ''): Promise<ShareResult> {
    const sharing = await this.getSharing(sharingId);
    if (!sharing) return NOT_FOUND;
    const { sourceType: type, sourceId: id, mode } = sharing;
    const thing = { type, id };
    const previousState = (await this.find(thing))?.record.state;
    try {
      const options = { personId: this.giver?.id, signal: this.session.signal };
      const group = isCardType(thing) ? 'Cards' : 'Offer';
      await this.services.remoteService.call(group, 'shareCancel', { id, sharingId }, options);
    } catch (cause) {
      this.log.warn('take_back.failed', { id, sharingId }, cause);
      this.synchronise(thing);
      return { success: false, sharingId, code: toAppError(cause).code };
    }
    const { eventEmitter } = this.services;
    if (isCardType(thing)) {
      // An invitation has never taken the card from its owner.
      if (mode === ShareMode.TRANSFER && previousState === 'transferring') {
        eventEmitter.emit(Events.CARD_SHARE_CANCELLED, { cardId: id, sharingId, mode, previousState }, EMITTER);
      }
    } else eventEmitter.emit(Events.OFFER_SHARE_CANCELLED, { offerId: id, sharingId, mode }, EMITTER);
    // The server has it back, whatever becomes of the note.
    const note = await this.settle(sharingId, personId, 'cancelled').catch((cause: unknown) => {
      this.log.warn('take_back.not_noted', { id, sharingId }, cause);
    });
    return { success: true, sharingId, sharing: note?.sharing };
  }

  /** Tells whoever counts it what the person has answered to a friend's card, whose record lies with the friend. */
  async noteAnswer(cardId: string, answer: 'accepted' | 'declined'): Promise<void> {
    const card = await this.services.cardRepository.findById(cardId, { includeSoftDeleted: true });
    const { sharingId, personId: fromPersonId, mode } = card?.sharer ?? {};
    if (!card || !sharingId) return;
    const { personId } = card;
    const { eventEmitter } = this.services;
    eventEmitter.emit(SETTLED[answer], { sourceType: EntityType.CARD, sharingId, personId }, EMITTER);
    if (answer !== 'accepted' || mode !== ShareMode.TRANSFER) return;
    this.tellTransferred({ type: EntityType.CARD, id: cardId }, { sharingId, fromPersonId, toPersonId: personId });
  }

  private tellTransferred(thing: GivenThing, news: PlainObject): void {
    const { eventEmitter } = this.services;
    if (isCardType(thing)) eventEmitter.emit(Events.CARD_TRANSFERRED, { cardId: thing.id, ...news }, EMITTER);
    else eventEmitter.emit(Events.OFFER_TRANSFERRED, { offerId: thing.id, ...news }, EMITTER);
  }

  /** An earlier try has done it, and its answer was lost: the person doesn't know yet, and tries once more. */
  private async isGivenTo({ id }: GivenThing, recipients: readonly Recipient[]): Promise<boolean> {
    const known = await Promise.all(recipients.map((one) => this.getExistingSharesForRecipient(id, one)));
    return known.length > 0 && known.every((sharings) => sharings.some(({ mode }) => mode === ShareMode.TRANSFER));
  }

  private get giver(): Giver {
    return this.services.personService.getPerson();
  }

  /** The date stands already where the server's answer has brought it. */
  private async settle(sharingId: string, personId: string, outcome: keyof typeof SETTLED): Promise<ShareResult> {
    if (this.isOver) return { success: true, sharingId };
    const { sharingRepository, eventEmitter } = this.services;
    const known = await this.getSharing(sharingId);
    if (!known) return NOT_FOUND;
    const when = { ...toPlainObject(known.when), [outcome]: new Date() };
    const sharing = known.when?.[outcome] ? known : await sharingRepository.update(sharingId, { when });
    eventEmitter.emit(SETTLED[outcome], { sourceType: sharing.sourceType, sharingId, sharing, personId }, EMITTER);
    return { success: true, sharingId, sharing };
  }

  /** What the server refuses each of them for; nothing for those who have got it. */
  private async send(
    thing: GivenThing,
    receivers: readonly Recipient[],
    { mode, options, seen }: Wish,
  ): Promise<(ErrorCode | undefined)[]> {
    const recipients = receivers.map(({ mobile, name }) => ({ mobile, name }));
    const body = { id: thing.id, mode, recipients, options };
    // Who invites keeps what they have: nothing is given away for which the phone's lock would be asked.
    const isConfirmed = mode === ShareMode.INVITE;
    const sending = { personId: this.giver?.id, signal: this.session.signal, isConfirmed, seen };
    try {
      const group = isCardType(thing) ? 'Cards' : 'Offer';
      const reply = await this.services.remoteService.call(group, 'shareToMany', body, sending);
      const answers = getField(reply, 'recipients', 'list') ?? [];
      return receivers.map((_, place) => refusalIn(answers[place]));
    } catch (cause) {
      this.synchronise(thing);
      throw cause;
    }
  }

  private async announce(thing: GivenThing, mode: ShareMode, receivers: readonly Recipient[]): Promise<void> {
    if (this.isOver || receivers.length === 0) return;
    for (const { name, mobile } of receivers) {
      const [sharing] = await this.getExistingSharesForRecipient(thing.id, { mobile });
      const news = { mode, sharing, recipient: { name, mobile } };
      const { eventEmitter } = this.services;
      if (isCardType(thing)) eventEmitter.emit(Events.CARD_SHARE, { cardId: thing.id, ...news }, EMITTER);
      else eventEmitter.emit(Events.OFFER_SHARED, { offerId: thing.id, ...news }, EMITTER);
      // The answer has not brought it.
      if (!sharing) this.synchronise(thing);
    }
  }

  /** The server may know more than its answer could tell: friends answer without this phone, and other phones share. */
  synchronise(thing: GivenThing): void {
    if (this.isOver) return;
    this.services.eventEmitter.emit(
      Events.SYNC_MODEL_REQUESTED,
      { models: isCardType(thing) ? 'Card' : 'Offer' },
      EMITTER,
    );
  }

  private async find(thing: GivenThing): Promise<Found | null> {
    const isCard = isCardType(thing);
    const { cardRepository, cardMasterRepository, offerRepository } = this.services;
    const record = await (isCard ? cardRepository : offerRepository).findById(thing.id);
    if (!record) return null;
    const cardId = isCard ? null : (record as Offer).cardId;
    const card = cardId ? await cardRepository.findById(cardId) : null;
    const masterId = isCard ? record.masterId : card?.masterId;
    const master = masterId ? await cardMasterRepository.findById(masterId) : null;
    return { record, master, isCard };
  }
}

/** How often it can still be used. The last use is the whole of it. */
const usesOf = (record: Card | Offer): number => ('redemption' in record && record.redemption?.remain) || 0;

function verdict(
  field: string,
  errors: readonly (ErrorCode | undefined)[],
  warnings: readonly (ErrorCode | undefined)[] = [],
): Verdict {
  const describe = (codes: typeof errors): Finding[] =>
    codes.flatMap((code) => (code ? { field, code, message: errMessage(code) } : []));
  const found = describe(errors);
  return { isValid: found.length === 0, errors: found, warnings: describe(warnings) };
}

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
