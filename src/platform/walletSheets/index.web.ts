/** A browser has no such sheet. It plays a phone with Google Pay, whose person pays or closes it. */
import { onReset } from '../standIns/resets';
import {
  GOOGLE_PAY_CANCELLED,
  type GooglePayAnswer,
  GooglePayBridgeError,
  type GooglePayConfig,
  type WalletSheetRequest,
  type WalletSheets,
} from './types';

const CARD: GooglePayAnswer = {
  cardInfo: { cardNetwork: 'VISA', cardDetails: '4242' },
  paymentData: { type: 'PAYMENT_GATEWAY', token: 'played' },
};

const sheets: { config: GooglePayConfig; request: WalletSheetRequest }[] = [];
let answer: GooglePayAnswer | Error = CARD;

export const walletSheets: WalletSheets = {
  googlePay: {
    async presentGooglePay(config, request) {
      sheets.push({ config, request });
      if (answer instanceof Error) throw answer;
      return answer;
    },
    isGooglePayAvailable: async () => true,
  },
  applePay: null,
};

export const walletSheetControls = {
  shownGooglePaySheets: sheets as readonly (typeof sheets)[number][],
  /** What the person does with each sheet from now on: they pay, close it, or it fails. */
  answerGooglePay(given: GooglePayAnswer | 'cancel' | Error): void {
    answer = given === 'cancel' ? new GooglePayBridgeError(GOOGLE_PAY_CANCELLED, 'USER_CANCELLED') : given;
  },
};

onReset(() => {
  sheets.length = 0;
  answer = CARD;
});
