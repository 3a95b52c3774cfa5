/** Sends what the person gives, and says what has become of it. */
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { copyMobileNumbers } from '@/core/util/clipboard';
import { delay } from '@/core/util/timing';
import type { ShareMode } from '@/data/records/person/sharing';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showInfoToast, showSharingSuccessToast } from '@/shared/ui/overlays/toasts';
import { isOpen, statusOf } from '../history/statuses';
import { inviteByMessage } from '../invitation';
import type { Gift, Receipt, Recipient } from '../sharingService';
import { SharingErrorHandler } from './sharingErrors';

const TOLD_FOR_MS = 1000;
/** Further ones are counted. */
const MOST_NAMES = 3;

const log = logger('sharing.deliver');

export interface Delivery {
  readonly gift: Gift;
  readonly mode: ShareMode;
}

/** For the messenger that follows: its search takes digits. */
async function copyNumbers(recipients: readonly Recipient[]): Promise<void> {
  if (!(await copyMobileNumbers(recipients.map(({ mobile }) => mobile)))) return;
  const message = translate('sharing.numbersCopied', { count: recipients.length });
  await showInfoToast(message, { duration: TOLD_FOR_MS });
  await delay(TOLD_FOR_MS);
}

const hasIt = ({ refusal }: Receipt): boolean => refusal === Service.SHARE.SHARE_ALREADY_HAVE;

/** The server answers the same for those who have it and for those who were only invited. */
const findWaiting = ({ id }: Gift, receipts: readonly Receipt[]): Promise<readonly Receipt[]> =>
  Promise.all(
    receipts.map(async (receipt) => {
      if (!hasIt(receipt)) return receipt;
      const sharings = await getPartyServices().sharingService.getExistingSharesForRecipient(id, receipt);
      return { ...receipt, isWaiting: sharings.some((sharing) => isOpen(statusOf(sharing))) };
    }),
  );

const describe = (receipt: Receipt): string =>
  hasIt(receipt)
    ? translate(receipt.isWaiting ? 'sharing.notAcceptedYet' : 'sharing.alreadyHas', { name: receipt.name })
    : translate('common.labelled', { label: receipt.name, text: errMessage(receipt.refusal) });

const tellRefused = (refused: readonly Receipt[], title = translate('sharing.notSent')): Promise<number> =>
  showSystemDialog({ title, message: refused.map(describe).join('\n') });

function listNames(receipts: readonly Receipt[]): string {
  const names = receipts.map(({ name }) => name);
  const more = names.length - MOST_NAMES;
  const told = names.slice(0, MOST_NAMES).join(translate('common.listSeparator'));
  return more > 0 ? `${told} +${more}` : told;
}

/** Nobody has got it now. One who has yet to accept it can be written to once more. */
async function wantsToRemind({ id, type }: Gift, receipts: readonly Receipt[]): Promise<boolean> {
  const [first] = receipts;
  if (first?.isWaiting && receipts.length === 1) {
    const context = { recipientName: first.name, recipient: first, sourceType: type, sourceId: id };
    const refusal = new AppError({ code: first.refusal });
    return (await SharingErrorHandler.handleError(refusal, { context })) === 'remind';
  }
  await tellRefused(receipts);
  return false;
}

/** Everybody's receipt when the sheet has done its work; null when it stays, for another try. */
export async function deliver(
  { gift, mode }: Delivery,
  recipients: readonly Recipient[],
  seen: string,
): Promise<readonly Receipt[] | null> {
  if (!requireNetwork()) return null;
  const { sharingService } = getPartyServices();
  try {
    const answered = await sharingService.shareToMany(gift, mode, recipients, {}, seen);
    if (sharingService.isOver) return null;
    const receipts = await findWaiting(gift, answered);
    const got = receipts.filter(({ refusal }) => !refusal);
    if (got.length === 0 && !(await wantsToRemind(gift, receipts))) return null;
    await copyNumbers(recipients);
    await inviteByMessage({ ...gift, mode, mobile: (got[0] ?? receipts[0])?.mobile });
    return receipts;
  } catch (cause) {
    if (sharingService.isOver) return null;
    log.warn('Sharing failed', { type: gift.type, id: gift.id }, cause);
    // It is on its way to whomever another phone has given it to. There is nobody here to remind.
    if (AppError.is(cause, Service.SHARE.SHARE_ALREADY_HAVE)) {
      await showSystemDialog({ title: translate('sharing.notSent'), message: translate('sharing.sharedAlready') });
      return null;
    }
    const isWanted = (await SharingErrorHandler.handleError(cause, { allowRetry: true })) === 'retry';
    return isWanted ? deliver({ gift, mode }, recipients, seen) : null;
  }
}

/** Once the sheet has gone. */
export async function tellDelivered(receipts: readonly Receipt[]): Promise<void> {
  const got = receipts.filter(({ refusal }) => !refusal);
  const refused = receipts.filter(({ refusal }) => refusal);
  if (got.length === 0) return;
  const names = listNames(got);
  // In one place: a toast would lie over the dialog.
  if (refused.length > 0) await tellRefused(refused, translate('sharing.toast.shareSuccess', { entityName: names }));
  else await showSharingSuccessToast(got.length, names);
}
