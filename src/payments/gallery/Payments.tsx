/** The payment sheet in each state that it can have, with the amounts and names that are hardest to show. */

import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { OrvikEventEmitter } from '@/core/events/bus';
import { delay } from '@/core/util/timing';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Row, Section } from '@/shared/ui/gallery/parts';
import { showPendingNotice } from '../authorise/PendingNotice';
import { showStaffCode } from '../authorise/StaffSheet';
import { type HoldSources, MachineHold } from '../machine/hold';
import { openMachineSheet } from '../machine/openMachineSheet';
import type { HoldRequest } from '../machine/request';
import type { PaymentMethod } from '../methods';
import type { PaymentResult } from '../payment';
import { showPreview } from '../preview/PreviewSheet';
import { Recoveries } from '../recovery/recoveries';
import type { PaymentRequest } from '../request';
import { openPaymentSheet } from '../sheet/openPaymentSheet';
import { Payment, type PaymentSources } from '../sheet/payment';
import { alipay, atCounter, giftCard, googlePay, newCard, visa, voucher } from '../testing/playedMethods';
import { showTopUp } from '../topUp/TopUpSheet';

interface Case {
  readonly title: string;
  readonly methods: readonly PaymentMethod[];
  readonly total?: number;
  readonly currency?: string;
  readonly brand?: string;
  readonly showItems?: boolean;
  readonly answer?: 'paid' | 'declined' | 'never' | 'elsewhere';
}

const EVERYTHING = [voucher(5, { name: 'S$5 off your next visit' }), giftCard(15), visa, googlePay, alipay, atCounter];
const LONG = 'The Old Town Society of Friends of Slow Coffee and Fine Pastries';
const CASES: readonly Case[] = [
  { title: 'Everything', methods: EVERYTHING },
  { title: 'Only a card', methods: [visa, newCard].slice(0, 1) },
  { title: 'No card yet', methods: [newCard, googlePay] },
  { title: 'Nothing', methods: [] },
  { title: 'Order first', methods: EVERYTHING, showItems: true },
  { title: 'Declined', methods: EVERYTHING, answer: 'declined' },
  { title: 'Slow', methods: EVERYTHING, answer: 'never' },
  { title: 'Elsewhere', methods: [alipay, visa], answer: 'elsewhere' },
  { title: 'Free', methods: [], total: 0 },
  { title: 'Too little', methods: [giftCard(3)] },
  { title: 'Long and dear', methods: EVERYTHING, total: 1_234_567.89, currency: 'IDR', brand: LONG },
];

const items = ['Flat white', 'Almond croissant, warm', 'Beans for the whole month, ground for a filter'].map(
  (title, index) => ({ title, quantity: index + 1, price: 5.4 }),
);

function play({ methods, total = 24.6, currency = 'SGD', brand = 'Morrowbean Coffee', showItems, answer }: Case) {
  const eventEmitter = new OrvikEventEmitter();
  const processPayments = async (): Promise<PaymentResult[]> => {
    await delay(1500);
    const end = { success: true, status: 'completed', transactionStatus: 'captured' } as const;
    if (answer === 'never') await new Promise(() => undefined);
    if (answer === 'elsewhere') return [{ ...end, status: 'processing' }];
    if (answer !== 'declined') return [end];
    const error = { code: Service.PAYMENT.PAYMENT_CARD_DECLINED, message: '' };
    return [{ success: false, status: 'failed', transactionStatus: 'failed', error }];
  };
  const sources = {
    eventEmitter,
    paymentService: { processPayments },
    pendingPayments: { end: async () => 'cancelled', resume: async () => undefined, findPage: () => () => undefined },
  } as unknown as PaymentSources;
  const named = methods.map((method) => ({ ...method, payee: brand, currency, currencySymbol: undefined }));
  const request: PaymentRequest = {
    order: { mode: 'pay', totalPrice: total, currency, items },
    context: { masterId: 'm', brandName: brand },
    config: { availableMethods: named, showItems },
  };
  const payment = new Payment(request, undefined, sources, new AbortController().signal);
  void openPaymentSheet(
    payment,
    methods.length === 1 && methods[0]?.cardId ? () => undefined : undefined,
    eventEmitter,
  );
}

interface MachineCase {
  readonly title: string;
  readonly methods?: readonly PaymentMethod[];
  readonly amount?: number;
  /** Why the door stays shut. */
  readonly code?: string;
  readonly isFast?: boolean;
  readonly isSlow?: boolean;
}

