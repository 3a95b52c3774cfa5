/** The processor, the banks and the wallets behind it, as tests and the browser's console play them. */
import { onReset } from '../standIns/resets';
import { inTurn } from './turns';
import { type Stripe, type StripeCard, StripeFailure, type StripeMerchant, type StripeSession } from './types';

/** "away" leaves the end to the link that the wallet opens when the person is done. */
type Answer = 'accept' | 'decline' | 'cancel' | 'away';

interface Plan {
  /** "ask": the bank wants to hear from the person, see `answerBank`; so does a wallet. "never": no answer comes. */
  answer: Answer | 'ask' | 'never';
  /** Until the answer. */
  delay: number;
  /** Why a card is declined, in the processor's words: "expired_card", "insufficient_funds" … */
  reason: string;
  /** What the person enters when they add a card. */
  card: StripeCard;
}

const USUAL: Plan = {
  answer: 'accept',
  delay: 0,
  reason: 'card_declined',
  card: {
    paymentMethodId: 'pm_visa',
    brand: 'Visa',
    last4: '4242',
    expMonth: 7,
    expYear: 2031,
    funding: 'credit',
    country: 'SG',
    threeDSecureSupported: true,
  },
};

let plan = USUAL;
let question: ((answer: Answer) => void) | undefined;
const merchants: StripeMerchant[] = [];

async function answerOf(): Promise<Answer> {
  const { answer, delay } = plan;
  if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay));
  if (answer === 'never') return new Promise<Answer>(() => undefined);
  if (answer !== 'ask') return answer;
  return new Promise((resolve) => {
    question = resolve;
  });
}

/** A status, or the failure that the library tells. The processor's own messages quote the secret that they got. */
async function settle(clientSecret: string): Promise<string> {
  const answer = await answerOf();
  if (answer === 'away') return 'requiresaction';
  if (answer === 'cancel') throw new StripeFailure({ code: 'Canceled', message: 'The payment has been canceled' });
  if (answer === 'decline') {
    const message = `Your card was declined (${clientSecret})`;
    const facts = { code: 'Failed', type: 'card_error', stripeErrorCode: plan.reason };
    throw new StripeFailure({ ...facts, message, localizedMessage: message });
  }
  return 'succeeded';
}

const session: StripeSession = {
  confirm: settle,
  runNextAction: settle,
  confirmInWallet: async (clientSecret) => {
    await settle(clientSecret);
  },
  chooseInWallet: async () => {
    await settle('');
    return 'pm_wallet';
  },
  enterCard: async (clientSecret) => {
    await settle(clientSecret);
    return plan.card.paymentMethodId;
  },
  keepCard: async () => plan.card,
};

export const stripe: Stripe = {
  use: (merchant, work) =>
    inTurn(() => {
      merchants.push(merchant);
      return work(session);
    }),
};

export const stripeControls = {
  /** What comes of the payments from now on. */
  playPayments(changes: Partial<Plan>): void {
    plan = { ...plan, ...changes };
  },
  /** The person answers their bank, or pays in the wallet's app. */
  answerBank(answer: Answer): void {
    question?.(answer);
    question = undefined;
  },
  isBankAsking: (): boolean => question !== undefined,
  /** Whose money it was, in the order of the payments. */
  merchantsPaid: merchants as readonly StripeMerchant[],
};

onReset(() => {
  // Whoever still waits would keep the next payment from its turn.
  question?.('cancel');
  question = undefined;
  plan = USUAL;
  merchants.length = 0;
});
