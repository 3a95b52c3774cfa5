/** The signs of ways to pay and of card brands, by the names that the server gives them. */
import alipay from '../../../../assets/payment/alipay.png';
import amex from '../../../../assets/payment/amex.png';
import applepay from '../../../../assets/payment/applepay.png';
import card from '../../../../assets/payment/card.png';
import dinersclub from '../../../../assets/payment/dinersclub.png';
import discover from '../../../../assets/payment/discover.png';
import gcash from '../../../../assets/payment/gcash.png';
import giftcard from '../../../../assets/payment/giftcard.png';
import googlepay from '../../../../assets/payment/googlepay.png';
import grabpay from '../../../../assets/payment/grabpay.png';
import jcb from '../../../../assets/payment/jcb.png';
import linepay from '../../../../assets/payment/linepay.png';
import manual from '../../../../assets/payment/manual.png';
import mastercard from '../../../../assets/payment/mastercard.png';
import maya from '../../../../assets/payment/maya.png';
import paynow from '../../../../assets/payment/paynow.png';
import shoppay from '../../../../assets/payment/shoppay.png';
import storecredits from '../../../../assets/payment/storecredits.png';
import tng from '../../../../assets/payment/tng.png';
import unionpay from '../../../../assets/payment/unionpay.png';
import visa from '../../../../assets/payment/visa.png';

/** By their own names. */
export const PAYMENT_PICTURES = {
  visa,
  mastercard,
  amex,
  unionpay,
  jcb,
  dinersclub,
  discover,
  card,
  applepay,
  googlepay,
  alipay,
  grabpay,
  linepay,
  tng,
  paynow,
  manual,
  storecredits,
  giftcard,
  gcash,
  maya,
  shoppay,
} as const;

interface PaymentSign {
  readonly icon: number;
}

/** Not every method that a server knows is here: the caller has a sign for the others. */
type PaymentSigns = Readonly<Partial<Record<string, PaymentSign>>>;

export const PAYMENT_METHODS: PaymentSigns = {
  // The platform's own wallet.
  nativepay: { icon: googlepay },
  applepay: { icon: applepay },
  googlepay: { icon: googlepay },
  alipay: { icon: alipay },
  linepay: { icon: linepay },
  tng: { icon: tng },
  insto: { icon: manual },
  grabpay: { icon: grabpay },
  card: { icon: card },
  giftcard: { icon: giftcard },
  storecredits: { icon: storecredits },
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
  diners: { icon: dinersclub },
  discover: { icon: discover },
  jcb: { icon: jcb },
  unionpay: { icon: unionpay },
  unknown: { icon: card },
};