const MACHINES: readonly MachineCase[] = [
  { title: 'Choice', methods: [giftCard(15), visa, googlePay] },
  { title: 'No card at hand', methods: [newCard] },
  { title: 'At once', isFast: true },
  { title: 'Busy', code: Service.ORDER.ORDER_MACHINE_BUSY },
  { title: 'Empty balance', methods: [giftCard(3)], isFast: true, amount: 20 },
  { title: 'Never answers', isSlow: true },
];

function playMachine({ methods = [giftCard(50)], amount = 0, code, isFast = false, isSlow }: MachineCase) {
  const eventEmitter = new OrvikEventEmitter();
  const request: HoldRequest = {
    machine: { id: 'm', type: 'vending' },
    amount: amount || (isFast ? 0 : 20),
    currency: 'SGD',
    methods,
    isFast,
    mustConfirm: false,
    cardId: 'c',
    masterId: 'm',
    personId: 'p',
    payee: 'Umaroku',
    previewState: {
      status: isSlow ? 'processing' : code ? 'error' : 'success',
      error: code ? new AppError({ code }) : undefined,
    },
  };
  const sources = { eventEmitter, pendingPayments: { end: async () => '' } } as unknown as HoldSources;
  void openMachineSheet(new MachineHold(request, sources, new AbortController().signal), () => undefined, eventEmitter);
}

const recoveries = new Recoveries(new AbortController().signal);
const FACTS = { correlationId: 'c', totalPrice: 24.6, currency: 'SGD', payee: 'Morrowbean Coffee' };

const TIERS = [
  { sku: 'a', price: 20, savings: 0 },
  { sku: 'b', price: 45, savings: 10, title: 'Fifty for forty-five' },
  { sku: 'c', price: 80, savings: 20 },
];
const TERMS = { url: 'https://orvik.example', title: 'Terms and Conditions' };
const TOP_UP = {
  cardId: 'c',
  masterId: 'm',
  currency: 'SGD',
  terms: TERMS,
  pay: async () => ({ status: 'left' }) as const,
};
const CUSTOM = { min: 10, max: 500, sku: 's', title: 'Top-up' };
const STAFF = {
  types: ['manual', 'card', 'alipay'],
  currency: 'SGD',
  cardMasterIds: ['m'],
  ttl: 30,
  codes: { encode: async () => 'https://orvik.example/1' },
};
const PREVIEW = {
  currency: 'SGD',
  payee: 'Morrowbean Coffee',
  items,
  totalPrice: 32.4,
  subtotalPrice: 30,
  totalTax: 2.4,
};

export default function Payments() {
  return (
    <>
      <Section title="Paying">
        <Row>
          {CASES.map((shown) => (
            <OrvikButton key={shown.title} title={shown.title} onPress={() => play(shown)} />
          ))}
        </Row>
      </Section>
      <Section title="At a machine">
        <Row>
          {MACHINES.map((shown) => (
            <OrvikButton key={shown.title} title={shown.title} onPress={() => playMachine(shown)} />
          ))}
        </Row>
      </Section>
      <Section title="Around it">
        <Row>
          <OrvikButton title="Preview" onPress={() => void showPreview(PREVIEW)} />
          <OrvikButton title="Fixed amounts" onPress={() => void showTopUp({ ...TOP_UP, tiers: TIERS })} />
          <OrvikButton title="Any amount" onPress={() => void showTopUp({ ...TOP_UP, tiers: [], custom: CUSTOM })} />
          <OrvikButton title="Staff" onPress={() => void showStaffCode({ ...STAFF, staffId: 's1' })} />
          <OrvikButton
            title="At the counter"
            onPress={() => void showPendingNotice({ amount: 24.6, currency: 'SGD' })}
          />
        </Row>
      </Section>
      <Section title="Afterwards">
        <Row>
          <OrvikButton title="Being finished" onPress={() => recoveries.tell(FACTS)} />
          <OrvikButton title="Was paid" onPress={() => recoveries.tell({ ...FACTS, result: 'success' })} />
          <OrvikButton
            title="Was not paid"
            onPress={() => recoveries.tell({ ...FACTS, result: 'fail', problem: 'Your card was declined.' })}
          />
        </Row>
      </Section>
    </>
  );
}
