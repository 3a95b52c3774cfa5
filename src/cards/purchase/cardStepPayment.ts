/** Paying for a card that the person holds already and can't use before. */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { getDisplayName } from '@/settings/person/names';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { type CardMasterPricing, currencyOf, getCardMasterPricings } from '../pricings';
import { buildCheckoutPayload } from './checkoutPayload';
import { requireUnpaid } from './paidElsewhere';
import { explainSaleFailure, SaleRefusal, SaleRefused } from './refusals';
import { type Sale, sell } from './sell';

interface StepPrice {
  readonly totalPrice: number;
  /** Without it there is nothing to show: nobody knows what the number means. */
  readonly currency: string | undefined;
}

const amountOf = ({ price, unitPrice }: CardMasterPricing): number => price?.value ?? unitPrice ?? 0;

/** What a card of the program costs before it can be used: its first price, whatever that is called. */
export function getCardStepPrice(master: Pick<CardMaster, 'commerce' | 'payments'>): StepPrice {
  const [pricing = {}] = getCardMasterPricings(master);
  return { totalPrice: amountOf(pricing), currency: currencyOf(pricing, master) };
}

const recipientOf = ({ alias, givenName, familyName, phoneList, emailList }: Person) => ({
  name: alias || getDisplayName({ givenName, familyName }),
  phone: phoneList[0]?.fullNumber ?? '',
  email: emailList[0]?.address ?? '',
});

function prepareCardStepSale(cardId: string, master: CardMaster, person: Person | null): Sale {
  const [pricing] = getCardMasterPricings(master);
  if (!pricing) throw new SaleRefused(SaleRefusal.NO_PRICING);
  if (!person?.id) throw new SaleRefused(SaleRefusal.SIGNED_OUT);
  const currency = currencyOf(pricing, master);
  if (!currency) throw new SaleRefused(SaleRefusal.NO_CURRENCY);
  const { sku, name, variantId, productId } = pricing;
  const title = pricing.title || master.name || translate('card.one');
  const unitPrice = amountOf(pricing);
  const item = { title, sku: sku || name, variantId, productId, cardId, quantity: 1, unitPrice };
  const { brand, merchantId } = master;
  return {
    checkoutPayload: buildCheckoutPayload({
      master,
      personId: person.id,
      cardId,
      items: [item],
      currency,
      recipient: recipientOf(person),
    }),
    items: [{ title, quantity: 1, price: unitPrice }],
    brandName: brand?.short || brand?.long || master.name || '',
    merchantIds: merchantId ? [merchantId] : [],
  };
}

/**
 * Takes the person through paying for the card; `onPaid` follows a success. The button that awaits it can't pay twice.
 */
export async function payForCard(
  cardId: string,
  master: CardMaster,
  person: Person | null,
  onPaid?: () => void,
): Promise<void> {
  try {
    const sale = prepareCardStepSale(cardId, master, person);
    await requireUnpaid({ masterId: master.id, cardId });
    const isFree = sale.checkoutPayload.order.totalPrice === 0;
    await sell(sale, () => {
      if (!isFree)
        emitSystemEvent(Events.UI_TOAST_SHOW, { message: translate('payment.successToast'), type: 'success' });
      onPaid?.();
    });
  } catch (cause) {
    const message = explainSaleFailure(cause, master.id);
    await showErrorDialog({ title: translate('payment.errorTitle'), message, buttons: 'ok' });
  }
}
