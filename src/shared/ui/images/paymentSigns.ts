/** The signs of ways to pay and of card brands, by the names that the server gives them. */
import alipay from '../../../../assets/payment/alipay.png';
import amex from '../../../../assets/payment/amex.png';
import applePay from '../../../../assets/payment/applepay.png';
import card from '../../../../assets/payment/card.png';
import diners from '../../../../assets/payment/dinersclub.png';
import discover from '../../../../assets/payment/discover.png';
import giftCard from '../../../../assets/payment/giftcard.png';
import googlePay from '../../../../assets/payment/googlepay.png';
import grabPay from '../../../../assets/payment/grabpay.png';
import jcb from '../../../../assets/payment/jcb.png';
import linePay from '../../../../assets/payment/linepay.png';
import manual from '../../../../assets/payment/manual.png';
import mastercard from '../../../../assets/payment/mastercard.png';
import storeCredits from '../../../../assets/payment/storecredits.png';
import tng from '../../../../assets/payment/tng.png';
import unionPay from '../../../../assets/payment/unionpay.png';
import visa from '../../../../assets/payment/visa.png';

interface PaymentSign {
  readonly icon: number;
}

/** Not every method that a server knows is here: the caller has a sign for the others. */
type PaymentSigns = Readonly<Partial<Record<string, PaymentSign>>>;

export const PAYMENT_METHODS: PaymentSigns = {
  // The platform's own wallet.
  nativepay: { icon: googlePay },
  applepay: { icon: applePay },
  googlepay: { icon: googlePay },
  alipay: { icon: alipay },
  linepay: { icon: linePay },
  tng: { icon: tng },
  insto: { icon: manual },
  grabpay: { icon: grabPay },
  card: { icon: card },
  giftcard: { icon: giftCard },
  storecredits: { icon: storeCredits },
  flexmpay: { icon: manual },
  manual: { icon: manual },
  voucher: { icon: manual },
  cash: { icon: manual },
  nets: { icon: manual },
  atome: { icon: manual },
  favpay: { icon: manual },
  shopback: { icon: manual },
  unknown: { icon: card },
};

export const PAYMENT_CARD_BRAND: PaymentSigns = {
  visa: { icon: visa },
  mastercard: { icon: mastercard },
  amex: { icon: amex },
  diners: { icon: diners },
  discover: { icon: discover },
  jcb: { icon: jcb },
  unionpay: { icon: unionPay },
  unknown: { icon: card },
};
