/** What people are asked and told while they fill in or change a card. */
import { getBalanceFields, getBalanceText } from '@/cards/face/balance';
import { AppError } from '@/core/errors/appError';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getRegionalLocale } from '@/core/locale/locale';
import { formatDateTime } from '@/core/time/formatDateTime';
import { getRealmInstance } from '@/data/database/handle';
import { type Card, CardState, holdsMoney, isCardExpired } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { ShareMode } from '@/data/records/person/sharing';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { isConnectionLevelError } from '@/remote/api/retry';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { type SystemDialogRequest, showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

export const showNetworkRequired = (): Promise<number> =>
  showErrorDialog({
    title: translate('err.network_required'),
    message: translate('err.network_offline'),
    buttons: 'ok',
  });

export function showSaveFailure(cause: unknown): Promise<number> {
  if (cause instanceof AppError && isConnectionLevelError(cause)) return showNetworkRequired();
  return showErrorDialog({ message: translate('err.card_save_failed') });
}

const HOLD = 'cardQuestion';

/** Links and notifications wait for the answer: they would put another card under the question. */
async function askAboutCard(question: SystemDialogRequest): Promise<boolean> {
  store.dispatch(lock(HOLD));
  try {
    return (await showSystemDialog(question)) === 1;
  } finally {
    store.dispatch(release(HOLD));
    globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: HOLD }, 'CardQuestions');
  }
}

/** Until when somebody has paid for it, or the brand has given it. */
const describeTime = (card: Card): string | false =>
  card.endTime !== null &&
  !isCardExpired(card) &&
  translate('card.decline.time', { date: formatDateTime(card.endTime).format('ll') });

/** Whatever could still be used: tickets, and vouchers that are worth money. */
function countOffers({ id }: Card, kind: OfferKind): number {
  const offers = getRealmInstance().objects<Offer>('Offer').filtered(OfferQuery.open, new Date());
  return offers.filtered('cardId == $0 && kind == $1', id, kind).length;
}

/** Says what is lost with the card. */
export async function confirmDeletion(card: Card, master: CardMaster): Promise<boolean> {
  const front = getBalanceFields(card, master);
  const amount = front.balance ? getBalanceText(front, getRegionalLocale()) : '';
  // Of a card that was given away only the picture is left here. What people enter themselves costs nothing.
  const time = isManagedCard(master) && card.state !== CardState.TRANSFERRED && describeTime(card);
  const [tickets, vouchers] = [OfferKind.TICKET, OfferKind.VOUCHER].map((kind) => countOffers(card, kind));
  return askAboutCard({
    title: translate('card.delete'),
    message: [
      amount
        ? translate('cardEdit.deleteDialog.messageWithBalance', { amount })
        : translate('cardEdit.deleteDialog.message'),
      time,
      Boolean(tickets) && translate('cardEdit.deleteDialog.tickets', { count: tickets }),
      Boolean(vouchers) && translate('cardEdit.deleteDialog.vouchers', { count: vouchers }),
    ]
      .filter(Boolean)
      .join('\n'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('cardEdit.deleteDialog.confirm'), style: 'destructive' },
    ],
  });
}

/** Asks only where something is lost: money on the card, or time that somebody has paid for. */
export async function confirmDecline(card: Card, master: CardMaster): Promise<boolean> {
  const { sharer } = card;
  const hasMoney = holdsMoney(card);
  const time = describeTime(card);
  if (!hasMoney && !time) return true;
  const amount = hasMoney && getBalanceText(getBalanceFields(card, master), getRegionalLocale());
  const isGift = sharer?.mode === ShareMode.TRANSFER && sharer.name;
  return askAboutCard({
    title: translate('card.decline.title'),
    message: [
      amount && translate('card.decline.money', { amount }),
      time,
      isGift ? translate('card.decline.back', { name: isGift }) : translate('card.decline.gone'),
    ]
      .filter(Boolean)
      .join('\n'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('card.decline.confirm'), style: 'destructive' },
    ],
  });
}

type DuplicateAnswer = 'cancel' | 'merge' | 'add';

export async function askAboutDuplicate(cardName: string, field: 'barcode' | 'number'): Promise<DuplicateAnswer> {
  const identifier = translate(
    field === 'barcode' ? 'cardEdit.duplicateDialog.identifierBarcode' : 'cardEdit.duplicateDialog.identifierNumber',
  );
  const answer = await showSystemDialog({
    title: translate('cardEdit.duplicateDialog.title'),
    message: translate('cardEdit.duplicateDialog.message', { cardName, identifier }),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('cardEdit.duplicateDialog.buttonMerge') },
      { title: translate('cardEdit.duplicateDialog.buttonAddAnyway'), style: 'destructive' },
    ],
  });
  return (['cancel', 'merge', 'add'] as const)[answer] ?? 'cancel';
}

/** A till reads codes, and people type numbers. */
export async function askForBarcode(): Promise<'scan' | 'save' | 'cancel'> {
  const answer = await showSystemDialog({
    title: translate('cardEdit.barcodeMissingWarning.title'),
    message: translate('cardEdit.barcodeMissingWarning.message'),
    buttons: [
      { title: translate('cardEdit.barcodeMissingWarning.buttonScan'), isPreferred: true },
      { title: translate('cardEdit.buttonSaveAnyway') },
    ],
  });
  return (['scan', 'save'] as const)[answer] ?? 'cancel';
}

export async function confirmNoNumber(): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('cardEdit.noCardNumber.title'),
    message: translate('cardEdit.noCardNumber.message'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('cardEdit.buttonSaveAnyway'), style: 'destructive' },
    ],
  });
  return answer === 1;
}
