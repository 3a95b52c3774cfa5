/**
 * Codes that work once. The phone is told what such a code needs; what it does the server hands out for
 * its token, to one person only. So the check-in and the card that it needs come first.
 */

import { within } from '@/actions/asker';
import { flagIn, namesIn } from '@/actions/command/data';
import { findMeantCard } from '@/actions/command/heldCards';
import { PENDING_ACTION_TTL_MS } from '@/actions/service/pendingActions';
import type { ActionResult } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { buildCardRegistrationRequest, buildWelcomeOfferPayload } from '@/cards/registrationRequest';
import { AppError, Source } from '@/core/errors/appError';
import { ACTION, Service } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { DecodedOrvikCode } from '../scanRecords';
import { askAbout } from './backendErrors';
import { type CodeOrigin, type CodeServices, findSpot, wordOfProduct } from './services';

const EMITTER = 'OrvikCodeService';

const refuse = (code: string, details: PlainObject): never => {
  throw new AppError({ code, message: code, details, source: Source.VALIDATION });
};

async function requireCardMaster(
  masterId: string | undefined,
  { cardMasterIds, qrcodeId }: { readonly cardMasterIds: readonly string[]; readonly qrcodeId: string },
  { cardMasterService, personService }: CodeServices,
): Promise<{ cardMaster: CardMaster; personId: string }> {
  const because = (reason: string): never =>
    refuse(ACTION.ACTION_CARD_REQUIRED, { reason, masterId, cardMasterIds, qrcodeId });
  if (!masterId || !cardMasterService || !personService) return because('cardRequired_unrouteable');
  const personId = personService.getPerson()?.id ?? because('no_person');
  const cardMaster = (await cardMasterService.findById(masterId)) ?? because('master_not_found');
  if (!cardMaster.discover?.enabled || !cardMaster.features?.managed) return because('not_discoverable');

  const { qualified, existing, excluded, reasons } = await cardMasterService.getQualified(masterId, personId);
  if (!qualified) {
    const existingCardId = existing.cardIds[0] ?? excluded?.cardIds[0];
    if (existingCardId) refuse(Service.CARD.CARD_MAXIMUM_LIMIT, { masterId, existingCardId, qrcodeId });
    refuse(Service.CARD.CARD_NOT_QUALIFY, { masterId, reasons, qrcodeId });
  }
  // The person may have signed out meanwhile.
  if (personService.getPerson()?.id !== personId) return because('no_person');
  return { cardMaster, personId };
}

const NOTHING_RUN: ActionResult = { success: true, uiActions: [] };

/** Spends the token for the card, and runs what the server hands out for it. */
async function runIntent(
  { id, params }: DecodedOrvikCode,
  card: Card | undefined,
  { spotContext: spot, asker }: CodeOrigin,
  { actionService }: CodeServices,
): Promise<ActionResult> {
  const body = { o: params.o, ...(card && { card: { id: card.id } }), ...(spot && { context: { spot } }) };
  const reply = await askAbout(id, () => actionService.sendIntent(id, body, card?.id));
  const { object, action, data, actions, callback } = reply;
  if (!getText(reply, 'action') && !getField(reply, 'actions', 'list')?.length) return NOTHING_RUN;
  return actionService.execute({ id, object, action, data: data ?? {}, actions, callback, context: { asker } });
}

/** Succeeds without a result when the person is invited to join first: the code then runs for the new card. */
export async function runOnceToken(
  decoded: DecodedOrvikCode,
  origin: CodeOrigin,
  services: CodeServices,
): Promise<ActionResult> {
  const { id, payload } = decoded;
  const { data } = payload;
  const cardMasterIds = namesIn(data, 'cardMasterIds');
  const about = { cardMasterIds, qrcodeId: id };
  const { cardRepository } = services;
  const card = cardRepository && (await findMeantCard(cardMasterIds, [origin.cardContext?.id], { cardRepository }));
  const cards = card ? [card] : ((await cardRepository?.findByMasterIds(cardMasterIds)) ?? []);
  const spotContext = await findSpot(origin, cards, services);
  // Asked first: nobody is to join a program for a code that can't be used here.
  if (flagIn(data, 'contextRequired') && !spotContext)
    refuse(ACTION.ACTION_CONTEXT_REQUIRED, { reason: 'contextRequired', ...about });
  if (card || !flagIn(data, 'cardRequired'))
    return runIntent(decoded, card, { spotContext, asker: within(origin.asker, wordOfProduct(origin.way)) }, services);

  const [masterId] = cardMasterIds;
  const { cardMaster, personId } = await requireCardMaster(masterId, about, services);
  services.actionService.addPendingAction(cardMaster.id, {
    id: `oncetoken:${id}:${cardMaster.id}`,
    expiresAt: Date.now() + PENDING_ACTION_TTL_MS,
    replay: async (joined) => {
      const asker = within(origin.asker, { isKept: true });
      const { uiActions } = await runIntent(decoded, joined, { spotContext, asker }, services);
      showUIActions(uiActions, services.eventEmitter, EMITTER);
    },
  });
  const request = buildCardRegistrationRequest({
    cardId: cardMaster.id,
    masterId: cardMaster.id,
    personId,
    mode: 'add',
    cardMaster,
    trigger: 'once_token_card_required',
    initialStage: 'zarbo',
    welcomeOffer: buildWelcomeOfferPayload(cardMaster),
  });
  services.eventEmitter.emit(Events.CARD_REGISTRATION_REQUESTED, request, EMITTER);
  return NOTHING_RUN;
}
