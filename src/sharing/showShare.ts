/** The way from "share" to whoever gets it: how it is given, to whom, and what has come of it. */
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { askInSheet } from '@/shared/ui/modals/askInSheet';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { limitOf } from './rules';
import type { Gift, GivenThing, Receipt, Recipient } from './sharingService';
import { type Delivery, deliver, tellDelivered } from './sheet/deliver';
import { SHEET, ShareSheet } from './sheet/ShareSheet';

const HOLD = 'sharing';
const EMITTER = 'showShare';
const log = logger(EMITTER);

/** How it ends: with nobody who has got it, or with some. */
export interface ShareAnswer {
  readonly dismissed: boolean;
  readonly data?: { readonly success: true; readonly recipientCount: number };
}

export interface ShareRequest {
  /** An offer or a ticket; else it is the card. */
  readonly entityType?: EntityType;
  readonly entityId?: string;
  readonly cardId?: string;
  readonly title?: string;
  readonly shareMode?: ShareMode;
  /** How many people at once. */
  readonly shareLimit?: number;
  /** The same, as brands' pages call it. */
  readonly limit?: number;
  readonly onResult?: (answer: ShareAnswer) => void;
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    share: ShareRequest;
  }
}

const DISMISSED: ShareAnswer = { dismissed: true };

export const thingOf = ({ entityType = EntityType.CARD, entityId, cardId }: ShareRequest): GivenThing => ({
  type: entityType,
  id: entityId ?? cardId ?? '',
});

/** The way that was asked for, if it is one of those that the brand allows; else the person chooses among them. */
async function chooseMode({ type, modes }: Gift, wanted?: ShareMode): Promise<ShareMode | null> {
  const [first] = modes;
  if (wanted && modes.includes(wanted)) return wanted;
  if (!first) return wanted ?? (type === EntityType.CARD ? ShareMode.INVITE : ShareMode.TRANSFER);
  if (modes.length === 1) return first;
  const options = modes.map((mode) => ({ label: translate(`sharing.modes.${mode}`) }));
  return modes[await showActionSheet({ title: translate('sharing.chooseMode'), options })] ?? null;
}

/** Also when the person leaves the sheet while it sends, they hear what came of it. */
async function askForRecipients(delivery: Delivery, limit: number, title: string): Promise<readonly Receipt[] | null> {
  let underway: ReturnType<typeof deliver> | undefined;
  const onSend = (recipients: readonly Recipient[], seen: string) => {
    underway = deliver(delivery, recipients, seen);
    return underway;
  };
  store.dispatch(lock(HOLD));
  try {
    return (
      (await askInSheet(ShareSheet, { heading: title, gift: delivery.gift, limit, onSend }, { ...SHEET, title })) ??
      (await underway) ??
      null
    );
  } finally {
    store.dispatch(release(HOLD));
    globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: HOLD }, EMITTER);
  }
}

async function share({
  title,
  shareMode,
  limit: wanted,
  shareLimit = wanted,
  ...request
}: ShareRequest): Promise<ShareAnswer> {
  if (!requireNetwork()) return DISMISSED;
  const { sharingService } = getPartyServices();
  const thing = thingOf(request);
  // Whoever has got it by a try without an answer is marked in the sheet before the person gives another.
  sharingService.synchronise(thing);
  const gift = await sharingService.findGift(thing);
  const mode = gift && (await chooseMode(gift, shareMode));
  if (gift && !mode) return DISMISSED;
  const refusal = mode && (await sharingService.findRefusal(thing, mode));
  if (!gift || !mode || refusal) {
    await showSystemDialog({
      title: translate('sharing.notSent'),
      message: errMessage(refusal || 'request_not_found'),
    });
    return DISMISSED;
  }
  // Whoever says no types the number.
  await getPartyServices()
    .contactService.requestPermissions()
    .catch((cause: unknown) => log.warn('Contacts were not asked for', {}, cause));
  const limit = limitOf(thing.type !== EntityType.CARD, mode, shareLimit);
  const receipts = await askForRecipients({ gift, mode }, limit, title || translate(`sharing.modes.${mode}`));
  const recipientCount = receipts?.filter(({ refusal: reason }) => !reason).length ?? 0;
  if (receipts) void tellDelivered(receipts);
  return recipientCount > 0 ? { dismissed: false, data: { success: true, recipientCount } } : DISMISSED;
}

/** Answers once, however it ends. */
export async function showShare(request: ShareRequest): Promise<void> {
  const answer = await share(request).catch((cause: unknown) => {
    log.warn('Share sheet failed', {}, cause);
    return DISMISSED;
  });
  request.onResult?.(answer);
}
